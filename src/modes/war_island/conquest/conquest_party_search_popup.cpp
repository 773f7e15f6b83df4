#include "modes/war_island/conquest/conquest_party_search_popup.h"

#include "core/ui/variable_screen.h"
#include "engine/scene/clock.h"
#include "engine/ui/text.h"
#include "modes/war_island/conquest/conquest_texts.h"

using namespace engine;

REGISTER(ConquestPartySearchPopup)

void ConquestPartySearchPopup::StartSearch(int avgtime) {
  AverageTimeText->setText(conquest::clockText(avgtime));
  object().get<VariableScreen>()->Show();
}

void ConquestPartySearchPopup::onFrame() {
  SearchTimeText->setText(conquest::clockText(int(searchTime)));
  searchTime += gameClock().frameTime;
}

void ConquestPartySearchPopup::Close() { object().get<VariableScreen>()->Done(); }

void ConquestPartySearchPopup::CanCel() {
  onClickCancel();
  Close();
}
