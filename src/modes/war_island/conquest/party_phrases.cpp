#include "modes/war_island/conquest/party_phrases.h"

#include "community/chat/chatting_popup_manager.h"
#include "data/tables/macro_script.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "modes/war_island/conquest/conquest_party_manager.h"

using namespace engine;

REGISTER(PartyPhrases)

void PartyPhrases::onCreated() {
  for (const TableRow<MacroScript>& phrase : MacroScript::GET_LIST(MacroScript::Conquest)) {
    const GameObject button = copy(Phrase, Phrase->parent());
    button->name = std::to_string(phrase->id);
    button->get<Text>()->setText(phrase->name);
    button->get<Button>()->clicked.add([this, id = phrase->id] { say(id); });
    button->setActive(true);
  }
  WorldChat->toLastSibling();
}

void PartyPhrases::say(int id) {
  ConquestPartyManager::Instance()->SendMacroChat(id);
  object().setActive(false);
}

void PartyPhrases::OnClickWorldChat() {
  object().setActive(false);
  ChattingPopupManager::Instance()->OnChattingPanel();
}
