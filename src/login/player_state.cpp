/*
 * Finds and changes entries of the player's record by linear search. A missing entry gives 0,
 * nullptr or false, except that stage adds it.
 */
#include "login/player_state.h"

#include <algorithm>
#include <array>

int PlayerState::count(const std::vector<OwnedInfo>& owned, int id) {
  const auto held = std::ranges::find(owned, id, &OwnedInfo::i);
  return held == owned.end() ? 0 : held->c;
}

HeroInfo* PlayerState::findHero(int id) {
  const auto found = std::ranges::find(hero_info, id, &HeroInfo::id);
  return found == hero_info.end() ? nullptr : &*found;
}

bool PlayerState::isExploring(int hero) const { return std::ranges::count(hero_work_info.exploration_hero, hero) > 0; }

// The reference points into stage_info, so a later call that adds a stage may invalidate it.
StageInfo& PlayerState::stage(int id) {
  const auto found = std::ranges::find(stage_info, id, &StageInfo::id);
  if (found != stage_info.end()) return *found;
  stage_info.emplace_back().id = id;
  return stage_info.back();
}

int PlayerState::stagesWon(int challenge) const {
  // Challenges count from 1, so challenge 2 reads s_f[1]. For 0 the place wraps to a huge number
  // and no stage counts.
  const auto won = [place = std::size_t(challenge - 1)](const StageInfo& info) {
    return place < info.s_f.size() && info.s_f[place] == 1;
  };
  return int(std::ranges::count_if(stage_info, won));
}

PlayerState::Ids& PlayerState::lineup(lineup::Kind kind) {
  // The order must match the values of lineup::Kind, which index this array.
  const std::array all{&l_friendly, &l_world, &l_league, &l_defence, &l_summon, &l_conquest, &l_competition, &l_plug};
  return *all.at(kind);
}

void PlayerState::beginOwnLineup(lineup::Kind kind) {
  // If the line-up is already its own, `used` equals `kind` and the copies change nothing.
  const lineup::Kind used = lineupInUse(kind);
  lineup(kind) = lineup(used);
  l_formation.at(kind) = l_formation.at(used);
  l_chain_attack.at(kind) = l_chain_attack.at(used);
}
