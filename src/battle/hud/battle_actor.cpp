#include "battle/hud/battle_actor.h"

#include "battle/units/stage_animation_handler.h"
#include "data/player/hero_data.h"
#include "engine/scene/scene_object.h"

using namespace engine;

namespace BattleActor {

REGISTER(Actor)
REGISTER(Hero)

bool Hero::HasSelectedSkill() const { return heroData->Rank >= 10; }

void Hero::ChangeBattlePoint(int bp0, int bp1) {
  OnChangeBattlePointEvent(0, bp0);
  if (HasSelectedSkill()) OnChangeBattlePointEvent(1, bp1);
}

void Hero::ChangeMaxBattlePoint(int max0, int max1) {
  OnChangeMaxBattlePointEvent(0, max0);
  if (HasSelectedSkill()) OnChangeMaxBattlePointEvent(1, max1);
}

}  // namespace BattleActor

REGISTER(BattleActors)

Ref<BattleActor::Hero> BattleActors::SetHero(const GameObject& unit, std::shared_ptr<HeroData> heroData) {
  const Ref<BattleActor::Hero> actor = unit->add<BattleActor::Hero>();
  actor->SetData(std::move(heroData));
  unit->get<StageAnimationHandler>()->SetActor(actor);
  allyActors.push_back(actor);
  return actor;
}
