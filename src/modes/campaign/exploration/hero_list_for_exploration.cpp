#include "modes/campaign/exploration/hero_list_for_exploration.h"

#include "core/assets/object_pool.h"
#include "data/player/hero_data.h"
#include "data/player/lineup_manager.h"
#include "engine/scene/world.h"
#include "heroes/hero_face.h"
#include "modes/campaign/exploration/world_exploration_info.h"

using namespace engine;

REGISTER(HeroListForExploration)

namespace {

bool mayGo(const HeroData& hero, Unit::RACE race) {
  return hero.IsOwn && (race == Unit::RACE::ALL || hero.UNIT_SCRIPT->race == race) &&
         !LineupManager::Instance()->IsLineup(hero.ID()) &&
         std::min(hero.Rank, hero.Tech) >= WorldExplorationInfo::EXPLORATION_RANK_TECH;
}

}  // namespace

void HeroListForExploration::SetRaceHeroes(Unit::RACE race) {
  LineupManager::Heroes heroes = HeroData::GET_HERO_DATAS();
  std::erase_if(heroes, [race](const auto& hero) { return !mayGo(*hero, race); });
  std::ranges::sort(heroes, {}, [](const auto& hero) { return std::pair(-hero->Rank, hero->ID()); });

  select(nullptr);
  heroesCount = int(heroes.size());
  while (heroFaceList.size() < heroes.size()) heroFaceList.push_back(makeFace());
  for (std::size_t i = 0; i < heroFaceList.size(); ++i) {
    heroFaceList[i]->object().setActive(i < heroes.size());
    if (i >= heroes.size()) continue;
    heroFaceList[i]->object().name = heroes[i]->UNIT_SCRIPT->prefab;
    heroFaceList[i]->SetData(heroes[i]);
  }
  UpdateHeroFace();
}

void HeroListForExploration::UpdateHeroFace() const {
  for (const Ref<HeroFace>& face : heroFaceList)
    if (face->object().active()) face->RefeshHeroData();
}

Ref<HeroFace> HeroListForExploration::makeFace() {
  const GameObject made = copy(ObjectPool::Instance()->loadingprefabs->getPrefab("HeroFace"), heroFaceContent);
  const Ref<HeroFace> face = made->get<HeroFace>();
  face->SetClickAction([this, face] {
    select(face);
    OnDoubleClickHeroEvent();
  });
  return face;
}

void HeroListForExploration::select(const Ref<HeroFace>& face) {
  if (face == SelectedHeroFace) return;
  if (SelectedHeroFace) SelectedHeroFace->Deselected();
  SelectedHeroFace = face;
  if (!face) return;
  face->Selected();
  OnChangeSelectedHeroEvent(face);
}
