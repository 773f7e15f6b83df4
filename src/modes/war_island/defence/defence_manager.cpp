#include "modes/war_island/defence/defence_manager.h"

#include "app/game_master.h"
#include "battle/commands/battle_commands.h"
#include "battle/commands/command_name.h"
#include "battle/flow/battle_result.h"
#include "battle/flow/current_battle.h"
#include "battle/hud/battery_saving_manager.h"
#include "battle/hud/battle_manager.h"
#include "battle/loading/battle_mode.h"
#include "battle/story/event_scene_handler.h"
#include "core/sound/sound_manager.h"
#include "core/ui/ui_define.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/records/record_manager.h"
#include "engine/base/random.h"
#include "modes/war_island/defence/defence_buff_card_select.h"
#include "modes/war_island/defence/defence_wave_script.h"
#include "modes/war_island/hub/war_island_requests.h"
#include "rewards/result/result_ui_data.h"

using namespace engine;
using namespace battle;
using DEFENCE_KIND = StageEventScript::DEFENCE_KIND;

REGISTER(DefenceManager)

namespace {

constexpr int mostBuffPoints = 10;
// The later the round in which a run starts, the stronger is its weather: envValue is lower by this for each round.
constexpr float weatherPerRound = 0.005f;
// Durations in seconds.
constexpr float pauseAfterRound = 0.5f;
constexpr float pauseAfterReturn = 1;

bool isReplay() { return GameMaster::Instance()->Mode == CommandModes::REPLAY; }

bool bringsActors(const StageEventScript& story) {
  using enum StageEventScript::DIRECTION_KIND;
  return (story.direction_kind == SCREEN || story.direction_kind == MSG_AND_SCREEN) &&
         story.screen_direction == StageEventScript::SCREEN_DIRECTION::ENTER;
}

SharedRef<ResultUIData> resultOf(const DefenceEnd& reply, bool isWin, int expBefore) {
  const auto result = std::make_shared<ResultUIData>();
  result->initDefence();
  result->isWin = isWin;
  addBattleRewards(*result, reply, reply.user_exp - expBefore);
  return result;
}

}  // namespace

void DefenceManager::onCreated() { object().getOrAdd<CommandName>()->id = object().name; }

int DefenceManager::nextStartRound() {
  return defence::startRound(UserRecord::Instance()->TotalDefenceRound, DefenceWaveScript::GET_LAST_ROUND());
}

void DefenceManager::SetStartRound(int first) {
  reset();
  startRound = lastClearRound = round = first;
  wave = calculationWave(first);
  createWave = calculationWave(first + 1);
  playRoundStartEvent = RecordManager::Instance()->GetPlayEvent(RecordTypes::DEFENCE_ROUND_START) < first &&
                        DefenceWaveScript::EXIST_STAGE_EVENT(first, DefenceWaveScript::DEFENCE_BEFORE);
  SetRandomEnvironment();
}

void DefenceManager::reset() {
  isStop = isRedTeamDieWait = isRoundSetting = isReporting = isRefused = false;
  createWave = buffPoint = 0;
  addBuffList.clear();
}

void DefenceManager::SetRandomEnvironment() {
  envKind = StageDataScript::ENV(randomInt(StageDataScript::HOT, StageDataScript::DUST + 1));
  envValue = 1 - weatherPerRound * float(startRound);
}

void DefenceManager::setNextWave(int nowWave) {
  wave = nowWave;
  if (isLastWave(nowWave)) isStop = true;
  round = calculationRound(nowWave);
  hub()->battleManager->UpdateWaveUI(round);
}

// ---- Between two rounds

Sequence DefenceManager::roundStart() {
  co_await seconds(pauseAfterRound);
  co_await waitForStory();
  buffPoint = std::min(buffPoint + 1, mostBuffPoints);
  if (createWave == 0) createWave = wave + 1;
  removeBuff();
  isMonsterLoadingComplete = false;
  selectedIndex = -1;
  isRoundSetting = true;
  hub()->battleManager->setBottomBarActive(false);
  if (!isReplay()) hub()->StartDefenceBuffSelectUI();

  co_await PlayHeroOwnPlace();
  co_await seconds(pauseAfterReturn);
  setHeroAnimation(false);
  co_await waitForStory();
  co_await createNextRound();
  if (!isReplay()) co_await waitForChoice();

  setHeroAnimation(true);
  hub()->battleManager->UpdateWaveUI(calculationRound(wave + 1));
  hub()->battleManager->setBottomBarActive(true);
  if ((round + 1) % UIDefine::DEFENCE_SUPPLY_BOX_REGEN_ROUND == 0) battle::mapSetting()->CreateSupplyBox();
  co_await waitForStory();
  camera()->playGameCamera();
  Command::send(object(), commands::DefenceCard{.id = selectBuffId, .pointsLeft = buffPoint - selectBuffPoint});
  co_await until([this] { return !isRoundSetting; });  // a replay waits for the recorded card
  isStop = false;
}

Sequence DefenceManager::createNextRound() {
  hub()->stageEvent->ClearHero();
  PreadingEventActor(calculationRound(createWave));
  while (createWave <= WAVE_MAX) {
    co_await battle::mapSetting()->LoadingActor(createWave);
    if (isLastWave(createWave++)) break;
  }
  isMonsterLoadingComplete = true;
}

Sequence DefenceManager::waitForChoice() {
  warDefenceBuffSelect->monsterLoadingComplete();
  const auto isUnattended = [] {
    return GameMaster::Instance()->IsAutoPlaying() || BatterySavingManager::Instance()->IsSavingMode();
  };
  co_await until([&] { return !warDefenceBuffSelect->isShow || isUnattended(); });
  if (warDefenceBuffSelect->isShow) isHeldForGood() ? defenceAbort() : warDefenceBuffSelect->StartSelectRandomCard();
  co_await until([this] { return !warDefenceBuffSelect->isShow; });
}

bool DefenceManager::isHeldForGood() const { return battleMode().roundsLeft && round >= battleMode().roundsLeft(); }

void DefenceManager::defenceAbort() {
  hub()->soundMananger->EndBGM();
  play()->CheckGameEnd(true, true);
  warDefenceBuffSelect->deactive();
}

// Waits for the reply to the previous report, because the server only accepts reports in order. The last hero may fall
// while the previous round's report is pending.
Sequence DefenceManager::RoundEnd(bool isWin, std::string point) {
  co_await until([this] { return !isReporting; });
  if (isReplay() || isRefused) co_return;

  Command::close();
  isReporting = true;
  DefenceEnd::Request(point, whileAlive([this, isWin, expBefore = UserData::Instance()->Exp](const DefenceEnd& reply) {
                        isReporting = false;
                        isRefused = !reply.IsSucceed();
                        if (isRefused) return;
                        BatterySavingManager::Instance()->AddResultData(resultOf(reply, isWin, expBefore));
                        lastClearRound = round;
                      }));
  Command::resetGamePlay();  // what happens until the reply comes belongs to the next report
  co_await until([this] { return !isReporting; });
}

// ---- Stories

void DefenceManager::StageEvent(DEFENCE_KIND kind, int id) {
  if (kind != DEFENCE_KIND::WAVE_EVENT || id != 0) hub()->stageEvent->PlayEvent(kind, id);
}

void DefenceManager::StageEvent(const std::vector<int>& eventIdList) { hub()->stageEvent->PlayEvent(eventIdList); }

Sequence DefenceManager::waitForStory() {
  co_await until([] { return !hub()->stageEvent->IsEventPlaying(); });
}

void DefenceManager::PreadingEventActor(int ofRound) {
  for (const int moment : {DefenceWaveScript::DEFENCE_BEFORE, DefenceWaveScript::WAVE_AFTER}) {
    for (const int id : DefenceWaveScript::GET_STAGE_EVENT_LIST(ofRound, moment)) {
      const TableRow<StageEventScript> story = StageEventScript::FindDefenceWaveEvent(DEFENCE_KIND::WAVE_EVENT, id);
      if (story && bringsActors(*story))
        hub()->stageEvent->PreloadingHero(StageEventScript::setEventHeroList(story->screen_direction_value));
    }
  }
}
