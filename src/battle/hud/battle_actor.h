// Actors connect units with the battle screen: a unit reports each change to its actor, and the hero's slot listens to
// the actor's events.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "core/base/game_object.h"
#include "engine/base/event.h"

class HeroData;
class IBuff;
namespace BattleLoader {
class Loader;
}

namespace BattleActor {

class Actor : public engine::Component {
  COMPONENT(Actor, engine::Component)

  void SetData(engine::SharedRef<HeroData> data) { heroData = std::move(data); }
  const engine::SharedRef<HeroData>& GetHeroData() const { return heroData; }

 protected:
  engine::SharedRef<HeroData> heroData;
};

// Component on the unit of each of the player's heroes.
class Hero : public Actor {
  COMPONENT(Hero, Actor)

  engine::Event<> OnDieEvent, OnRevivalEvent;
  engine::Event<int, int> OnChangeBattlePointEvent, OnChangeMaxBattlePointEvent;  // skill 0 or 1, and its points
  engine::Event<bool, bool> OnChangeBuffListEvent;
  engine::Event<int> OnChangeDefenceBuffEvent;
  engine::Event<float, float> OnChangeCurrentHP;
  engine::Event<const std::shared_ptr<IBuff>&> onAddBuffEvent, onRemoveBuffEvent;

  bool HasSelectedSkill() const;  // learned at rank 10

  void PlayDie() { OnDieEvent(); }
  void playRevival() { OnRevivalEvent(); }
  // Report the battle points of the fixed and of the selected skill.
  void ChangeBattlePoint(int bp0, int bp1);
  void ChangeMaxBattlePoint(int max0, int max1);
  void ChangeBuffList(bool existBuff, bool existDebuff) { OnChangeBuffListEvent(existBuff, existDebuff); }
  void ChangeDefenceBuff(int buffId) { OnChangeDefenceBuffEvent(buffId); }  // 0: none
  void ChangeCurrentHP(float curhp, float basehp) { OnChangeCurrentHP(curhp, basehp); }
  void addBuff(const std::shared_ptr<IBuff>& buff) { onAddBuffEvent(buff); }
  void removeBuff(const std::shared_ptr<IBuff>& buff) { onRemoveBuffEvent(buff); }
};

// Actors of opponents. Unused, because opponents have no slots on the battle screen.
class Enemy : public Actor {
  COMPONENT(Enemy, Actor)

  engine::Event<> OnDieEvent;
  engine::Event<int, int> OnChangeBattlePointEvent;
};
class Boss : public Enemy {
  COMPONENT(Boss, Enemy)
};
class MiddleBoss : public Enemy {
  COMPONENT(MiddleBoss, Enemy)
};
class Mob : public Enemy {
  COMPONENT(Mob, Enemy)
};

}  // namespace BattleActor

// Creates the actors of the player's heroes.
class BattleActors : public engine::Component {
  COMPONENT(BattleActors, engine::Component)

  using Heroes = std::array<engine::Ref<BattleActor::Hero>, 5>;  // by slot; nullptr for an empty place in the line-up

  engine::Ref<BattleActor::Hero> SetHero(const GameObject& unit, engine::SharedRef<HeroData> heroData);
  // Unused. Creates the models of the line-up's heroes, each with its actor, as children of this object.
  Heroes LoadHeroesForPlayer(const BattleLoader::Loader& loader);

  std::vector<engine::Ref<BattleActor::Actor>> allyActors;

 private:
  engine::Ref<BattleActor::Hero> join(const GameObject& model, engine::SharedRef<HeroData> heroData);
};
