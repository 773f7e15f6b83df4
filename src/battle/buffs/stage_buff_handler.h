// The buffs on one unit: the active ones, which run out, and the passive ones, which stay until they are taken away.
//
// Changes are requested with add… and remove…, which make all checks and random draws, and then send commands. In a
// battle only the handlers of these commands change the lists, so a replay builds the same lists in the same order.
#pragma once

#include <bitset>
#include <optional>
#include <string>
#include <vector>

#include "battle/buffs/buff_manager.h"
#include "core/base/game_object.h"
#include "data/tables/stage_data_script.h"
#include "engine/base/event.h"

class StageUnitScript;
class SuperMonsterController;
namespace commands {
struct ActiveBuff;
struct BuffRemoval;
struct PassiveBuff;
struct PlaceChange;
}  // namespace commands

class StageBuffHandler : public engine::Component {
  COMPONENT(StageBuffHandler, engine::Component)
  using BUFF_KIND = Unit::BUFF_KIND;

  engine::Event<bool, bool> OnChangeBuffDebuffEvent;  // whether the unit has active buffs, and active debuffs
  engine::Event<int> OnChangeDefenceBuffEvent;        // the buff of a defence card, 0 for none
  engine::Event<const BuffPtr&> onAddBuffEvent, onRemoveBuffEvent;
  bool isViewEffect = true;
  int chanceAtkCount = 1;  // normal attacks in a row when BUFF_CHANCE_NORMAL_ATK succeeds

  void init();         // called by StageAnimationHandler::doStart
  void startRepeat();  // starts the tick, unless it runs
  void stopRepeat();   // stops the tick and all other delayed calls
  void onStarted() override { startRepeat(); }

  // ---- Queries
  float getBuffValue(BUFF_KIND kind) const;  // the sum over all buffs of the kind
  bool getBuffExist(BUFF_KIND kind) const;
  bool getProvokeBuffExist() const;  // whether the provocation by the unit's `provokeTarget` still lasts
  GameObject lastProvoker() const;
  bool getConditionFBuffExist() const;
  bool isUnusualCondition() const;
  bool IsChainAttackCondition() const;
  bool CheckDontTarget(const GameObject& attacker) const;  // whether the unit is hidden from `attacker`
  bool CheckGetCountFirstEnemy() const;                    // looks at the unit's skills, not at its buffs
  int GetChanceAtkSpeed() const;
  bool IsEnviromentImmune(StageDataScript::ENV env) const;
  engine::Ref<SuperMonsterController> GetSuperMonsterController() const;
  // In the order in which the buffs were added. To add or remove buffs in a loop, copy the list first.
  const Buffs& getActiveBuffs() const { return buffList; }
  const Buffs& getPassiveBuffs() const { return passiveList; }
  void getActiveBuffsOut(Buffs& list) const { list = buffList; }
  std::vector<TableRow<BuffScript>> getActiveBuffScripts() const;
  int getBuffCount() const { return int(buffList.size()); }  // active buffs only
  Buffs GetBuffConditionA() const;                           // passive ones that grow with time
  static bool CheckBuffKind(const TableRow<BuffScript>& script, BUFF_KIND kind) {
    return script && script->Kind == kind;
  }

  // ---- Adding
  void addActiveBuff(int id, const GameObject& attacker, bool isLoop = false, bool isAddAllSupermonster = true,
                     bool isInteractionBuff = false);
  void addPassiveBuff(const BuffManager::Buff& buff, bool isAddAllSupermonster, bool isFirstStart, bool isRevival);
  // Registers the buffs that the unit's own skills and mods give, and those that the battle gives to the unit.
  void addUnitBuff(bool isFirstStart, bool isRevival);
  void commandAddActiveBuff(const commands::ActiveBuff& buff);
  void commandAddPassiveBuff(const commands::PassiveBuff& added);

  // ---- Removing
  void removeActiveBuff(const IBuff& buff);
  void removePassiveBuff(const IBuff& buff);
  void removePassiveBuff(const BuffManager::Buff& buff);
  void removeAllBuff();
  void removeBuffInDamage();  // ends sleep
  void removeBuffInSummonDie(const GameObject& summon);
  void RemoveLoopSkillPassive(const GameObject& attacker);
  void RemoveExceptionActiveBuff(const GameObject& attacker, BUFF_KIND kind);
  void removeRaceAllPassiveBuff(Unit::RACE race);
  void commandRemoveActiveBuff(const commands::BuffRemoval& removal);
  void commandRemovePassiveBuff(const commands::BuffRemoval& removal);

  // For the show room: change the list at once, without checks or commands.
  void addActiveBuffShowRoom(int id, const GameObject& attacker);
  void removeActiveBuffShowRoom(int id);

  // Raise the two OnChange... events, for the hero's slot on the battle screen.
  void ChechExistBuffDebuff() const;
  void checkExistDefenceBuff() const;

  // ---- Actions of some kinds of buffs
  void SetEnviromentImmune(StageDataScript::ENV env, bool isImmune);
  void commandChangePosition(const commands::PlaceChange& change);
  void PlayHeroOut(float seconds);
  void PlayHeroIn();
  void RemoveTarget();
  void DoFearRun();
  void CheckGetCountEnemy();

  // ---- Buffs with a number of uses, such as revivals (stage_buff_handler_special.cpp)
  struct SpecialBuff {
    BuffPtr ibuff;  // kept while the unit is dead, when no list has the buff
    int count = 0;  // uses left

    bool UseBuff() { return --count <= 0; }  // returns whether that was the last use
    float GetHPRate() const { return ibuff->Script->Value; }
    bool IsSameSpecialBuff(IBuff::BUFF_ADD_TYPE addType, int addIndex, int addBuffIndex) const;
  };
  void AddRevival(IBuff& buff);
  void AddSupportRevival(IBuff& buff);
  void AddHPUnderGet(IBuff& buff);
  bool IsPossibleRevival() const { return !revivals.empty(); }
  bool IsPossibleSupportRevival() const { return !supportRevivals.empty(); }
  void UseRevival() { useFirst(revivals); }
  void UseSupportRevival() { useFirst(supportRevivals); }
  // Uses up one revival. The returned row's Value is the percentage of hit points to revive with; empty if there is
  // none.
  TableRow<BuffScript> GetRevivalBuffScript(bool isSupport);
  engine::Ref<StageBuffHandler> GetSupporterBuffHandler() const;
  void playRevivalBuffText() const;
  void playOurTeamRevivalBuffText() const;

  // ---- What buffs look like (stage_buff_handler_effects.cpp)
  struct Effect {
    std::string name;
    GameObject object;
    // ObjectPool::useOf(object) when it was taken; if this has changed, the object has gone back to the pool.
    int use = 0;
    GameObject parent{};  // set while the effect is detached
    bool isShown() const;
  };
  std::vector<Effect> effectList;
  void playEffect(const BuffScript& script);
  bool isExistEffect(const std::string& effectName) const;
  void removeEffect(const std::string& effectName);
  // Detach the effects while a cut-scene moves the unit, so that they stay behind, and attach them again.
  void DetachEffectsParent();
  void SetEffectsParent();

 private:
  using SpecialBuffs = std::vector<SpecialBuff>;

  void repeat();
  bool isSummonBoss() const;
  bool isPart() const;  // a part of a raid boss: its buffs count in sums, but don't act

  bool ExistLoopSkillBuff(const GameObject& attacker, const TableRow<BuffScript>& script) const;
  bool CheckAddBuffOK(const BuffScript* script) const;
  // Returns the kind that blocks the buff; NONE if a resistance does; nullopt if nothing does.
  std::optional<BUFF_KIND> CheckResist(const BuffScript& script) const;
  bool CheckDebuffResist(const BuffScript& script) const;
  bool CheckDebuffImmuneResist() const;
  bool CheckPassiveResist() const;
  std::vector<BuffManager::Buff> ownBuffs() const;
  void doAddActiveBuff(const TableRow<BuffScript>& script, const GameObject& attacker, bool isLoop, bool isBigText);
  void announce(const Buffs& list, const BuffPtr& buff) const;

  template <class Match>
  void removeActiveBuffs(const Match& matches);
  template <class Match>
  void removePassiveBuffs(const Match& matches);
  std::optional<int> positionOf(const BuffManager::Buff& buff) const;  // position in `passiveList`
  void doRemoveActiveBuff(int position);
  BuffPtr takeOut(Buffs& list, int position);

  const SpecialBuffs* GetSpecialBuffList(BUFF_KIND kind) const;  // nullptr for kinds without a number of uses
  static bool IsOnceBuff(bool isFirstStart, BUFF_KIND kind);
  bool IsSpecialBuffAddOK(bool isFirstStart, bool isRevival, const BuffManager::Buff& buff) const;
  BuffPtr GetSpecialIBuff(const BuffManager::Buff& buff) const;
  void RemoveAllSpecialBuff();
  void CheckUseHPUnderGet(int damage);
  Buffs thresholdsCrossedBy(int damage) const;
  void useOnce(SpecialBuffs& list, const BuffPtr& buff);
  void useFirst(SpecialBuffs& list);

  void addEffect(const BuffScript& script, const std::string& effectName);
  int getEffectCount(const std::string& effectName) const;
  void setBuffString(const BuffScript& script, bool isBig) const;

  Buffs buffList, passiveList;
  SpecialBuffs revivals, supportRevivals, hpUnderGets;
  std::bitset<StageDataScript::ALL + 1> envImmuneList;

  engine::Ref<StageAIHandler> aihandler;
  engine::Ref<StageAnimationHandler> anihandler;
  engine::Ref<StageUnitStatus> status;
  TableRow<StageUnitScript> unitScript;
};
