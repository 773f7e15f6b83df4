// StagePlayController: the beginning of a battle, its waves, the boss's entrance and the stories.
#include "battle/flow/stage_play_controller.h"

#include <algorithm>
#include <array>
#include <utility>

#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/buff_text_manager.h"
#include "battle/commands/battle_commands.h"
#include "battle/commands/command_manager.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/flow/stage_start_scene.h"
#include "battle/fx/camera_manager.h"
#include "battle/hud/battle_manager.h"
#include "battle/loading/battle_mode.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/story/event_scene_handler.h"
#include "battle/story/world_stage_direction_manager.h"
#include "battle/units/stage_unit_controller.h"
#include "core/base/interruptions.h"
#include "core/tables/lang.h"
#include "data/tables/stage_unit_script.h"

using namespace engine;
using namespace battle;
using SECTION_KIND = StageEventScript::SECTION_KIND;

REGISTER(StagePlayController)

namespace {

[[maybe_unused]] const int momentRegistration = registerMoment(Moment::BattleOver, &battle::isOver);

// Times in seconds.
constexpr float openingStoryDelay = 1;  // the title card's name fades meanwhile
constexpr float waveLeadTime = 2;       // from the beginning of a wave until it attacks

// Where the camera stands for a boss's entrance, by the map's camera type.
constexpr std::array<Vec3, 5> worldBossCameraPos{
    {{16, 0, -4.5f}, {23.5f, 0, -10.5f}, {31, 0, -9}, {23, 0, -11.5f}, {12.5f, 0, -7.5f}}};
constexpr float worldBossCameraFov = 16;

// Returns the boss of this wave that has yet to enter. `units.boss` is the one placed last, which may belong to a later
// wave. A boss that belongs to all waves enters only once.
GameObject waitingBoss(const StageUnitController& units, int wave) {
  GameObject found;
  for (const BattleUnit& red : units.redTeam) {
    if (red.Kind != Unit::KIND::BOSS || red.IsDie() || !red.IsInWave(wave) || red.aihandler->isStartMobMove) continue;
    if (!found || red.unit == units.boss) found = red.unit;
  }
  return found;
}

}  // namespace

void StagePlayController::onStarted() {
  isRecorded = CommandManager::Instance()->commandMode == CommandManager::RECODING;
  init();
}

void StagePlayController::init() {
  hmanager = heroes();
  FactoryManager::Instance()->PlayController = this;
  hub()->battleManager->InitChainAttack();
  isWaveType = battleMode().comesInWaves;
  linkunit = hub()->unitController->GetLinkUnit();
}

void StagePlayController::StartBattleScene() {
  const Ref<EventSceneHandler> stories = hub()->stageEvent;
  if (!stories || !stories->isEventExist(wave(), SECTION_KIND::START_FIRST_HERO)) return bringHeroesIn();
  if (titleCard) titleCard->start(titleCard->PlayStartScene());
  stories->PlayEventDelay(wave(), SECTION_KIND::START_FIRST_HERO, openingStoryDelay, true);
}

void StagePlayController::bringHeroesIn() {
  if (titleCard)
    titleCard->start(titleCard->PlayEndStartScene());
  else
    hmanager->playHeroScene();
}

void StagePlayController::StartPlay(float) {
  if (isWaveType)
    coPlayWave = start(PlayWave());
  else
    StagePlayController::startWave();
  StartWorldSectionDirection();
  isStart = true;
}

// Each wave comes on time, whether or not the one before is beaten. The battle ends when the last wave is beaten.
Sequence StagePlayController::PlayWave() {
  while (!isOver) {
    co_await seconds(waveLeadTime);
    if (wave() >= 1 && !isLastWave()) start(battle::mapSetting()->LoadingActor(wave() + 1));
    startWave();
    if (isLastWave()) co_return;

    co_await seconds(float(mapSetting()->stage.WT));
    setWave(wave() + 1);
    isWaveStart = true;
  }
}

void StagePlayController::startWave() {
  StageAIHandler::startAllAI();
  StartBossAI();
}

bool StagePlayController::isLastWave() const { return wave() >= mapSetting()->stage.WC - 1; }

void StagePlayController::setWave(int wave) {
  if (wave == _wave) return;
  hub()->battleManager->UpdateSectionUI(wave + 1);
  _wave = wave;
  StartWorldSectionDirection();
}

void StagePlayController::StartWorldSectionDirection() {
  if (const auto scenery = hub()->worldStageDirectionManager)
    scenery->StartWorldSectionDirection(wave() + mapSetting()->stage.SS);
}

void StagePlayController::StartHeroAI() { start(startArrivingHeroes()); }

Sequence StagePlayController::startArrivingHeroes() {
  while (arriveCount > 0 && !isOver) {
    for (SectionMoveHero& walker : moveHeros) {
      if (!std::exchange(walker.isArriveBeforeStart, false) || walker.IsDie()) continue;
      walker.aihandler->isPause = false;
      walker.aihandler->startAI();
    }
    co_await nextFrame();
  }
  if (isOver) co_return;
  StageAIHandler::resumeHeroAI();
  StageAIHandler::startHeroAI();
}

// Starts breakable objects here, because they make no entrance, at whose end other units start.
void StagePlayController::MoveMobsStartAI(const Units& units) {
  for (const GameObject& unit : units) {
    const Ref<StageAIHandler> ai = unit->get<StageAIHandler>();
    if (ai->unit->kind == Unit::KIND::OBJECT_DESTROY && !ai->isMobItem) ai->startAI();
  }
}

// The camera must start first, because the banner and the boss wait for its return.
void StagePlayController::StartBossAI() {
  const Ref<StageUnitController> units = hub()->unitController;
  const GameObject boss = waitingBoss(*units, wave());
  if (!boss || isOver) return;

  const Ref<StageAIHandler> ai = boss->get<StageAIHandler>();
  isPlayingBossDirection = true;
  units->boss = boss;
  units->setActiveBoss();
  start(camera()->StartBossAppearCameraAnimation(boss, GetBossZoomInPos(), GetBossZoomInFOV()));
  start(hub()->PlayBossAppearUI(ai->unit));
  ai->startMobMove();
  ai->isPause = false;
}

Vec3 StagePlayController::GetBossZoomInPos() const {
  return worldBossCameraPos[std::min(std::size_t(camera()->cameraType), worldBossCameraPos.size() - 1)];
}

float StagePlayController::GetBossZoomInFOV() const { return worldBossCameraFov; }

Sequence StagePlayController::PlayWaitGameCamera(float delay) {
  if (wave() < 1)
    co_await seconds(delay);
  else
    co_await until([this] { return !isCameraScroll; });
  camera()->SetCameraType();
  camera()->playGameCamera();
}

void StagePlayController::SetEventState(bool isStarting) {
  isEvent = isStarting;
  isEventEnd = false;
}

void StagePlayController::PlayEvent(int wave, SECTION_KIND kind) { hub()->stageEvent->PlayEvent(wave, kind); }

void StagePlayController::StartHeroInBattleEvent() {
  const Ref<EventSceneHandler> stories = hub()->stageEvent;
  if (stories && stories->isEventExist(wave(), SECTION_KIND::START_FIRST_HERO_IN_BATTLE))
    stories->PlayEventDelay(wave(), SECTION_KIND::START_FIRST_HERO_IN_BATTLE, false);
}

// Waits a frame first: the story of a boss's death begins just after the check that leads here, and must not be cut
// off.
Sequence StagePlayController::waitForStories() {
  co_await nextFrame();
  co_await until([] { return !hub()->stageEvent->IsEventPlaying(); });
}

bool StagePlayController::hasEndStory() const {
  return hub()->stageEvent && hub()->stageEvent->isEventExist(wave(), SECTION_KIND::END);
}

Sequence StagePlayController::playEndStory() {
  SetEventState(true);
  PlayEvent(wave(), SECTION_KIND::END);
  co_await until([this] { return !isEvent || isEventEnd; });
}

void StagePlayController::OpenSupplyBox(const GameObject& supplybox) {
  Command::send(object(), commands::SupplyBox{supplybox});
}

void StagePlayController::commandOpenSupplyBox(const commands::SupplyBox& opened) {
  if (opened.box) hub()->bufftextmanager->CheckBuffText(opened.box, true, Lang::MSG("GET_SUPPLIES"), false);
}
