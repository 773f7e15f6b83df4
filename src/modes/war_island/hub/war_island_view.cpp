#include "modes/war_island/hub/war_island_view.h"

#include <algorithm>

#include "community/clan/clan_data.h"
#include "core/base/deployment.h"
#include "core/tables/lang.h"
#include "core/ui/ui_view.h"
#include "core/ui/zq_color.h"
#include "data/player/follow_account.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/stage_unit_script.h"
#include "data/tables/summon_script.h"
#include "engine/base/format.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "events/event_record.h"
#include "heroes/lineup/hero_lineup_controller.h"
#include "lobby/top_panel.h"
#include "lobby/ui_view_manager.h"
#include "modes/war_island/hub/fellowship_button.h"
#include "modes/war_island/hub/fellowship_script.h"
#include "modes/war_island/hub/war_island_requests.h"
#include "rewards/popup_reward.h"
#include "tutorial/guides.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

REGISTER(WarIslandView)
REGISTER(WarIslandPage)
REGISTER(SubViewCompetition)
REGISTER(WarIslandSubViews)

namespace {

const UserRecord& record() { return *UserRecord::Instance(); }

bool mayConquer() {
  const std::vector<std::string>& admitted = deployment().conquestPlayers;
  return admitted.empty() || std::ranges::count(admitted, UserData::Instance()->Nickname) > 0;
}

// Each fellowship has three talks, which get friendlier with its level.
Tutorial fellowshipTalk(int kind, int level) {
  const int warmth = level < 5 ? 0 : level < 11 ? 1 : 2;
  return Tutorial(int(Tutorial::GUIDE_WARISLAND_FELLOWSHIP_SUMMON_1) + 3 * kind + warmth);
}

// Waits for the end of the running tutorial, whose last step leads to the island for the first time.
Sequence startTutorials() {
  co_await until([] { return !TutorialManager::Instance()->isPlayTutorial(); });
  TutorialManager& tutorials = *TutorialManager::Instance();
  tutorials.CheckEventTutorial(Tutorial::FIRST_WARISLAND);
  for (int level = 1; level <= StageDataScript::CHALLENGE_MAX; ++level)
    if (WarIslandView::isChallenge10Clear(level))
      tutorials.CheckEventTutorial(Tutorial(int(Tutorial::WORLD_PLAY_101) + level - 1));
  tutorials.goEventTutorial();
}

}  // namespace

bool WarIslandView::isChallenge10Clear(int challengeNo) {
  return UserData::Instance()->IsCompleteChallengeLevel(challengeNo);
}

std::string WarIslandView::playsLeftText(int played, int most) {
  const std::string left = std::to_string(std::max(most - played, 0));
  return format(Lang::MSG("FELLOWSHIP_COUNT"),
                ZQColor::SetColorHtml(played < most ? ZQColor::GREEN : ZQColor::RED, left), most);
}

void WarIslandView::onCreated() {
  uiview = object().get<UIView>();
  uiview->InitAction = [this](const std::string& data) { InitAction(data); };
  followAccount(*this, &WarIslandView::showProgress);
}

void WarIslandView::onEnabled() {
  LineupController->object().setActive(false);
  showProgress();
  start(startTutorials());
  showHosts();
}

void WarIslandView::showProgress() {
  showStandings();
  UpdateFellowshipSummon();
  UpdateFellowshipDefence();
  UpdateFellowshipConquestCompetition();
}

void WarIslandView::InitAction(const std::string& data) {
  UIViewManager::Instance()->SaveData("");  // cleared, so that a return to the island doesn't open this page again
  if (data == "defence") OnClickDefence();
  if (data == "summon") OnClickSummon();
  if (data == "conquest") OnClickConquest();
}

void WarIslandView::showStandings() const {
  const TableRow<SummonScript> summon = SummonScript::GET(record().SummonID);
  const TableRow<StageUnitScript> boss = StageUnitScript::GET(record().SummonID);
  DefenceText->setText(format(Lang::MSG("DEFENCE_LAST_ROUND"), record().TotalDefenceRound));
  SummonImage->object().setActive(summon != nullptr);
  if (summon) SummonImage->setSprite(summon->GetButtonImage());
  SummonText->setText(boss && !boss->name.empty() ? boss->name : "--");
  const std::string clan = ClanData::Instance()->GetJoinedClanName();
  ClanText->setText(clan);
  ClanText->object().setActive(!clan.empty());
}

void WarIslandView::showHosts() const {
  const auto fooled = EventRecord::Instance()->GetAprilFoolEventLuluKind();
  DefenceAprilFoolLuluImage->setActive(fooled == EventFoolsDay::DEFENCE);
  JoeImage->setActive(fooled != EventFoolsDay::DEFENCE);
  SummonAprilFoolLuluImage->setActive(fooled == EventFoolsDay::SUMMON);
  KarenImage->setActive(fooled != EventFoolsDay::SUMMON);
}

// ---- Modes. Each page starts its tutorial when it is shown.

// Replaces the page that may still be open from the last visit: the start panel serves one page at a time, so pages
// can't be stacked.
void WarIslandView::open(View page, LineupManager::KIND kind) const {
  LineupController->SetData(kind);
  if (!uiview->ViewList.at(page)->object().active()) uiview->GoView(page);
}

void WarIslandView::OnClickDefence() { open(Defence, LineupManager::DEFENCE); }
void WarIslandView::OnClickSummon() { open(Summon, LineupManager::SUMMON); }

void WarIslandView::OnClickConquest() {
  if (!mayConquer()) return guide(Tutorial::GUIDE_CONQUEST_COMPETITION);
  open(Conquest, LineupManager::CONQUEST);
}

void WarIslandView::OnClickCompetition() { guide(Tutorial::GUIDE_CONQUEST_COMPETITION); }

// ---- Fellowships

void WarIslandView::UpdateFellowshipSummon() const {
  FellowshipSummonButton->SetExp(record().FellowshipSummonLv, record().FellowshipSummonExp);
}

void WarIslandView::UpdateFellowshipDefence() const {
  FellowshipDefenceButton->SetExp(record().FellowshipDefenceLv, record().FellowshipDefenceExp);
}

void WarIslandView::UpdateFellowshipConquestCompetition() const {
  FellowshipCompetitionButton->SetExp(record().FellowshipConquestCompetitionLv,
                                      record().FellowshipConquestCompetitionExp);
}

void WarIslandView::OnClickFellowshipSummon() {
  claimFellowship(FellowshipReward::summon, record().FellowshipSummonLv, record().FellowshipSummonExp,
                  &WarIslandView::UpdateFellowshipSummon);
}

void WarIslandView::OnClicFellowshipDefence() {
  claimFellowship(FellowshipReward::defence, record().FellowshipDefenceLv, record().FellowshipDefenceExp,
                  &WarIslandView::UpdateFellowshipDefence);
}

void WarIslandView::OnClicFellowshipConquestCompetition() {
  claimFellowship(FellowshipReward::conquest, record().FellowshipConquestCompetitionLv,
                  record().FellowshipConquestCompetitionExp, &WarIslandView::UpdateFellowshipConquestCompetition);
}

void WarIslandView::claimFellowship(int kind, int level, int exp, void (WarIslandView::*update)() const) {
  if (FellowshipScript::GetExpRatio(level, exp) < 100) return guide(fellowshipTalk(kind, level));
  FellowshipReward::Request(kind, whileAlive([this, update](const FellowshipReward& reply) {
                              if (!reply.IsSucceed()) return;
                              (this->*update)();
                              PopupReward::OPEN(
                                  {}, PopupReward::OpenType::fellowship, false, "",
                                  {PopupRewardItem::GET_REWARD(PopupReward::ResourceType::Mod, reply.mod_id)}, {});
                            }));
}

// ---- Pages

Ref<WarIslandView> WarIslandPage::island() const { return object().getInParents<WarIslandView>(); }

void WarIslandPage::showStartPanel(bool isOn) const {
  if (const Ref<WarIslandView> view = island(); view && view->LineupController)
    view->LineupController->object().setActive(isOn);
}

void WarIslandPage::onDisabled() { showStartPanel(false); }

void WarIslandSubViews::ShowSubView(LineupManager::KIND lineup_kind, std::function<void()> close_action) {
  LineupController->SetData(lineup_kind);
  TopPanel::SetBackActionForOnce(whileAlive([this, close_action] {
    LineupController->object().setActive(false);
    object().setActive(false);
    if (close_action) close_action();
  }));

  const std::pair<LineupManager::KIND, GameObject> pages[] = {{LineupManager::DEFENCE, DefenceView},
                                                              {LineupManager::SUMMON, SummonView},
                                                              {LineupManager::CONQUEST, ConquestView},
                                                              {LineupManager::COMPETITION, CompetitionView}};
  for (const auto& [kind, page] : pages) page->setActive(false);
  for (const auto& [kind, page] : pages) {
    if (kind != lineup_kind) continue;
    page->setActive(true);
    object().setActive(true);
  }
}
