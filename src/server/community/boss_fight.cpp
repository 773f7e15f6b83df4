#include "server/community/boss_fight.h"

#include <algorithm>

// ---- Battles

void BossFight::begin(const std::string& fighter) {
  end(fighter);
  const bool hasHelp = std::ranges::any_of(battles_, [this](const auto& other) { return hasDamaged(other.first); });
  damage_[fighter].resize(whole_.size());
  const HitPoints none(whole_.size());
  battles_[fighter] = {.damage = none, .counted = none, .hasHelp = hasHelp};
}

void BossFight::end(const std::string& fighter) { battles_.erase(fighter); }

void BossFight::setDamage(const std::string& fighter, HitPoints damage) {
  damage.resize(whole_.size());
  battles_.at(fighter).damage = std::move(damage);
}

// The sums can shrink, as the boss can heal; but what has fallen doesn't heal.
void BossFight::count(const std::string& fighter) {
  Battle& battle = battles_.at(fighter);
  const HitPoints rest = this->rest();
  for (std::size_t place = 0; place < whole_.size(); ++place) {
    const int before = battle.counted[place];
    const bool isDown = place == 0 ? hasFallen_ : rest[place] == 0;
    const int now = std::clamp(battle.damage[place], isDown ? before : 0, whole_[place]);
    damage_.at(fighter)[place] += now - before;
    battle.counted[place] = now;
  }
  for (auto& [who, other] : battles_) other.hasHelp |= who != fighter && hasDamaged(fighter);
}

void BossFight::dealRest(const std::string& fighter) {
  Battle& battle = battles_.at(fighter);
  battle.damage = battle.counted;
  battle.damage.front() += left().front();
  count(fighter);
}

BossFight::HitPoints BossFight::countedFor(const std::string& fighter) const {
  const auto battle = battles_.find(fighter);
  return battle == battles_.end() ? HitPoints() : battle->second.counted;
}

bool BossFight::hasDamaged(const std::string& fighter) const {
  const auto battle = battles_.find(fighter);
  return battle != battles_.end() &&
         std::ranges::any_of(battle->second.damage, [](int hitPoints) { return hitPoints > 0; });
}

bool BossFight::isBeatenBy(const std::string& last) const { return hasDamaged(last) && rest().front() == 0; }

// Whether the boss falls although the player has reported no victory. This only happens if others have helped to beat
// it; the player then wins even if his heroes have fallen.
bool BossFight::isBeatenTogether(const std::string& last) const {
  return isBeatenBy(last) && battles_.at(last).hasHelp;
}

// ---- Hit points left

std::int64_t BossFight::damageTo(std::size_t place) const {
  std::int64_t sum = 0;
  for (const auto& [who, damage] : damage_) sum += damage[place];
  return sum;
}

// Returns the hit points left, as if the damage `without` hadn't been dealt.
BossFight::HitPoints BossFight::rest(const HitPoints& without) const {
  HitPoints rest;
  std::int64_t lostWithParts = 0;
  for (std::size_t place = 0; place < whole_.size(); ++place) {
    const std::int64_t lost = damageTo(place) - (without.empty() ? 0 : without[place]);
    rest.push_back(int(std::max<std::int64_t>(whole_[place] - lost, 0)));
    if (place > 0 && rest[place] == 0) lostWithParts += whole_[place];
  }
  rest.front() = int(std::max<std::int64_t>(rest.front() - lostWithParts, 0));
  return rest;
}

// The boss itself keeps at least one hit point until `fall` is called.
BossFight::HitPoints BossFight::left() const {
  if (hasFallen_) return HitPoints(whole_.size());
  HitPoints left = rest();
  left.front() = std::max(left.front(), 1);
  return left;
}

int BossFight::leftWithout(const std::string& fighter) const { return rest(countedFor(fighter)).front(); }

// ---- Shares of the damage

// Returns the damage as a share of the whole boss. What the boss itself has lost by the fall of a part is divided among
// all who have damaged that part.
double BossFight::done(const HitPoints& damage) const {
  const HitPoints rest = this->rest();
  double sum = damage.front();
  for (std::size_t part = 1; part < whole_.size(); ++part)
    if (rest[part] == 0 && damage[part] > 0) sum += double(whole_[part]) * damage[part] / double(damageTo(part));
  return sum / whole_.front();
}

std::map<std::string, double> BossFight::deeds() const {
  std::map<std::string, double> deeds;
  for (const auto& [who, damage] : damage_) deeds[who] = done(damage);
  return deeds;
}

double BossFight::doneInBattle(const std::string& fighter) const { return done(countedFor(fighter)); }
