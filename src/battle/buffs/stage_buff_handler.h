// The buffs on one unit: the active ones, which run out, and the passive ones, which stay until they are taken away.
//
// Whoever wants a change asks for it with add… or remove…; that is where all checks and draws are made. The lists
// change only in the handlers of the commands that are sent then, so a replay builds the same lists in the same order.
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

  engine::Event<bool, bool> OnChangeBuffDebuffEvent;  // whether an active buff is there, and an active debuff
  engine::Event<int> OnChangeDefenceBuffEvent;        // the buff of a defence card, 0 for none
  engine::Event<const BuffPtr&> onAddBuffEvent, onRemoveBuffEvent;
  bool isViewEffect = true;
  int chanceAtkCount = 1;  // normal attacks in a burst

  void init();         // with the unit's doStart
  void startRepeat();  // the tick, unless it runs
  void stopRepeat();   // the tick and whatever else is pending
  void onStarted() override { startRepeat(); }

  // What the unit carries.
  float getBuffValue(BUFF_KIND kind) const;  // the sum over all buffs of the kind
  bool getBuffExist(BUFF_KIND kind) const;
  bool getProvokeBuffExist() const;  // by the one that it has to attack now
  GameObject lastProvoker() const;
  bool getConditionFBuffExist() const;
  bool isUnusualCondition() const;
  bool IsChainAttackCondition() const;
  bool CheckDontTarget(const GameObject& attacker) const;  // hidden from that one
  bool CheckGetCountFirstEnemy() const;                    // by its skills, whatever it carries
  int GetChanceAtkSpeed() const;
  bool IsEnviromentImmune(StageDataScript::ENV env) const;
  engine::Ref<SuperMonsterController> GetSuperMonsterController() const;
  // In the order of their coming. A walk that adds or removes takes a copy.
  const Buffs& getActiveBuffs() const { return buffList; }
  const Buffs& getPassiveBuffs() const { return passiveList; }
  void getActiveBuffsOut(Buffs& list) const { list = buffList; }
  std::vector<TableRow<BuffScript>> getActiveBuffScripts() const;
  int getBuffCount() const { return int(buffList.size()); }  // of the active ones
  Buffs GetBuffConditionA() const;                           // passive ones that grow with time
  static bool CheckBuffKind(const TableRow<BuffScript>& script, BUFF_KIND kind) {
    return script && script->Kind == kind;
  }

  // Adding.
  void addActiveBuff(int id, const GameObject& attacker, bool isLoop = false, bool isAddAllSupermonster = true,
                     bool isInteractionBuff = false);
  void addPassiveBuff(const BuffManager::Buff& buff, bool isAddAllSupermonster, bool isFirstStart, bool isRevival);
  // Registers all that the unit's own skills and mods give, and what the battle gives its kind.
  void addUnitBuff(bool isFirstStart, bool isRevival);
  void commandAddActiveBuff(const commands::ActiveBuff& buff);
  void commandAddPassiveBuff(const commands::PassiveBuff& added);

  // Removing.
  void removeActiveBuff(const IBuff& buff);
  void removePassiveBuff(const IBuff& buff);
  void removePassiveBuff(const BuffManager::Buff& buff);
  void removeAllBuff();
  void removeBuffInDamage();  // wakes it
  void removeBuffInSummonDie(const GameObject& summon);
  void RemoveLoopSkillPassive(const GameObject& attacker);
  void RemoveExceptionActiveBuff(const GameObject& attacker, BUFF_KIND kind);
  void removeRaceAllPassiveBuff(Unit::RACE race);
  void commandRemoveActiveBuff(const commands::BuffRemoval& removal);
  void commandRemovePassiveBuff(const commands::BuffRemoval& removal);

  // Outside a battle: at once, without checks or commands.
  void addActiveBuffShowRoom(int id, const GameObject& attacker);
  void removeActiveBuffShowRoom(int id);

  // For the hero's slot on the battle screen.
  void ChechExistBuffDebuff() const;
  void checkExistDefenceBuff() const;

  // What kinds of buffs ask for.
  void SetEnviromentImmune(StageDataScript::ENV env, bool isImmune);
  void commandChangePosition(const commands::PlaceChange& change);
  void PlayHeroOut(float seconds);
  void PlayHeroIn();
  void RemoveTarget();
  void DoFearRun();
  void CheckGetCountEnemy();

  // Buffs that are held in reserve and used up (stage_buff_handler_special.cpp).
  struct SpecialBuff {
    BuffPtr ibuff;  // kept through a death, while it is in no list
    int count = 0;  // uses left

    bool UseBuff() { return --count <= 0; }  // true when that was the last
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
  // Takes one use. The row's Value is the percentage of hit points to rise with.
  TableRow<BuffScript> GetRevivalBuffScript(bool isSupport);
  engine::Ref<StageBuffHandler> GetSupporterBuffHandler() const;
  void playRevivalBuffText() const;
  void playOurTeamRevivalBuffText() const;

  // What buffs look like (stage_buff_handler_effects.cpp).
  struct Effect {
    std::string name;
    GameObject object;
    int use = 0;          // of the pooled object: with another it has gone back, and may be somebody else's
    GameObject parent{};  // while it is detached
    bool isShown() const;
  };
  std::vector<Effect> effectList;
  void playEffect(const BuffScript& script);
  bool isExistEffect(const std::string& effectName) const;
  void removeEffect(const std::string& effectName);
  // Effects stay behind while a cut-scene moves the unit.
  void DetachEffectsParent();
  void SetEffectsParent();

 private:
  using SpecialBuffs = std::vector<SpecialBuff>;

  void repeat();
  bool isSummonBoss() const;
  bool isPart() const;  // of a summon boss: it carries buffs for their sums alone

  bool ExistLoopSkillBuff(const GameObject& attacker, const TableRow<BuffScript>& script) const;
  bool CheckAddBuffOK(const BuffScript* script) const;
  std::optional<BUFF_KIND> CheckResist(const BuffScript& script) const;  // what refuses it; NONE: a resistance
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
  std::optional<int> positionOf(const BuffManager::Buff& buff) const;  // among the passive ones
  void doRemoveActiveBuff(int position);
  BuffPtr takeOut(Buffs& list, int position);

  const SpecialBuffs* GetSpecialBuffList(BUFF_KIND kind) const;  // none for a kind that isn't held in reserve
  static bool IsOnceBuff(bool isFirstStart, BUFF_KIND kind);
  bool IsSpecialBuffAddOK(bool isFirstStart, bool isRevival, const BuffManager::Buff& buff) const;
  BuffPtr GetSpecialIBuff(const BuffManager::Buff& buff) const;
  void RemoveAllSpecialBuff();
  void CheckUseHPUnderGet(int damage);
  Buffs marksCrossedBy(int damage) const;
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
