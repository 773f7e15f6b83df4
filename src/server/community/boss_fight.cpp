#include "server/community/boss_fight.h"

#include <algorithm>
#include <numeric>

std::int64_t BossFight::Blows::inAll() const { return std::accumulate(struck.begin(), struck.end(), std::int64_t()); }

// The battles.

void BossFight::begin(const std::string& fighter) {
  end(fighter);
  const bool hasHelp = std::ranges::any_of(battles_, [this](const auto& other) { return strikes(other.first); });
  struck_[fighter].resize(whole_.size());
  battles_[fighter] = {.found = left(), .blows = {.struck = HitPoints(whole_.size())}, .hasHelp = hasHelp};
}

void BossFight::end(const std::string& fighter) { battles_.erase(fighter); }

// A sum that is lower than before tells of healing; what has fallen heals no more.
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

// Whoever strikes what others have left of it meanwhile has beaten it, even if his own heroes fall. What one has beaten
// alone, his report tells.
bool BossFight::isBeatenTogether(const std::string& last) const {
  return isBeatenBy(last) && battles_.at(last).hasHelp;
}

// What is left.

std::int64_t BossFight::struckFrom(int place) const {
  std::int64_t sum = 0;
  for (const auto& [who, struck] : struck_) sum += struck[std::size_t(place)];
  return sum;
}

// The fall of a part hurts the boss by as much as the part was worth.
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

// It keeps a point until somebody has beaten it.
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

// Who has done it.

// The fall of a part belongs to all who have worn it down.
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
