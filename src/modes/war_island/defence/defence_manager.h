// One run of the defence: its rounds and waves, its weather, the cards between the rounds, and the report of each.
// It outlasts the battle. The play controller drives the waves, and calls it where a round ends.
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

  // Both count from 1 over the whole run. A round has three waves, each tenth only one.
  static int calculationWave(int of) { return of / 10 * 28 + std::max(0, of % 10 * 3 - 2); }  // the round's first
  static int calculationRound(int of) { return (of - 1) % 28 / 3 + (of - 1) / 28 * 10 + 1; }
  static int placeInRound(int of) { return (of - 1) % 28 % 3 + 1; }  // of a wave, from 1
  static bool isLastWave(int of) { return of != 0 && calculationRound(of + 1) != calculationRound(of); }
  static int calculationStartRound(int record) { return defence::startRound(record); }
  static int nextStartRound();  // the player's

  int startRound = 1;
  int round = 1;
  int wave = 1;  // the one started last
  int WAVE_MAX = 0;
  int lastClearRound = 0;            // the one reported last
  bool playRoundStartEvent = false;  // the run opens with a story that the player hasn't heard
  StageDataScript::ENV envKind = StageDataScript::NONE;
  float envValue = 1;

  // The round's clock stands between two rounds, but not while the last enemies are awaited.
  bool isRoundTimePause = true;
  bool isStop = false;  // from the round's last wave until the next round
  bool isRedTeamDieWait = false;
  bool isRoundSetting = false;

  void SetStartRound(int first);
  void reset();
  void SetRandomEnvironment();
  void setNextWave(int nowWave);
  engine::Sequence roundStart();  // all that happens between two rounds
  bool isHeldForGood() const;
  void defenceAbort();

  // Ends with the server's answer, whatever that is.
  engine::Sequence RoundEnd(bool isWin, std::string point);
  bool isRefused = false;  // a report was not taken, and the run can't go on

  // The heroes between two rounds: defence_manager_heroes.cpp.
  static Units standing();  // without what they have summoned
  // They walk back to where they began, and wait there for the next wave.
  static engine::Sequence PlayHeroOwnPlace();
  // With false they stand still as a picture, their effects and the timers of their buffs too.
  static void setHeroAnimation(bool isPlay);
  static void setEffect(const engine::SceneObject& unit, bool isPlay);

  // Stories.
  static void StageEvent(StageEventScript::DEFENCE_KIND kind, int id);
  static void StageEvent(const std::vector<int>& eventIdList);
  static engine::Sequence waitForStory();
  static void PreadingEventActor(int ofRound);

  // The cards: defence_manager_cards.cpp.
  static constexpr int BUFF_NONE_INDEX = 4;  // the place of the card that stands for none
  engine::Ref<DefenceBuffCardSelect> warDefenceBuffSelect;
  int buffPoint = 0;
  bool isMonsterLoadingComplete = false;  // no card is taken before
  int selectedIndex = -1;

  // The hero that a card is for; none when it is for all.
  static GameObject getBuffTarget(const DefenceBuffScript& card);
  static GameObject useBuffTarget(DefenceBuffScript::Target target, const Units& heroes);
  void setBuffTarget(int index, const GameObject& target) { buffTargets.at(std::size_t(index)) = target; }
  void selectCard(int index);
  void commandDefenceBuff(const commands::DefenceCard& chosen);

  void onCreated() override;

 private:
  // A card's buff that ends with a round.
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

  int createWave = 0;  // the first that isn't made yet
  bool isReporting = false;
  int selectBuffId = 0, selectBuffPoint = 0;
  std::array<GameObject, BUFF_NONE_INDEX> buffTargets;  // by the cards' places
  std::vector<BuffDuration> addBuffList;
};
