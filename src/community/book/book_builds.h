// Helpers for the heroes on the book's pages. Ids come from the server, so check them by isHero or isLineup first.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "data/player/hero_info.h"

class HeroData;

namespace book {

constexpr int middleSlot = 2;  // the slot of a line-up whose hero is shown first

bool isHero(int id);
bool isLineup(const std::vector<int>& ids);            // five known heroes
std::string namesOf(const std::vector<int>& heroIds);  // comma-separated

// Returns a hero with rank 0, tech 0, its default item and no mods.
HeroInfo basicBuild(int heroId);
engine::SharedRef<HeroData> heroOf(const HeroInfo& build);

// Shows a neutral face if the id is unknown.
void showFace(engine::Image& face, int heroId);
void showFaces(const std::vector<engine::Ref<engine::Image>>& faces, const std::vector<int>& heroIds);

}  // namespace book
