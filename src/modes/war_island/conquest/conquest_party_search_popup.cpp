#include "modes/war_island/conquest/conquest_party_search_popup.h"

#include <algorithm>

#include "engine/scene/clock.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "modes/war_island/conquest/conquest_texts.h"

using namespace engine;

REGISTER(ConquestPartySearchPopup)

namespace {
constexpr float fadeTime = 0.5f;  // seconds
}

void ConquestPartySearchPopup::StartSearch(int avgtime) {
  AverageTimeText->setText(conquest::clockText(avgtime));
  if (object().active()) return;
  searchTime = 0;
  showTime();
  object().setActive(true);
}

void ConquestPartySearchPopup::onFrame() {
  searchTime += gameClock().frameTime;
  showTime();
}

void ConquestPartySearchPopup::showTime() {
  object().get<CanvasGroup>()->alpha = std::min(searchTime / fadeTime, 1.f);
  SearchTimeText->setText(conquest::clockText(int(searchTime)));
}

void ConquestPartySearchPopup::Close() { object().setActive(false); }

void ConquestPartySearchPopup::CanCel() {
  onClickCancel();
  Close();
}
