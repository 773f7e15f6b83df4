// One run of the defence: its rounds and waves, its weather, the cards between the rounds, and each round's report. It
// persists after the battle. The play controller runs the waves, and calls this class when a round ends.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "battle/units/units.h"
#include "core/base/game_object.h"
#include "core/base/singleton.h"
#include "data/tables/defence_buff_script.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_event_script.h"
#include "rules/defence.h"

class DefenceBuffCardSelect;
namespace commands {
struct DefenceCard;
}

class DefenceManager : public Singleton<DefenceManager> {
  COMPONENT(DefenceManager, Singleton<DefenceManager>)

  // Waves and rounds are numbered from 1, also in a run that starts with a later round. A round has three waves, each
  // tenth round only one.
  static int calculationWave(int of) { return of / 10 * 28 + std::max(0, of % 10 * 3 - 2); }  // the round's first wave
  static int calculationRound(int of) { return (of - 1) % 28 / 3 + (of - 1) / 28 * 10 + 1; }
  static int placeInRound(int of) { return (of - 1) % 28 % 3 + 1; }  // position of a wave in its round, from 1
  static bool isLastWave(int of) { return of != 0 && calculationRound(of + 1) != calculationRound(of); }
  static int calculationStartRound(int record) { return defence::startRound(record); }
  static int nextStartRound();  // the round in which the player's next run starts

  int startRound = 1;
  int round = 1;
  int wave = 1;  // the last wave that was started; before that, the wave with which the run begins
  int WAVE_MAX = 0;
  int lastClearRound = 0;            // the last round that was reported; before that, startRound
  bool playRoundStartEvent = false;  // whether the run begins with a story that the player hasn't seen
  StageDataScript::ENV envKind = StageDataScript::NONE;
  float envValue = 1;

  // True from the fall of a round's last enemy until the next round, and before the first round.
  bool isRoundTimePause = true;
  bool isStop = false;            // true from the beginning of a round's last wave until the next round
  bool isRedTeamDieWait = false;  // true from the beginning of a round's last wave until the story after it is over
  bool isRoundSetting = false;

  void SetStartRound(int first);
  void reset();
  void SetRandomEnvironment();
  void setNextWave(int nowWave);
  engine::Sequence roundStart();  // everything that happens between two rounds
  bool isHeldForGood() const;
  void defenceAbort();

  // Reports a round, and ends when the server has answered, even if it has refused.
  engine::Sequence RoundEnd(bool isWin, std::string point);
  bool isRefused = false;  // whether a report was refused; the run can't continue then

  // ---- Heroes between two rounds, in defence_manager_heroes.cpp
  static Units standing();  // the living heroes, without summoned units
  // Lets the heroes walk back to where they began, and wait there for the next wave.
  static engine::Sequence PlayHeroOwnPlace();
  // false: freezes the heroes, their effects and the timers of their buffs.
  static void setHeroAnimation(bool isPlay);
  static void setEffect(const engine::SceneObject& unit, bool isPlay);

  // ---- Stories
  static void StageEvent(StageEventScript::DEFENCE_KIND kind, int id);
  static void StageEvent(const std::vector<int>& eventIdList);
  static engine::Sequence waitForStory();
  static void PreadingEventActor(int ofRound);

  // ---- Cards, in defence_manager_cards.cpp
  static constexpr int BUFF_NONE_INDEX = 4;  // index of the card that stands for no card
  engine::Ref<DefenceBuffCardSelect> warDefenceBuffSelect;
  int buffPoint = 0;
  bool isMonsterLoadingComplete = false;  // whether the next round's enemies are loaded; only then can a card be taken
  int selectedIndex = -1;

  // Returns the hero that the card would affect; nullptr for cards that affect all heroes.
  static GameObject getBuffTarget(const DefenceBuffScript& card);
  static GameObject useBuffTarget(DefenceBuffScript::Target target, const Units& heroes);
  void setBuffTarget(int index, const GameObject& target) { buffTargets.at(std::size_t(index)) = target; }
  void selectCard(int index);
  void commandDefenceBuff(const commands::DefenceCard& chosen);

  void onCreated() override;

 private:
  // A buff from a card that ends after some rounds.
  struct BuffDuration {
    GameObject target;
    int id = 0;
    int remainRound = 0;
  };

  engine::Sequence createNextRound();
  engine::Sequence waitForChoice();
  void useBuffCard(const DefenceBuffScript& buff);
  void addBuff(const GameObject& hero, const DefenceBuffScript& buff);
  void removeBuff();
  static void setHeroDefenceBuff();

  int createWave = 0;  // the first wave that hasn't been created yet
  bool isReporting = false;
  int selectBuffId = 0, selectBuffPoint = 0;
  std::array<GameObject, BUFF_NONE_INDEX> buffTargets;  // by index of the card
  std::vector<BuffDuration> addBuffList;
};
