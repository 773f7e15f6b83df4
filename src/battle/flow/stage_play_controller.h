// Runs a battle once its units are placed: the entrance, sections or waves, the end and the result. World stages use
// it as it is; the other modes derive from it.
#pragma once

#include <optional>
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

  static constexpr float waveLength = 24;  // of a section, along x

  bool isStart = false;
  bool isOver = false;
  bool isWaveType = false;  // waves come by the clock; otherwise the party walks from section to section
  bool isWaveStart = false;
  bool isPlayingBossDirection = false;  // until the boss's banner has gone
  bool isBuffPause = false;
  engine::Vec3 bossDiePos{0};

  // A story that the battle waits for.
  bool isEvent = false;
  bool isEventEnd = false;

  // The stages of a move to the next section.
  bool isPlayingSection = false;  // from the last enemy's fall until the first hero has arrived
  bool isCameraDefault = false;   // everybody stands ready
  bool isScroll = false;          // they walk
  bool isPlay = true;             // they may talk: not on the way, nor while a defence stands still between its rounds
  bool isAllArrive = true;
  bool isCameraScroll = false;

  void onStarted() override;
  virtual void init();

  // The start: the opening story or the entrance, which calls StartPlay.
  virtual void StartBattleScene();
  void bringHeroesIn();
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
  // Its story holds the camera: while others fight on, it waits for the end of the section.
  void tellBossFall(engine::Vec3 place);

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
  // A free place in view. It is not drawn from the battle's seed: send it in a command.
  virtual engine::Vec3 GetRandomPosition(const GameObject& unit, bool isIn, bool isCenter) const;
  bool CheckPlaySection() const { return !isAllArrive; }
  bool checkScroll() const { return isScroll; }
  bool isButtonEnable() const { return isScroll; }

  // The end: stage_play_controller_end.cpp. Asked after every death, and when the time is up.
  virtual void CheckGameEnd(bool immediatelyDefeat, bool isBlue);
  virtual bool isMobDefeat() const;
  virtual void commandPlayHeroScene(const commands::Ending& ending);
  void SetGameEnd();
  engine::Sequence TurnOffDeath(GameObject g, float time);  // the fallen one goes after so many seconds
  void WinBlueTeam();                                       // after SetGameEnd
  void DefeatBlueTeam();
  // Between the end and its result: a player who left now would lose it.
  bool isResultPending() const;
  // Asked in each frame by whoever leads out of the battle. What is won already is reported first, without more talk.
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
  bool isRecorded = false;  // still known when the bus has closed

 private:
  // Somebody on the way to the next section.
  struct SectionMoveHero {
    void SetData(const GameObject& unit, engine::Vec3 pos);
    bool IsDie() const;

    GameObject hero;
    engine::Ref<StageAnimationHandler> anihandler;
    engine::Ref<StageAIHandler> aihandler;
    engine::Ref<StageUnitStatus> status;
    engine::Vec3 heroPos{0};
    int rotate = 1;                    // which way round it turns
    bool isArriveBeforeStart = false;  // there, and waiting for its AI
  };

  engine::Sequence startArrivingHeroes();
  engine::Sequence waitForStories();
  void tellPostponedFall();
  bool hasEndStory() const;
  engine::Sequence playEndStory();

  int mapSection() const;  // from 0, counted from the map's beginning
  engine::Sequence playNextSection();
  engine::Sequence getReady();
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

  engine::Ref<StageStartScene> titleCard_;
  int _wave = 0;
  std::vector<SectionMoveHero> moveHeros;
  int arriveCount = 0;  // how many still walk
  bool isFirstArrive = false;
  bool defeatPostponed_ = false;   // it came during a move
  std::optional<int> untoldFall_;  // of a boss, in that wave
};
