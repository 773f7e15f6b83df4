#include "modes/war_island/conquest/sub_view_conquest.h"

#include <algorithm>

#include "app/game_master.h"
#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "core/ui/zq_color.h"
#include "data/player/hero_data.h"
#include "data/player/user_record.h"
#include "engine/base/format.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "heroes/lineup/hero_lineup_controller.h"
#include "lobby/ui_view_manager.h"
#include "tutorial/guides.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

REGISTER(SubViewConquest)

namespace {

constexpr Color ORANGE = Color::rgb(0xE3B82D);

ConquestPartyManager& party() { return *ConquestPartyManager::Instance(); }

// Enables or greys the start button, and shows or hides the buttons for several battles in a row. A conquest's battles
// start from its map, so on this page the panel only leads to the line-up.
void offerStart(HeroLineupController& panel, bool isOn) {
  panel.SetStartButtonEnabled(isOn);
  for (const GameObject& button : {panel.BattleMinusButton, panel.BattlePlusButton}) button->setActive(isOn);
}

}  // namespace

void SubViewConquest::onCreated() { listen(ConquestPartyManager::OnChangeState, &SubViewConquest::OnChangePartyState); }

void SubViewConquest::onEnabled() {
  showStartPanel(true);
  offerStart(*island()->LineupController, false);
  showLocksAndMarks();
  party().ConnectSocket();
  TutorialManager::Instance()->CheckEventTutorial(Tutorial::FIRST_CONQUEST_VIEW);
  TutorialManager::Instance()->goEventTutorial();
}

void SubViewConquest::onDisabled() {
  WarIslandPage::onDisabled();
  if (const Ref<WarIslandView> view = island(); view && view->LineupController)
    offerStart(*view->LineupController, true);
}

// After a restart of the client, the server's message about a running conquest may arrive while the page is open.
void SubViewConquest::OnChangePartyState(ConquestPartyManager::State state) {
  if (state == ConquestPartyManager::Game && activeAndEnabled()) showLocksAndMarks();
}

void SubViewConquest::showLocksAndMarks() {
  WaysIn->setActive(!party().isInRoom());
  WayBack->setActive(party().isInRoom());
  select(0);
}

// Selects a grade. For a player in a party it is always the party's.
void SubViewConquest::select(int grade) {
  if (!conquest::isGrade(grade)) return;
  selectedRank = party().isInRoom() ? party().rank : grade;
  party().rank = selectedRank;
  updateConquest();
  setRankColor();
}

void SubViewConquest::updateConquest() {
  const std::size_t grade = std::size_t(selectedRank);
  ConquestText->setText(
      format("<color=orange>{0} </color>\n{1}", Lang::MSG("CONQUEST"), format(Lang::MSG("Grade"), RANK_STR[grade])));
  for (const Ref<Text>& limit : {Rank, Tech}) limit->setText(std::to_string(RANK_LIMIT[grade]));
  RankDown->setInteractable(!party().isInRoom() && conquest::isGrade(selectedRank - 1));
  RankUp->setInteractable(!party().isInRoom() && conquest::isGrade(selectedRank + 1));
  const std::string reason = obstacle();
  Advice->setText(reason.empty() ? Lang::MSG("CONQUEST_MAY_ENTER") : reason);
  SearchButton->setStyle(reason.empty() ? "next" : "button");
}

void SubViewConquest::setRankColor() {
  const Color red = ZQColor::GetColor(ZQColor::RED);
  const bool isMet = rankTechCheck();
  for (const Ref<Text>& limit : {Rank, Tech}) {
    limit->setColor(isMet ? ORANGE : red);
    limit->setOutline(isMet ? red : Color::rgb(0x000000));
  }
}

bool SubViewConquest::rankTechCheck() const {
  const LineupManager::Heroes lineup = LineupManager::Instance()->GetLineup(LineupManager::CONQUEST, true);
  const auto isFit = [this](const auto& hero) {
    return hero && conquest::isStrongEnough(hero->Rank, hero->Tech, selectedRank);
  };
  return std::ranges::count_if(lineup, isFit) == LineupManager::MEMBEM_MAX;
}

std::string SubViewConquest::obstacle() const {
  if (selectedRank > 0 && !UserRecord::Instance()->IsClearConquestRank(RANK_STR[std::size_t(selectedRank)]))
    return Lang::MSG("CONQUEST_JOIN_ERROR");
  return rankTechCheck() ? "" : Lang::MSG("CONQUEST_JOIN_ERROR2");
}

// ---- Entering a room

bool SubViewConquest::mayEnter() const {
  const std::string reason = obstacle();
  if (reason.empty()) party().ConnectSocket();  // the connection may have been lost since the page was opened
  if (!reason.empty()) PopupMessage::MSG_WARNING({}, reason);
  return reason.empty();
}

void SubViewConquest::OnClickCreate() {
  if (!mayEnter()) return;
  const Ref<PopupMessage> box = PopupPanel::Make<PopupMessage>("ConquestCreateBox");
  const Ref<Toggle> secret = box->object().findByName("SecretSwitch")->get<Toggle>();
  box->addResource(PopupMessage::gold, GameMaster::Instance()->GetBattleCost(GameMaster::CONQUEST, 1));
  box->makeResouce({}, Lang::MSG("CONQUEST_PARTY_IN_QUESTION"), "", true,
                   [grade = selectedRank, secret] { party().OnClickCreate(grade, secret->isOn()); });
}

void SubViewConquest::OnClickSearch() {
  if (mayEnter()) party().OnClickSearch(selectedRank);
}

void SubViewConquest::OnClickReturn() { UIViewManager::Instance()->PushView(View::conquest_main); }
