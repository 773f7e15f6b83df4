// StagePlayController: the check whether a battle has ended, and its closing scene.
#include <algorithm>

#include "battle/ai/skill_range_manager.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/buff_manager.h"
#include "battle/commands/battle_commands.h"
#include "battle/commands/command_manager.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/game_time_manager.h"
#include "battle/hud/battle_manager.h"
#include "battle/hud/hero_state_manager.h"
#include "battle/hud/setting_panel.h"
#include "battle/interaction/interaction_manager.h"
#include "battle/loading/battle_mode.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/story/event_scene_handler.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "core/sound/sound_manager.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/clock.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;
using namespace battle;

namespace {

// Times in seconds.
constexpr float longestTalkWait = 3;  // for a tutorial, and the same again for a story
constexpr float resultEffectTime = 3;
constexpr float defeatPause = 1;  // after a defeat, in place of the winners' exit
constexpr float resultDelay = 0.5f;

void closeWhatIsOpen() {
  if (const Ref<SettingPanel> options = battle::mapSetting()->settingPanel) options->Close();
  hub()->skillrangemanager->RemoveAllRange();
  if (hub()->interactionManager) hub()->interactionManager->CloseInteractionUI();
}

// Ends the unit's part in the fight. Returns false if the unit was no longer fighting.
bool endFight(const GameObject& unit) {
  const Ref<StageUnitStatus> status = unit && unit->activeInTree() ? unit->get<StageUnitStatus>() : nullptr;
  if (!status || status->isEnd()) return false;
  unit->get<StageAIHandler>()->setHeroEnd();
  hub()->buffmanager->removeAllBuff(unit, false);
  return true;
}

// Whether a unit of the defeated side must still die. Units that stayed outside the fight walk off the field instead.
bool IsDefeatDieUnit(const StageAnimationHandler& actions) {
  return actions.GetNowState() != ActorState::DEATH && actions.aniDeath && !actions.aihandler->isLineOut;
}

// Tests `holds` once a frame and gives up after longestTalkWait, so a talk that doesn't end can't
// keep the result back. `holds` is a plain function pointer, so the lambdas passed here can't
// capture anything.
Sequence waitWhile(bool (*holds)()) {
  for (float waited = 0; holds() && waited < longestTalkWait; waited += gameClock().frameTime) co_await nextFrame();
}

Sequence waitForTalk() {
  co_await waitWhile([] { return TutorialManager::Instance()->isPlayTutorial(); });
  co_await waitWhile([] { return hub()->stageEvent && hub()->stageEvent->IsEventPlaying(); });
}

Sequence sendOff(Ref<StageHeroManager> heroes, Units winners) {
  for (const GameObject& winner : winners) {
    if (!winner || !winner->activeInTree()) continue;
    if (!Unit::isHeroDirectionKind(winner->get<StageUnitStatus>()->getUnit()->kind)) continue;
    heroes->PlayHeroExit(winner);
    // The wait follows the last exit too: five heroes take 5 * 0.2 = 1 s.
    co_await seconds(StageHeroManager::HeroAppearExitTerm);
  }
}

}  // namespace

// `isBlue` is the side of the unit that died. A blue death can bring defeat but doesn't go on to
// the win check; a red one doesn't test the party. `immediatelyDefeat` forces the defeat for
// either side.
void StagePlayController::CheckGameEnd(bool immediatelyDefeat, bool isBlue) {
  if (isOver) return;
  if (immediatelyDefeat || (isBlue && hmanager->CheckBlueDefeat())) {
    if (isPlayingSection)
      defeatPostponed_ = true;
    else
      DefeatBlueTeam();
    return;
  }
  // While isPlayingSection is set, the section is already won, and another red death mustn't start
  // playNextSection again. In a wave battle nothing happens here before the last wave, since
  // PlayWave brings the next one by the clock.
  if (isBlue || isPlayingSection || !isMobDefeat()) return;
  if (isLastWave())
    PlayHeroWin();
  else if (IsSectionKind())
    start(playNextSection());
}

bool StagePlayController::judgePostponedDefeat() {
  if (!defeatPostponed_) return false;
  // Must be cleared first, or CheckGameEnd would postpone the defeat once more.
  isPlayingSection = false;
  CheckGameEnd(true, true);
  return true;
}

// The units of a wave count from its beginning, even before they have entered.
bool StagePlayController::isMobDefeat() const {
  const auto isDue = [this](const BattleUnit& red) {
    return red.IsMob() && !red.IsLineOut && !red.IsSummon && red.IsInWave(wave()) && !red.IsEnd();
  };
  const StageUnitController& units = *hub()->unitController;
  // Both tests must pass: a count of 0 isn't enough while a unit of this wave is still due.
  return !units.getMobsExceptObjCount() && std::ranges::none_of(units.redTeam, isDue);
}

// The win goes out as a command, and isOver stays false until commandPlayHeroScene handles it.
// That method therefore ignores an Ending that arrives when the battle is already over.
void StagePlayController::PlayHeroWin() {
  PlayLineOutMobOut();
  Command::send(object(), commands::Ending{0});
}

void StagePlayController::commandPlayHeroScene(const commands::Ending&) {
  if (isOver) return;
  SetGameEnd();
  start(PlayEndWorld());
}

// Holds the win back until a running story and then the END story are over. isOver is already set,
// so a death meanwhile can't turn the win into a defeat.
Sequence StagePlayController::PlayEndWorld() {
  if (hub()->stageEvent) co_await waitForStories();
  if (hasEndStory()) co_await playEndStory();
  WinBlueTeam();
}

Sequence StagePlayController::TurnOffDeath(GameObject g, float time) {
  co_await seconds(time);
  if (g) g->setActive(false);
}

// Once isOver is set, CheckGameEnd and commandPlayHeroScene return at once, so a second ending
// can't start. The closing scene isn't started here: WinBlueTeam or DefeatBlueTeam does that.
void StagePlayController::SetGameEnd() {
  isOver = true;
  hub()->battleManager->CloseExitPopup();  // a "Yes" in it would now leave without the result
  camera()->cameraNotUpdate = true;
  PlayAutoSkillMobStop();
}

void StagePlayController::WinBlueTeam() {
  Units winners, losers;
  hub()->unitController->GetBlueTeam(false, winners);
  hub()->unitController->GetRedTeam(true, losers);
  start(PlayEndBattle(true, std::move(winners), std::move(losers)));
}

// Calls SetGameEnd itself, because a defeat doesn't pass through commandPlayHeroScene, which does
// so for a win.
void StagePlayController::DefeatBlueTeam() {
  SetGameEnd();
  Units winners, losers;
  hub()->unitController->GetRedTeam(false, winners);
  hub()->unitController->GetBlueTeam(true, losers);
  start(PlayEndBattle(false, std::move(winners), std::move(losers)));
}

// Takes both lists by value, because it runs on after the function that filled them has returned.
Sequence StagePlayController::PlayEndBattle(bool isBlueWin, Units winners, Units losers) {
  closeWhatIsOpen();
  // PlayWave tests isOver only at the top of its loop. Left running, it could still start a wave
  // or raise the wave number after one of its waits.
  coPlayWave.stop();
  SetHeroEnd(winners, losers);
  co_await until([] { return hub()->gameTimeManager->IsDefaultTimeScale(); });
  co_await seconds(PlayHeroEndAnimation(winners, losers));

  hub()->soundMananger->EndBGM();
  hub()->HeroHPUICanvas->setActive(false);
  if (battleMode().isWorldStage) co_await waitForTalk();
  // Started without waiting, so the effect runs beside the steps below. After a defeat SetResult
  // follows 1 + 0.5 = 1.5 s later, while the effect stays on for 3 s.
  start(SetResultEff(isBlueWin));
  if (isBlueWin)
    co_await sendOff(hmanager, winners);
  else
    co_await seconds(defeatPause);

  CommandManager::Instance()->close();
  co_await seconds(resultDelay);
  hub()->soundMananger->PlayResultUISound(isBlueWin);
  SetResult(isBlueWin);
}

void StagePlayController::SetHeroEnd(const Units& winner, const Units& loser) {
  for (const GameObject& unit : winner) endFight(unit);
  for (const GameObject& unit : loser) {
    // A loser whose fight had ended before is skipped, so its gauge isn't touched again.
    if (!endFight(unit) || !unit) continue;
    if (const Ref<HeroStateManager> gauge = unit->get<HeroStateManager>()) gauge->RemoveHP();
  }
}

float StagePlayController::PlayHeroEndAnimation(const Units& winner, const Units& loser) {
  float longest = 0;
  for (const GameObject& unit : winner) {
    const Ref<StageAnimationHandler> actions = unit ? unit->get<StageAnimationHandler>() : nullptr;
    if (!actions || !actions->aniCheer) continue;
    if (!mayFollow(actions->GetNowState(), ActorState::CHEER)) continue;  // the unit has just died, or is reviving
    actions->SetState(ActorState::CHEER);
    longest = std::max(longest, actions->GetCheerTime());
  }
  for (const GameObject& unit : loser) {
    const Ref<StageAnimationHandler> actions = unit ? unit->get<StageAnimationHandler>() : nullptr;
    if (!actions || !IsDefeatDieUnit(*actions)) continue;
    longest = std::max(longest, actions->aniDeath->length());
    actions->checkDie(nullptr);
  }
  return longest;
}

Sequence StagePlayController::SetResultEff(bool isWin) {
  hub()->battleManager->HideChainAttackResultUI();  // the cards would cover the result effect
  const GameObject effect = isWin ? hub()->ResultWin : hub()->ResultDefeat;
  hub()->soundMananger->PlayUISound(SoundManager::end_battle);
  if (effect) effect->setActive(true);
  co_await seconds(resultEffectTime);
  if (effect) effect->setActive(false);
}
