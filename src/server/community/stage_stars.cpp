#include "server/community/stage_stars.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "modes/war_island/conquest/conquest_script.h"
#include "rules/conquest.h"
#include "rules/lineups.h"
#include "server/battle_report.h"

namespace {

// Stars by kind of stage, in proportion to the time that it takes.
constexpr int ofAStage = 10, ofAHiddenStage = 15, ofABoss = 20, ofARaid = 30, ofAStronghold = 30, ofTheKing = 40;

int worthOf(const ConquestScript& stage) {
  if (stage.id == conquest::throne) return ofTheKing;
  switch (stage.stage_kind) {
    case ConquestScript::CONTROL: return ofAStronghold;
    case ConquestScript::HIDDEN: return ofAHiddenStage;
    case ConquestScript::NAMED: return ofARaid;
    case ConquestScript::BOSS: return ofABoss;
    default: return ofAStage;
  }
}

}  // namespace

std::vector<int> inWhole(const std::vector<double>& parts) {
  constexpr double hair = 1e-6;  // so that an inexact float doesn't fall short of a whole number
  std::vector<int> whole;
  std::vector<std::pair<double, std::size_t>> remainders;
  double all = 0;
  for (const double part : parts) {
    const double exact = part + hair;
    all += exact;
    remainders.emplace_back(exact - std::floor(exact), whole.size());
    whole.push_back(int(exact));
  }
  std::ranges::stable_sort(remainders, std::greater(), [](const auto& one) { return one.first; });
  const auto over = std::size_t(std::lround(all) - std::accumulate(whole.begin(), whole.end(), 0L));
  for (std::size_t i = 0; i < std::min(over, remainders.size()); ++i) ++whole[remainders[i].second];
  return whole;
}

StageStars::StageStars(const ConquestScript& stage) : worth_(worthOf(stage)) {}

std::map<std::string, int> StageStars::shareOut(Deeds deeds, double all,
                                                const std::function<bool(const std::string&)>& canBePaid) {
  int worth = worth_;
  const auto due = [&](double done) { return all > 0 ? worth * done / all : 0; };
  const auto hasTooMany = [&](const auto& deed) { return paidTo(deed.first) > due(deed.second); };
  // Players who have more than their share by now keep it, and the others share the rest.
  for (auto rich = deeds.begin(); (rich = std::ranges::find_if(deeds, hasTooMany)) != deeds.end(); deeds.erase(rich)) {
    worth -= paidTo(rich->first);
    all -= rich->second;
  }

  std::vector<double> dues;
  int left = worth;
  for (const auto& [who, done] : deeds) {
    dues.push_back(due(done));
    left -= paidTo(who);
  }
  const std::vector<int> stars = inWhole(dues);
  std::map<std::string, int> news;
  auto next = stars.begin();
  for (const auto& [who, done] : deeds) {
    const int more = std::clamp(*next++ - paidTo(who), 0, std::max(left, 0));
    if (more == 0 || !canBePaid(who)) continue;
    paid_[who] += more;
    news[who] = more;
    left -= more;
  }
  return news;
}

int StageStars::paidTo(const std::string& who) const {
  const auto paid = paid_.find(who);
  return paid == paid_.end() ? 0 : paid->second;
}

// Whether the victory fulfils the extra task, as the texts CONQUEST_MISSION_CONDITION1 to 6 describe it. About every
// second victory does.
bool StageStars::isDone(int mission, const BattleReport& victory) {
  switch (mission) {
    case 1: return victory.seconds <= conquest::quickVictory;
    case 2: return victory.seconds <= conquest::swiftVictory;
    case 3: return victory.deaths == 0;
    case 4: return victory.deaths <= 1;
    case 5: return victory.skills >= conquest::manySkills;
    default: return victory.survivors() == lineup::members;
  }
}
