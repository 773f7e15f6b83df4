#include "server/community/boss_fight.h"

#include <algorithm>
#include <numeric>

std::int64_t BossFight::Blows::inAll() const { return std::accumulate(struck.begin(), struck.end(), std::int64_t()); }

// ---- Battles

void BossFight::begin(const std::string& fighter) {
  end(fighter);
  const bool hasHelp = std::ranges::any_of(battles_, [this](const auto& other) { return strikes(other.first); });
  struck_[fighter].resize(whole_.size());
  battles_[fighter] = {.found = left(), .blows = {.struck = HitPoints(whole_.size())}, .hasHelp = hasHelp};
}

void BossFight::end(const std::string& fighter) { battles_.erase(fighter); }

// Replaces the sums of the player's battle. They can shrink, as the boss can heal; but what has fallen doesn't heal.
void BossFight::strike(const std::string& fighter, Blows blows) {
  Battle& battle = battles_.at(fighter);
  HitPoints& inAll = struck_.at(fighter);
  for (std::size_t place = 0; place < whole_.size(); ++place) {
    const int before = battle.blows.struck[place];
    int& now = blows.struck[place];
    if (isDown(int(place))) now = std::max(now, before);
    inAll[place] += now - before;
  }
  battle.blows = std::move(blows);
  for (std::size_t part = 1; part < whole_.size(); ++part)
    if (whole_[part] > 0 && struckFrom(int(part)) >= whole_[part]) fallenParts_.try_emplace(int(part), fighter);
  for (auto& [who, other] : battles_) other.hasHelp |= who != fighter && strikes(fighter);
}

void BossFight::strikeDown(const std::string& fighter) {
  Blows blows = battles_.at(fighter).blows;
  blows.struck.front() += left().front();
  strike(fighter, std::move(blows));
}

const BossFight::Battle* BossFight::battleOf(const std::string& fighter) const {
  const auto battle = battles_.find(fighter);
  return battle == battles_.end() ? nullptr : &battle->second;
}

bool BossFight::strikes(const std::string& fighter) const {
  const Battle* const battle = battleOf(fighter);
  return battle && battle->blows.inAll() > 0;
}

bool BossFight::isBeatenBy(const std::string& last) const { return strikes(last) && rest().front() == 0; }

// Whether the boss falls now, before the player's report. This only happens if others have helped to beat it; the
// player then wins even if his heroes fall. A boss that was beaten by one player alone falls with his report.
bool BossFight::isBeatenTogether(const std::string& last) const {
  return isBeatenBy(last) && battles_.at(last).hasHelp;
}

// ---- Hit points left

std::int64_t BossFight::struckFrom(int place) const {
  std::int64_t sum = 0;
  for (const auto& [who, struck] : struck_) sum += struck[std::size_t(place)];
  return sum;
}

// Returns the hit points left. When a part falls, the boss itself also loses the part's full hit points.
BossFight::HitPoints BossFight::rest() const {
  HitPoints rest;
  for (std::size_t place = 0; place < whole_.size(); ++place) {
    std::int64_t lost = struckFrom(int(place));
    if (place == 0)
      for (const auto& [part, last] : fallenParts_) lost += whole_[std::size_t(part)];
    rest.push_back(int(std::max<std::int64_t>(whole_[place] - lost, 0)));
  }
  return rest;
}

// Returns the hit points left. The boss itself keeps at least one until `fall` is called.
BossFight::HitPoints BossFight::left() const {
  if (hasFallen_) return HitPoints(whole_.size());
  HitPoints left = rest();
  left.front() = std::max(left.front(), 1);
  return left;
}

int BossFight::takenBy(const std::string& fighter) const {
  const Blows& blows = battles_.at(fighter).blows;
  int sum = blows.struck.front();
  for (const int part : blows.torn)
    if (fallenParts_.at(part) == fighter) sum += whole_[std::size_t(part)];
  return sum;
}

BossFight::HitPoints BossFight::leftTo(const std::string& fighter) const {
  HitPoints left = rest();
  const HitPoints& own = battles_.at(fighter).blows.struck;
  for (std::size_t part = 1; part < left.size(); ++part) left[part] += own[part];
  left.front() = this->left().front() + takenBy(fighter);
  return left;
}

// ---- Shares of the damage

// Returns the damage as a share of the whole boss. What the boss itself has lost by the fall of a part is divided among
// all who have damaged that part.
double BossFight::done(const HitPoints& struck) const {
  double sum = struck.front();
  for (const auto& [part, last] : fallenParts_) {
    const auto place = std::size_t(part);
    sum += double(whole_[place]) * struck[place] / double(struckFrom(part));
  }
  return sum / whole_.front();
}

std::map<std::string, double> BossFight::deeds() const {
  std::map<std::string, double> deeds;
  for (const auto& [who, struck] : struck_) deeds[who] = done(struck);
  return deeds;
}

double BossFight::doneInBattle(const std::string& fighter) const { return done(battles_.at(fighter).blows.struck); }
