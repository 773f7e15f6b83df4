// Runs a battle once its units are placed: the entrance, sections or waves, the end and the result. World stages use
// it as it is; the other modes derive from it.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "battle/units/units.h"
#include "core/base/game_object.h"
#include "data/tables/stage_event_script.h"
#include "engine/base/math.h"

class StageAIHandler;
class StageAnimationHandler;
class StageHeroManager;
class StageStartScene;
class StageUnitStatus;
namespace commands {
struct Ending;
struct SupplyBox;
}  // namespace commands

class StagePlayController : public engine::Component {
  COMPONENT(StagePlayController, engine::Component)

  static constexpr float waveLength = 24;  // length of a section along x

  bool isStart = false;
  bool isOver = false;
  bool isWaveType = false;  // waves come by the clock; otherwise the party walks from section to section
  bool isWaveStart = false;
  bool isPlayingBossDirection = false;  // true from the boss's entrance until its banner has gone
  bool isBuffPause = false;
  engine::Vec3 bossDiePos{0};

  // State of a story that the battle waits for.
  bool isEvent = false;
  bool isEventEnd = false;

  // Steps of a move to the next section.
  bool isPlayingSection = false;  // from the last enemy's death until the first hero has arrived
  bool isCameraDefault = false;   // from the party's halt until the first hero has arrived
  bool isScroll = false;          // the party walks
  bool isPlay = true;             // the heroes may talk: not while they walk, nor in a defence between two rounds
  bool isAllArrive = true;
  bool isCameraScroll = false;

  void onStarted() override;
  virtual void init();

  // Plays the opening story, if there is one, then the heroes' entrance, which calls StartPlay.
  virtual void StartBattleScene();
  void bringHeroesIn();
  engine::Ref<StageStartScene> titleCard;  // nullptr outside world stages
  virtual void StartPlay(float delay);
  virtual engine::Sequence PlayWave();
  virtual void startWave();
  virtual void StartHeroAI();
  virtual void MoveMobsStartAI(const Units& units);
  void StartBossAI();
  virtual engine::Vec3 GetBossZoomInPos() const;
  virtual float GetBossZoomInFOV() const;
  void playGameCamera(float delay) { start(PlayWaitGameCamera(delay)); }
  engine::Sequence PlayWaitGameCamera(float delay);

  // The section or wave, from 0.
  int wave() const { return _wave; }
  int getWave() const { return _wave; }
  void setWave(int wave);
  bool IsSectionKind() const { return !isWaveType; }

  virtual void SetEventState(bool isStarting);
  virtual void PlayEvent(int wave, StageEventScript::SECTION_KIND kind);
  void StartHeroInBattleEvent();

  void OpenSupplyBox(const GameObject& supplybox);
  void commandOpenSupplyBox(const commands::SupplyBox& opened);
  bool IsObjectDeathDamageAndBuffOK() const { return !isPlayingSection && !isOver; }

  void pauseBuffTimer() { isBuffPause = true; }
  void resumeBuffTimer() { isBuffPause = false; }
  bool isBuffTimerPause() const { return isBuffPause; }

  // Sections: stage_play_controller_sections.cpp.
  void SetStartSection();
  float GetWaveStartPosX() const;
  std::span<engine::Vec3> heroVecs() const;  // the formation's places in the present section
  virtual bool IsInSectionRange(engine::Vec3 pos) const;
  bool IsEmptyPosition(engine::Vec3 pos, float zSize) const;
  // Returns a random free place in view, or the middle of the view if none is found, if `isIn` is false, or with
  // `isCenter`. The place isn't drawn from the battle's seed, so it must be sent in a command.
  virtual engine::Vec3 GetRandomPosition(const GameObject& unit, bool isIn, bool isCenter) const;
  bool CheckPlaySection() const { return !isAllArrive; }
  bool checkScroll() const { return isScroll; }
  bool isButtonEnable() const { return isScroll; }

  // The end: stage_play_controller_end.cpp. CheckGameEnd is called after each death that may end the battle,
  // and when the time is up.
  virtual void CheckGameEnd(bool immediatelyDefeat, bool isBlue);
  virtual bool isMobDefeat() const;
  virtual void commandPlayHeroScene(const commands::Ending& ending);
  void SetGameEnd();
  engine::Sequence TurnOffDeath(GameObject g, float time);  // hides a dead unit after `time` seconds
  void WinBlueTeam();                                       // call SetGameEnd first
  void DefeatBlueTeam();
  // Whether the battle has ended but its result isn't shown yet: a player who left now would lose the result.
  bool isResultPending() const;
  // Whether leaving the battle must wait; called in each frame by code that wants to leave. A mode can override this to
  // report first what is already won.
  virtual bool delaysLeaving() { return isResultPending(); }

  virtual std::string calculationResultPoint() const;
  virtual float getRankPoint() const;
  int getSurvivalCount() const;
  int getKillCount() const;
  float getGiveAllDamage() const;
  float getGetAllDamage() const;

 protected:
  virtual void SetResult(bool isWin);
  void SetHeroEnd(const Units& winner, const Units& loser);
  float PlayHeroEndAnimation(const Units& winner, const Units& loser);
  engine::Sequence SetResultEff(bool isWin);
  void StartWorldSectionDirection();
  bool isLastWave() const;

  engine::Ref<StageHeroManager> hmanager;
  GameObject linkunit;
  engine::SequenceHandle coPlayWave;
  bool isRecorded = false;  // stored here, because the command bus forgets it when it closes

 private:
  // A unit on the way to the next section.
  struct SectionMoveHero {
    void SetData(const GameObject& unit, engine::Vec3 pos);
    bool IsDie() const;

    GameObject hero;
    engine::Ref<StageAnimationHandler> anihandler;
    engine::Ref<StageAIHandler> aihandler;
    engine::Ref<StageUnitStatus> status;
    engine::Vec3 heroPos{0};
    int rotate = 1;                    // direction in which the unit turns round: 1 or -1
    bool isArriveBeforeStart = false;  // the unit has arrived, and waits for its AI to start
  };

  engine::Sequence startArrivingHeroes();
  engine::Sequence waitForStories();
  bool hasEndStory() const;
  engine::Sequence playEndStory();

  int mapSection() const;  // from 0, counted from the map's beginning
  engine::Sequence playNextSection();
  engine::Sequence finishSection();
  engine::Sequence waitHeroArrive();
  void clearSection();
  void PlayLineOutMobOut();
  void PlayAutoSkillMobStop();
  engine::Sequence haltParty();
  void startWalking();
  void setMoveUnits();
  engine::Sequence playMoveDirection(std::size_t index, float aiStartPosX);
  engine::Sequence PlayCameraScroll();
  void startSection();
  void switchScroll();

  bool judgePostponedDefeat();
  void PlayHeroWin();
  engine::Sequence PlayEndWorld();
  engine::Sequence PlayEndBattle(bool isBlueWin, Units winners, Units losers);

  int _wave = 0;
  std::vector<SectionMoveHero> moveHeros;
  int arriveCount = 0;  // number of units that still walk
  bool isFirstArrive = false;
  bool defeatPostponed_ = false;  // the party was defeated during a move to the next section
};
