#include "battle/hud/battle_actor.h"

#include "battle/loading/battle_loader.h"
#include "battle/units/stage_animation_handler.h"
#include "data/player/hero_data.h"
#include "data/tables/figures.h"
#include "engine/scene/world.h"

using namespace engine;

namespace BattleActor {

REGISTER(Actor)
REGISTER(Hero)
REGISTER(Enemy)
REGISTER(Boss)
REGISTER(MiddleBoss)
REGISTER(Mob)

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

Ref<BattleActor::Hero> BattleActors::SetHero(const GameObject& unit, SharedRef<HeroData> heroData) {
  const Ref<BattleActor::Hero> actor = join(unit, std::move(heroData));
  unit->get<StageAnimationHandler>()->SetActor(actor);
  return actor;
}

BattleActors::Heroes BattleActors::LoadHeroesForPlayer(const BattleLoader::Loader& loader) {
  Heroes heroes;
  for (std::size_t slot = 0; slot < heroes.size(); ++slot) {
    const SharedRef<HeroData> data = loader.GetLineup(int(slot));
    const GameObject model = data ? figureNamed(data->GetFace()) : nullptr;
    if (model) heroes[slot] = join(copy(model, &object()), data);
  }
  return heroes;
}

Ref<BattleActor::Hero> BattleActors::join(const GameObject& model, SharedRef<HeroData> heroData) {
  const Ref<BattleActor::Hero> actor = model->add<BattleActor::Hero>();
  actor->SetData(std::move(heroData));
  allyActors.push_back(actor);
  return actor;
}
