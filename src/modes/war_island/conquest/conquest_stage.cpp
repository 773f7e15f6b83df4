#include "modes/war_island/conquest/conquest_stage.h"

#include "core/assets/resources.h"
#include "core/base/id_list.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/plain_text.h"
#include "core/ui/variable_screen.h"
#include "core/ui/zq_color.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_unit_script.h"
#include "data/tables/summon_script.h"
#include "engine/base/format.h"
#include "engine/base/number.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "heroes/lineup/hero_lineup_controller.h"
#include "modes/campaign/drops/drop_item_popup_manager.h"
#include "modes/war_island/conquest/conquest_texts.h"
#include "rules/conquest.h"

using namespace engine;
using Stage = ConquestGameManager::Stage;

REGISTER(ConquestStage)
REGISTER(ConquestStageDetail)

namespace {

// Returns the progress from which a stage is yellow, and from which it is blue.
std::pair<int, int> stepsOf(ConquestScript::StageKind kind) {
  if (kind == ConquestScript::NORMAL || kind == ConquestScript::RANDOM) return {3, 5};
  if (kind == ConquestScript::CONTROL) return {5, 10};
  return {41, 81};
}

std::string kindText(const ConquestScript& row) { return format("- {0} -", conquest::kindName(row.stage_kind)); }

ConquestGameManager& game() { return *ConquestGameManager::Instance(); }

std::string whatOpens(const Stage& state) {
  if (state.id == conquest::throne) return Lang::MSG("CONQUEST_LOCKED_KING");
  if (ConquestScript::GET(state.id)->stage_kind != ConquestScript::BOSS) return Lang::MSG("CONQUEST_LOCKED");
  const auto nameOf = [](int id) { return ConquestScript::GET(id)->name; };
  return format(Lang::MSG("CONQUEST_LOCKED_BOSS"), nameOf(state.id - 2), nameOf(state.id - 1));
}

// Returns what prevents the player from fighting at the stage; empty if nothing does.
std::string obstacle(const Stage& state) {
  if (state.stage_lock) return whatOpens(state);
  if (game().LimitTime() <= 0) return Lang::MSG("CONQUEST_TIME_UP");
  return game().ActionPoint() == 0 ? Lang::MSG(conquest::noPointHint()) : "";
}

// Returns the world stage's tip if its map has a link unit. Here, too, the battle is lost when that unit dies.
std::string tipOf(const ConquestScript& row) {
  const TableRow<StageDataScript> map = StageDataScript::GET(parseInt(row.map_name).value_or(0));
  return map && map->LinkUnit > 0 ? map->Tip : "";
}

// Returns which parts of a raid's boss are destroyed; if none are, a hint that they can be.
std::string partsText(const Stage& state) {
  const TableRow<SummonScript> boss = SummonScript::GET(state.named_id);
  if (!boss) return "";
  const std::vector<int> units = boss->units(), left = splitPlaces(state.named_hp);
  std::string torn;
  for (std::size_t part = 1; part < std::min(units.size(), left.size()); ++part)
    if (const TableRow<StageUnitScript> unit = StageUnitScript::GET(units[part]); unit && left[part] < 1)
      addName(torn, unit->name);
  return "\n" + (torn.empty() ? Lang::MSG("CONQUEST_BOSS_PARTS") : format(Lang::MSG("CONQUEST_BOSS_TORN"), torn));
}

}  // namespace

void ConquestStage::init(int stageId) {
  id = stageId;
  OnChangeStage();
}

void ConquestStage::OnChangeStage() {
  const TableRow<ConquestScript> script = ConquestScript::GET(id);
  const Stage* const known = ConquestGameManager::Instance()->GetStageData(id);
  if (!script) return;
  const Stage state = known ? *known : Stage{.stage_lock = true};
  Icon->setSprite(conquest::iconOf(*script, state.stage_lock));
  Name->setText(script->name);
  setProgress(script->stage_kind, state.progress);
  showPlayers(state);
  AttackSignal->setActive(state.signal == ConquestGameManager::Battle);
  HelpSignal->setActive(state.signal == ConquestGameManager::Help);
  Lock->setActive(state.stage_lock);
  Won->setActive(ConquestGameManager::isConquered(state));
  HowFar->object().setActive(state.progress > 0 && !ConquestGameManager::isConquered(state));
  HowFar->setText(conquest::progressText(*script, state));
  for (const Ref<Text>& number : {AttackSignalNumber, HelpSignalNumber})
    number->setText(state.signal_number > 0 ? std::to_string(state.signal_number) : "");
}

// Each mark shows the number of the member's card.
void ConquestStage::showPlayers(const Stage& state) const {
  std::vector<std::string> numbers;
  for (std::size_t i = 0; i < game().Members.size(); ++i)
    if (game().Members[i].stage == id) numbers.push_back(std::to_string(i + 1));
  numbers.resize(Player.size());
  for (std::size_t i = 0; i < Player.size(); ++i) {
    Player[i]->setActive(int(i) < state.play_count);
    Player[i]->findByName("Number")->get<Text>()->setText(numbers[i]);
  }
}

void ConquestStage::setProgress(ConquestScript::StageKind kind, int progress) const {
  if (kind == ConquestScript::None) return;
  if (progress <= 0) return Progress->setColor(Color::rgb(0x000000));
  const auto [yellow, blue] = stepsOf(kind);
  const auto color = progress >= blue ? ZQColor::BLUE : progress >= yellow ? ZQColor::YELLOW : ZQColor::RED;
  Progress->setColor(ZQColor::GetColor(color));
}

// ---- Panel

void ConquestStageDetail::onCreated() { listen(ConquestGameManager::OnChangeGameData, &ConquestStageDetail::follow); }

// Updates the panel, because other members may change the stage while the player reads.
void ConquestStageDetail::follow() {
  const TableRow<ConquestScript> row = ConquestScript::GET(game().SelectStageId);
  if (!row || !activeAndEnabled()) return;
  stage->OnChangeStage();
  initInfo(*row, game().GetSelectStageData());
}

void ConquestStageDetail::init(int id) {
  game().SelectStageId = id;
  stage->init(id);
  lineupController->SetData(LineupManager::CONQUEST);
  for (const GameObject& part :
       {StageInfoPanel, ControlStageInfoPanel, BossInfoPanel, lineupController->EnemyLineupButton})
    part->setActive(false);
  BossImage->object().setActive(false);
  stage->object().setActive(true);
  if (const TableRow<ConquestScript> row = ConquestScript::GET(id)) initInfo(*row, game().GetSelectStageData());
}

void ConquestStageDetail::Close() {
  DropItemPopupManager::hide();
  object().get<VariableScreen>()->Done();
}

void ConquestStageDetail::showState(const Ref<Text>& line, const Stage& state) const {
  const bool isConquered = ConquestGameManager::isConquered(state);
  const std::string reason = isConquered ? Lang::MSG("CONQUEST_STAGE_COMPLETE") : obstacle(state);
  line->setText(reason.empty() ? Lang::MSG("CONQUEST_STAGE_POSSIBLE") : reason);
  line->setColor(ZQColor::GetColor(reason.empty() || isConquered ? ZQColor::GREEN : ZQColor::YELLOW));
  lineupController->startButton->setInteractable(reason.empty());
}

// Shows who is fighting at the stage, so that players can help there or go elsewhere.
void ConquestStageDetail::showFighters(int stageId) const {
  std::string names;
  for (const ConquestGameData::Member& one : game().Members)
    if (one.stage == stageId) names += "\n" + plainText(one.nickname);
  Fighters->object().setActive(!names.empty());
  Fighters->setText(Lang::MSG("CONQUEST_FIGHTERS") + names);
}

void ConquestStageDetail::initInfo(const ConquestScript& row, const Stage& state) {
  showFighters(row.id);
  switch (row.stage_kind) {
    case ConquestScript::NORMAL:
    case ConquestScript::RANDOM: return showStage(row, state);
    case ConquestScript::CONTROL: return showControl(row, state);
    case ConquestScript::NAMED:
    case ConquestScript::BOSS:
    case ConquestScript::HIDDEN: return showBoss(row, state);
    default: return;
  }
}

void ConquestStageDetail::showStage(const ConquestScript& row, const Stage& state) {
  StageInfoPanel->setActive(true);
  StageKind->setText(kindText(row));
  StageName->setText(row.name);
  StageMissionName->setText(format("[{0}]", Lang::MSG(format("CONQUEST_MISSION_NAME{0}", state.mission))));
  StageMissionDesc->setText(Lang::MSG(format("CONQUEST_MISSION_CONDITION{0}", state.mission)));
  StageProgress->object().setActive(!ConquestGameManager::isConquered(state));
  StageProgress->setText(state.progress == 0 ? Lang::MSG("CONQUEST_STAGE_TASK")
                                             : format(Lang::MSG("CONQUEST_STAGE_LEFT"),
                                                      conquest::progressText(row, state), row.goal() - state.progress));
  showState(StageState, state);
  StageBuff->setText(conquest::buffText(state.buff));
  const std::string tip = tipOf(row);
  StageTip->object().setActive(!tip.empty());
  StageTip->setText(tip);
  // Only once: the faces appear with an animation, and this function runs at each tick of the clock.
  if (!lineupController->EnemyLineupButton->active()) lineupController->SetEnemyForConquest(row.map_face);
}

void ConquestStageDetail::showControl(const ConquestScript& row, const Stage& state) {
  ControlStageInfoPanel->setActive(true);
  ControlKind->setText(kindText(row));
  ControlName->setText(row.name);
  const int rounds = ConquestGameManager::roundsLeft(state);
  const bool isBegun = state.progress > 0 && rounds > 0;
  ControlTask->setText(isBegun ? format(Lang::MSG("CONQUEST_CONTROL_LEFT"), conquest::progressText(row, state), rounds)
                               : Lang::MSG("CONQUEST_CONTROL_DESC"));
  showState(ControlState, state);
  ControlBuff->setText(conquest::buffText(state.buff));
}

void ConquestStageDetail::showBoss(const ConquestScript& row, const Stage& state) {
  const TableRow<StageUnitScript> boss = StageUnitScript::GET(state.named_id);
  BossInfoPanel->setActive(true);
  stage->object().setActive(!boss);  // the boss's own picture is shown instead
  BossImage->object().setActive(bool(boss));
  BossKind->setText(kindText(row));
  BossStage->setText(row.name);
  BossName->setText(boss ? boss->name : "");
  BossImage->setSprite(boss ? Resources::Load<Sprite>("hero/" + boss->prefab) : nullptr);
  BossHp->setText(format("{0}%", state.bossShare()));
  BossWounds->object().setActive(!ConquestGameManager::isConquered(state));
  BossWounds->setText(Lang::MSG("CONQUEST_BOSS_WOUNDS") + partsText(state));
  BossFury->object().setActive(state.id == conquest::throne);
  BossFury->setText(format(Lang::MSG("CONQUEST_KING_FURY"), game().furyPercent()));
  BossBonus->setActive(state.id != conquest::throne);  // the king gives no buff, because his fall ends the game
  BossBuff->setText(conquest::buffText(state.buff));
  showState(BossState, state);
}
