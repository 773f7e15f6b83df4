// The heroes that the book's pages speak of. They are nobody's own, and their ids come from outside.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "data/player/hero_info.h"

class HeroData;

namespace book {

constexpr int middleSlot = 2;  // of a line-up: the hero whom its page shows first

bool isHero(int id);
bool isLineup(const std::vector<int>& ids);            // five heroes
std::string namesOf(const std::vector<int>& heroIds);  // with commas between them

// Rank 0, tech 0, its default item and no mods.
HeroInfo basicBuild(int heroId);
engine::SharedRef<HeroData> heroOf(const HeroInfo& build);

// The face of nobody where the id names no hero.
void showFace(engine::Image& face, int heroId);
void showFaces(const std::vector<engine::Ref<engine::Image>>& faces, const std::vector<int>& heroIds);

}  // namespace book
