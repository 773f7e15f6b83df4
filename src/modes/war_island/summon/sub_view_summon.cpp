#include "modes/war_island/summon/sub_view_summon.h"

#include "app/game_master.h"
#include "core/assets/resources.h"
#include "core/base/id_list.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/popup_message.h"
#include "core/ui/zq_color.h"
#include "data/player/follow_account.h"
#include "data/player/user_record.h"
#include "data/tables/stage_unit_script.h"
#include "data/tables/summon_script.h"
#include "engine/base/format.h"
#include "engine/motion/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "modes/campaign/drops/environment_popup_manager.h"
#include "modes/war_island/hub/war_island_requests.h"
#include "tutorial/guides.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

REGISTER(SubViewSummon)
REGISTER(SuperMonsterPartPanel)

namespace {

constexpr float unsummonedAlpha = 0.5f;
// Durations in seconds.
constexpr float firstPartDelay = 0.25f, partDelay = 0.1f;

const UserRecord& record() { return *UserRecord::Instance(); }

std::string bossName() {
  const TableRow<StageUnitScript> boss = StageUnitScript::GET(record().SummonID);
  return boss ? boss->name : "--";
}

std::string stateLine(bool isSummoned) {
  if (!isSummoned) return "<color=orange>" + Lang::MSG("SUMMON_INIT") + "</color>";
  if (record().GetSummonCoreHP() == 0) return "<color=red>" + Lang::MSG("SUMMON_RETRY") + "</color>";
  return format("<color=orange>{0}%</color>", GameMaster::Instance()->GetSummonHPRate());
}

void hideChildren(const SceneObject& parent) {
  for (const auto& child : parent.children()) child->setActive(false);
}

// Parts that the record doesn't mention are undamaged, as in the battle.
int hitPointsOf(int part, float whole) {
  const std::vector<int> entries = splitIds(record().SummonHP).value_or(std::vector<int>());
  return part < std::ssize(entries) ? entries[std::size_t(part)] : int(whole);
}

bool raisesDrops(int part) {
  const TableRow<SummonScript> boss = SummonScript::GET(record().SummonID);
  return boss && boss->partsInfos.at(std::size_t(part - 1)).deathDropRise == SummonPartInfo::PART_DEATH_DROP_RISE::UP;
}

void writeLine(Text& label, const std::string& line) {
  label.setText(line.empty() ? "" : "- " + line);
  label.object().setActive(!line.empty());
}

}  // namespace

void SubViewSummon::onCreated() { followAccount(*this, &SubViewSummon::showProgress); }

void SubViewSummon::onEnabled() {
  shownBoss.clear();
  showProgress();
  TutorialManager::Instance()->CheckEventTutorial(Tutorial::FIRST_SUMMON_VIEW);
  TutorialManager::Instance()->goEventTutorial();
}

// If the boss has fallen, gives it up, so that the next one can be summoned. For that one the choice starts at grade E.
void SubViewSummon::showProgress() {
  const bool hasFallen = record().SummonRank >= 1 && record().GetSummonCoreHP() == 0;
  if (hasFallen) selectedRank = 0;
  updateSuperMonster(record().SummonRank >= 1 && !hasFallen);
  if (!hasFallen) return;
  SummonInit::Request(0, whileAlive([this](const SummonInit& reply) {
                        if (!reply.IsSucceed()) updateSuperMonster(true);
                      }));
}

void SubViewSummon::updateSuperMonster(bool isSummoned) {
  selectedRank = std::clamp(isSummoned ? record().SummonRank : selectedRank, 1, highestSummonGrade);
  for (const GameObject& cover : {DarkImage, LockImage}) cover->setActive(!isGradeOpen());
  if (!isGradeOpen()) LockText->setText(lockText());
  for (const Ref<Button>& control : {RankDown, RankUp}) control->object().setActive(!isSummoned);
  RankDown->setInteractable(selectedRank > 1);
  RankUp->setInteractable(selectedRank < highestSummonGrade);
  SummonButton->object().setActive(!isSummoned);
  SummonButton->setStyle(isGradeOpen() ? "next" : "button");
  GiveUpButton->object().setActive(isSummoned);
  showBoss(isSummoned);
  showStartPanel(isSummoned);
  if (isSummoned) {
    updateEnviroment();
    updateWeakness();
  }
  SummonText->setText(format("{0}\n{1}\n{2}", format(Lang::MSG("Grade"), RANK_STR[std::size_t(selectedRank)]),
                             bossName(), stateLine(isSummoned)));
  FellowshipSummonText->setText(WarIslandView::playsLeftText(record().DailySummon, record().DailySummonTotalMAX));
}

void SubViewSummon::showBoss(bool isSummoned) {
  // Other changes of the account, such as a battle's start, don't repeat the entrance.
  const std::string now = format("{0} {1} {2}", record().SummonID, isSummoned ? record().SummonHP : "", selectedRank);
  if (std::exchange(shownBoss, now) == now) return;
  revealing.stop();
  envRankingPanel->setActive(false);
  hideChildren(*SuperMonsters);
  const TableRow<StageUnitScript> unit = StageUnitScript::GET(record().SummonID);
  const GameObject boss = unit ? SuperMonsters->find(unit->prefab) : nullptr;
  if (!boss) return;

  hideChildren(*boss);
  boss->setActive(true);
  boss->get<Image>()->setColor({1, 1, 1, isSummoned ? 1 : unsummonedAlpha});
  object().get<Animator>()->setTrigger("SuperMonsters");
  if (isSummoned) revealing = start(playParts(boss));
}

Sequence SubViewSummon::playParts(GameObject boss) const {
  co_await seconds(firstPartDelay);
  for (int i = 0; i < std::ssize(boss->children()); ++i) {
    boss->child(i)->setActive(true);
    co_await seconds(partDelay);
  }
  envRankingPanel->setActive(true);
}

void SubViewSummon::updateEnviroment() const {
  const TableRow<SummonScript> boss = SummonScript::GET(record().SummonID);
  const int kind = boss ? boss->envKind : 0;
  EnvironmentImage->object().setActive(kind != 0);
  if (kind == 0) return EnvironmentDesc->setText("");
  EnvironmentImage->setSprite(Resources::Load<Sprite>(format("stage/stage_env_{0}", kind)));
  const std::string share = ZQColor::SetColorHtml(ZQColor::RED, format("{0:0}%", 100 - boss->envValue * 100));
  EnvironmentDesc->setText(Lang::MSG(format("ENVIRONMENT{0}_DESC", kind)) + " " + share);
}

void SubViewSummon::OnClickEnvironment() { EnvironmentPopupManager::SetSummonPopup(); }

void SubViewSummon::updateWeakness() const {
  WeaknessDesc->setText(Lang::MSG(format("SUPERMONSTER_WEAKNESS_{0}", record().SummonID)));
}

// ---- Grade

bool SubViewSummon::isGradeOpen() const {
  return selectedRank < 2 || record().IsClearSummonRank(record().SummonID, selectedRank - 1);
}

std::string SubViewSummon::lockText() const {
  return Lang::ToHangle(
      format(Lang::MSG("NEED_PREV_RANK_SUMMON"), RANK_STR[std::size_t(selectedRank - 1)], bossName()));
}

void SubViewSummon::OnClickRankDown() {
  if (selectedRank <= 1) return;
  --selectedRank;
  updateSuperMonster(false);
}

void SubViewSummon::OnClickRankUp() {
  if (selectedRank >= highestSummonGrade) return;
  ++selectedRank;
  updateSuperMonster(false);
}

// ---- Summoning and giving up

void SubViewSummon::OnClickSummonInit() {
  if (record().SummonRank >= 1)
    PopupMessage::QUESTION({}, Lang::MSG("SUMMON_CLEAR_TITLE"), Lang::MSG("SUMMON_CLEAR_DESC1"),
                           Lang::MSG("SUMMON_CLEAR_DESC2"), true, [] { SummonInit::Request(0, {}); });
  else if (isGradeOpen())
    SummonInit::Request(selectedRank, {});
  else
    PopupMessage::MSG({}, "", lockText());
}

void SuperMonsterPartPanel::onEnabled() {
  const TableRow<StageUnitScript> unit = StageUnitScript::GET(record().SummonID + PartIndex);
  if (!unit) return;
  const bool isCore = PartIndex == 0;
  const float whole = unit->GetSuperMonsterHP(record().SummonRank);
  const int left = hitPointsOf(PartIndex, whole);

  InfoTitle->setText(unit->name);
  writeLine(*InfoDesc1, isCore     ? Lang::MSG("SUMMON_CORE_DESC")
                        : left < 1 ? Lang::MSG("SUMMON_DESTROY")
                                   : format(Lang::MSG("SUMMON_PART_HP"), written(left), written(whole)));
  const bool isPrize = !isCore && left >= 1 && raisesDrops(PartIndex);
  writeLine(*InfoDesc2, isPrize ? "<color=cyan>" + Lang::MSG("SUMMON_PART_DROP_UP") + "</color>" : "");
  Piece->setActive(!isCore && left >= 1);
}
