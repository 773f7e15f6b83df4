#include "community/book/book_builds.h"

#include <algorithm>

#include "core/tables/written.h"
#include "data/player/hero_data.h"
#include "data/player/lineup_manager.h"
#include "engine/ui/image.h"
#include "heroes/hero_face.h"

using namespace engine;

namespace book {

bool isHero(int id) { return HeroData::GET(id) != nullptr; }

bool isLineup(const std::vector<int>& ids) {
  return ids.size() == LineupManager::MEMBEM_MAX && std::ranges::all_of(ids, isHero);
}

std::string namesOf(const std::vector<int>& heroIds) {
  std::string names;
  for (const int id : heroIds) addName(names, StageUnitScript::GET(id)->name);
  return names;
}

HeroInfo basicBuild(int heroId) { return {.id = heroId, .i = StageUnitScript::GET(heroId)->default_item}; }

SharedRef<HeroData> heroOf(const HeroInfo& build) { return std::make_shared<HeroData>(build, false); }

void showFace(Image& face, int heroId) { face.setSprite(HeroFace::GET_FACE_SPRITE(HeroFace::keyOf(heroId))); }

void showFaces(const std::vector<Ref<Image>>& faces, const std::vector<int>& heroIds) {
  for (std::size_t slot = 0; slot < faces.size(); ++slot) showFace(*faces[slot], heroIds.at(slot));
}

}  // namespace book
