#include "community/chat/chatting_popup_manager.h"
#include "core/base/game_object.h"
#include "data/tables/macro_script.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "modes/war_island/conquest/conquest_party_manager.h"

using namespace engine;

// The phrases that the player can send to the party during a conquest's battle. The list opens from the speech bubble
// in the battle menu; its last button opens the world chat.
class PartyPhrases : public Component {
  COMPONENT(PartyPhrases, Component)

  GameObject Phrase;  // template of the buttons
  GameObject WorldChat;
  FIELDS(Phrase, WorldChat)

  void OnClickWorldChat();
  OPERATIONS(OnClickWorldChat)

  void onCreated() override;

 private:
  void say(int id);
};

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
