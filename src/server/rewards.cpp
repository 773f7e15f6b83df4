#include "server/rewards.h"

#include "data/tables/item_script.h"
#include "data/tables/mission_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/skin_script.h"
#include "data/tables/spray_script.h"
#include "data/tables/stage_data_script.h"
#include "login/player_state.h"
#include "rules/conquest.h"
#include "rules/drop_chances.h"
#include "rules/exploration.h"
#include "rules/gifts.h"
#include "rules/goals.h"
#include "rules/grades.h"
#include "rules/league.h"
#include "rules/levels.h"
#include "rules/missions.h"
#include "server/contains.h"
#include "server/dice.h"
#include "server/game_tables.h"

using namespace drop_chances;

namespace rewards {
namespace {

// How often a day a deed earns experience, and how much each time. In the order of Deed.
struct Experience {
  int ExpInfo::* today;
  int timesADay, points;
};
constexpr Experience experience[] = {
    {&ExpInfo::ExpWorldWin, level::paidWorldWins, 3},     {&ExpInfo::ExpChallengeWin, level::paidChallengeWins, 3},
    {&ExpInfo::ExpLeagueWin, level::paidLeagueWins, 3},   {&ExpInfo::ExpSummonWin, level::paidSummonWins, 15},
    {&ExpInfo::ExpDefenceWin, level::paidDefenceWins, 2}, {&ExpInfo::ExpMission, level::paidMissions, 5},
};

// Weights in a draw: of plain, rare, legendary and super things. Ranks without a matching row don't take part.
constexpr std::array<int, thing::MAX> rankWeights{100, 25, 4, 1};
constexpr int lostShare = 10;    // a lost league battle pays a tenth of the gold, and nothing else
constexpr int ordinaryBall = 1;  // number of the ordinary ball in the tables

// Returns the id of a random row for which `fits` is true, weighted by rank; 0 if there is none.
template <class Row, class Fits>
int draw(Dice& dice, const Rows<Row>& rows, const Fits& fits) {
  std::array<std::vector<int>, thing::MAX> byRank;
  for (const Row& row : rows)
    if (fits(row)) byRank.at(row.Rank).push_back(row.ID);
  int total = 0;
  for (std::size_t rank = 0; rank < byRank.size(); ++rank) total += byRank[rank].empty() ? 0 : rankWeights[rank];
  int roll = dice.between(1, std::max(total, 1));
  for (std::size_t rank = 0; rank < byRank.size(); ++rank)
    if (!byRank[rank].empty() && (roll -= rankWeights[rank]) <= 0) return dice.oneOf(byRank[rank]);
  return 0;
}

// Adds a mod, an item and a spray, each with its own chance in percent.
template <class Fits>
void addDrops(Goods& goods, const Luck& luck, const Fits& fits, int mod, int item, int spray) {
  if (luck.dice.chance(mod)) goods.AddMod(draw(luck.dice, luck.tables.mods, fits));
  if (luck.dice.chance(item)) goods.AddItem(draw(luck.dice, luck.tables.items, fits));
  if (luck.dice.chance(spray)) goods.AddSpray(draw(luck.dice, luck.tables.sprays, fits));
}

// Adds exactly one thing: usually a mod, sometimes an item or a spray.
template <class Fits>
Goods& addThing(Goods& goods, const Luck& luck, const Fits& fits) {
  const int roll = luck.dice.between(1, 10);
  if (roll <= 3) goods.AddItem(draw(luck.dice, luck.tables.items, fits));
  if (roll == 4) goods.AddSpray(draw(luck.dice, luck.tables.sprays, fits));
  if (goods.item.empty() && goods.spray.empty()) goods.AddMod(draw(luck.dice, luck.tables.mods, fits));
  return goods;
}

auto ofRank(thing::Rank rank) {
  return [rank](const auto& row) { return row.Rank == rank; };
}
constexpr auto upToRare = [](const auto& row) { return row.Rank <= thing::RARE; };
auto inBall(int kind) {
  return [kind](const auto& row) { return row.Drop.Ball == kind || row.Drop.Ball == DropData::TOTAL; };
}

// A random draw among outcomes, each with its chance. Call fallsOn for one outcome after the other: it returns true for
// at most one of them.
class Lot {
 public:
  explicit Lot(Dice& dice) : left_(dice.fraction()) {}
  bool fallsOn(double chance) {
    const bool isOpen = left_ >= 0;
    left_ -= chance;
    return isOpen && left_ < 0;
  }

 private:
  double left_;
};

template <class Fits>
auto superMod(Fits at) {
  return [at](const ModScript& mod) { return mod.Rank == thing::SUPER && at(mod.Drop); };
}
template <class Fits>
auto legendaryItem(int grade, Fits at) {
  return [=](const ItemScript& item) { return item.Rank == thing::LEGENDARY && item.Grade == grade && at(item.Drop); };
}
template <class Fits>
auto upTo(thing::Rank rank, Fits at) {
  return [=](const auto& row) { return row.Rank <= rank && at(row.Drop); };
}

// Draws a row: with the given chance one for which `fine` is true, otherwise one for which `usual` is.
template <class Row, class Fine, class Usual>
int drawFineOr(Dice& dice, const Rows<Row>& rows, double chance, const Fine& fine, const Usual& usual) {
  const int prize = dice.fraction() < chance ? draw(dice, rows, fine) : 0;
  return prize ? prize : draw(dice, rows, usual);
}

// Draws a drop of a stage. Each row for which `prize` is true, the special drops of a challenge, has `chanceOfEach`.
// Otherwise it is one of the stage's usual drops, a rare one with the chance `rare`.
template <class Row, class Prize>
int drawAtStage(Dice& dice, const Rows<Row>& rows, int stage, const Prize& prize, double chanceOfEach, double rare) {
  if (dice.fraction() < chanceOfEach * double(std::ranges::count_if(rows, prize))) return draw(dice, rows, prize);
  const auto here = [stage](thing::Rank rank) {
    return [=](const Row& row) { return row.Rank == rank && row.Drop.IsDropStage(stage); };
  };
  return drawFineOr(dice, rows, rare, here(thing::RARE), here(thing::NONE));
}

void addStageDrop(Goods& goods, const Luck& luck, int stage, int challenge, bool isAlwaysMod) {
  const auto here = [stage](const DropData& drop) { return drop.IsDropStage(stage); };
  Lot kind(luck.dice);
  if (!isAlwaysMod && kind.fallsOn(worldDropRate.spray))
    goods.AddSpray(draw(luck.dice, luck.tables.sprays, upTo(thing::SUPER, here)));
  else if (!isAlwaysMod && kind.fallsOn(worldDropRate.item))
    goods.AddItem(drawAtStage(luck.dice, luck.tables.items, stage, legendaryItem(challenge, here),
                              challengeLegendaryItemDropRate, normalRareItemDropRate));
  else
    goods.AddMod(drawAtStage(luck.dice, luck.tables.mods, stage, superMod(here),
                             challengeSuperModDropRate.at(std::size_t(challenge)), normalRareModDropRate));
}

int superBallItem(const Luck& luck) {
  Lot lot(luck.dice);
  for (int grade = 1; grade <= superBallLegendaryGrades; ++grade) {
    if (!lot.fallsOn(superBallLegendaryRate(grade))) continue;
    if (const int item = draw(luck.dice, luck.tables.items, legendaryItem(grade, isInSuperBall))) return item;
  }
  return draw(luck.dice, luck.tables.items, upTo(thing::RARE, isInSuperBall));
}

bool inLeague(const DropData& drop) { return drop.League != 0; }

int missingHero(const Luck& luck, const PlayerState& account) {
  std::vector<int> missing = luck.tables.heroes;
  std::erase_if(missing, [&](int id) { return account.findHero(id); });
  return luck.dice.oneOf(missing);
}

int missingSkin(const Luck& luck, const PlayerState& account) {
  const auto missing = [&account](bool isLegendary) {
    return [&account, isLegendary](const SkinScript& skin) {
      return (skin.Rank >= thing::LEGENDARY) == isLegendary && skin.SpecialDrop == 0 &&
             !contains(account.skin_list, skin.ID);
    };
  };
  return drawFineOr(luck.dice, luck.tables.skins, superBallRareSkinDropRate, missing(true), missing(false));
}

int about(Dice& dice, int amount) { return amount * dice.between(90, 110) / 100; }

int stepOf(const StageDataScript& stage, int challenge) { return stage.ID + 2 * challenge; }
int goldAt(int step) { return 1600 + 200 * step + 30 * step * step; }
int goldOfRepeat(int stage) { return std::min(2800 * (stage + 2), 35'000); }

}  // namespace

void earnExperience(PlayerState& account, Deed deed) {
  const Experience& rule = experience[int(deed)];
  int& times = account.exp_info.*rule.today;
  if (times >= rule.timesADay) return;
  ++times;
  account.exp += rule.points;
}

// ---- Battles

// Winning each part of a stage once pays for the ranks that five heroes need in the next stage. Players who still can't
// win can repeat a completed stage, which pays more than each of its parts did. A challenge pays at least as much.
Goods stageBattle(const Luck& luck, const StageDataScript& stage, int challenge, bool won, bool isFirst,
                  bool dropsMod) {
  if (!won) return {};  // otherwise it would pay to lose challenges within seconds
  const int step = stepOf(stage, challenge);
  int gold = isFirst ? 27 * goldAt(step) / 10 : goldAt(step), balls = 2 + step / 3;
  if (challenge > 0 || !isFirst) {
    gold = std::max(gold, goldOfRepeat(stage.ID) * (50 + challenge) / 50);
    balls = std::max(balls, 4 + stage.ID / 5);
  }
  Goods goods = Goods().AddGold(about(luck.dice, gold)).AddBall(balls);
  addStageDrop(goods, luck, stage.ID, challenge, dropsMod);
  return goods;
}

int superBallsOfFirstClear(int challenge) { return std::max(challenge, 1); }

Goods leagueBattle(const Luck& luck, int points, bool won) {
  const int gold = about(luck.dice, 2500 + 5 * std::min(points, 1000));
  if (!won) return Goods().AddGold(gold / lostShare);
  Goods goods = Goods().AddGold(gold).AddBall(3);
  const auto usual = upTo(thing::RARE, inLeague);
  Lot lot(luck.dice);
  if (lot.fallsOn(0.2)) goods.AddMod(draw(luck.dice, luck.tables.mods, usual));
  if (lot.fallsOn(0.1)) goods.AddItem(draw(luck.dice, luck.tables.items, usual));
  return goods;
}

int leaguePoints(int own, int opponents, bool won) {
  if (!won) return -std::min(own, league::pointsOfADefeat);
  return std::clamp(10 + (opponents - own) / 10, league::leastPoints, league::mostPoints);
}

Goods leagueWeek(int points) {
  return Goods().AddGold(league::goldOfAPoint * points).AddBallSuper(leagueGrade(points));
}

Goods defenceRound(const Luck& luck, int round) {
  Goods goods = Goods().AddGold(about(luck.dice, 3500 + 500 * round)).AddBall(1 + round / 10);
  const auto here = [round](const DropData& drop) { return dropsInRound(drop, round); };
  Lot lot(luck.dice);
  const float superModRate = round < 100 ? defenceSuperModDropRate(round) : hundredthRoundSuperModDropRate;
  if (lot.fallsOn(superModRate)) goods.AddMod(draw(luck.dice, luck.tables.mods, superMod(here)));
  if (lot.fallsOn(0.15)) goods.AddMod(draw(luck.dice, luck.tables.mods, upTo(thing::LEGENDARY, here)));
  return goods;
}

// Draws the mod that a raid's boss drops at that rank.
static int summonPrize(const Luck& luck, int boss, int rank) {
  const auto guarded = [&](const DropData& drop) {
    return (drop.SummonID == boss || drop.SummonID == DropData::TOTAL) &&
           contains(drop.SummonRank, summonGrades.at(std::size_t(rank)));
  };
  const int prize = drawFineOr(luck.dice, luck.tables.mods, summonSuperModDropRate(rank), superMod(guarded),
                               upTo(thing::LEGENDARY, guarded));
  return prize ? prize : draw(luck.dice, luck.tables.mods, upToRare);
}

Goods summonBattle(const Luck& luck, int boss, int rank, bool won) {
  // A defeat pays little, because it takes only seconds to lose to a boss that is too strong.
  if (!won) return Goods().AddGold(about(luck.dice, 100 * rank));
  const int gold = about(luck.dice, 1000 + 2500 * rank * rank);
  return Goods().AddGold(gold).AddBall(5 * rank).AddMod(summonPrize(luck, boss, rank));
}

// Pays for the player's own stars and for the party's result, the latter up to three times as much as the former. If
// the king has fallen, adds the mod that he drops in a raid of the same grade.
Goods conquest(const Luck& luck, const Conquest& game) {
  constexpr std::array goldOfAPoint{500, 750, 1000, 1300, 1600, 2200};
  constexpr int pointsOfAStage = 4, pointsOfTheKing = 40, mostShares = 3;
  const int ofTheParty = pointsOfAStage * game.stages + pointsOfTheKing * game.won;
  const int points = game.stars + std::min(ofTheParty, mostShares * game.stars);
  Goods goods = Goods().AddGold(points * goldOfAPoint.at(std::size_t(game.grade)) + game.supplies);
  if (game.won) goods.AddMod(summonPrize(luck, conquest::king, game.grade + 1));
  return goods;
}

int fellowshipOfConquest(const Conquest& game) {
  return (game.grade + 1) * (std::min(game.stars, 50) / 5 + (game.won ? 20 : 0));
}

int summonLoot(int rank, int parts) { return 900 * rank * parts; }
int supplies(int boxes) { return 500 * std::min(boxes, mostSupplies); }
int fellowshipOfDefenceRound() { return 10; }
int fellowshipOfSummon(int rank, bool won) { return won ? 30 + 10 * rank : 10; }

// ---- Loot boxes

Goods ball(const Luck& luck) {
  Goods goods;
  goods.AddGold(about(luck.dice, 100));
  goods.AddChip(luck.dice.between(3, 7));
  return addThing(goods, luck, inBall(ordinaryBall));
}

Goods superBall(const Luck& luck, const PlayerState& account) {
  Goods goods;
  goods.AddMod(drawFineOr(luck.dice, luck.tables.mods, superBallModDropRate * superBallSuperModDropRate,
                          superMod(isInSuperBall), upTo(thing::LEGENDARY, isInSuperBall)));
  goods.AddItem(superBallItem(luck));
  Lot third(luck.dice);
  const bool hasAllHeroes = std::ranges::all_of(luck.tables.heroes, [&](int id) { return account.findHero(id); });
  const bool isBallOfTheHero = account.open_ball_super + 1 == guaranteedHeroBall;
  const double heroChance = hasAllHeroes ? 0 : isBallOfTheHero ? 1 : superBallHeroDropRate;
  const auto anySpray = upTo(thing::SUPER, isInSuperBall);
  if (const int hero = third.fallsOn(heroChance) ? missingHero(luck, account) : 0)
    goods.AddHero(hero);
  else if (const int skin = third.fallsOn(superBallSkinDropRate) ? missingSkin(luck, account) : 0)
    goods.AddSkin(skin);
  else if (const int spray = third.fallsOn(superBallSprayDropRate) ? draw(luck.dice, luck.tables.sprays, anySpray) : 0)
    goods.AddSpray(spray);
  else
    goods.AddChip(about(luck.dice, 100));
  return goods;
}

Goods stageBall(const Luck& luck, const PlayerState& account, int stage) {
  Goods goods = Goods().AddGold(1500 * stage).AddMod(draw(luck.dice, luck.tables.mods, ofRank(thing::RARE)));
  if (const int hero = missingHero(luck, account))
    goods.AddHero(hero);
  else
    goods.AddChip(20 * stage);
  return goods;
}

Goods leagueBox(const Luck& luck, int points) {
  const int strength = std::min(points, 1000);
  Goods goods = Goods().AddGold(about(luck.dice, 1000 + 2 * strength)).AddChip(10 + strength / 25);
  const auto usual = upTo(thing::RARE, inLeague);
  Lot kind(luck.dice);
  if (kind.fallsOn(leagueDropRate.spray))
    return goods.AddSpray(draw(luck.dice, luck.tables.sprays, upTo(thing::SUPER, inLeague)));
  if (kind.fallsOn(leagueDropRate.item))
    return goods.AddItem(drawFineOr(luck.dice, luck.tables.items, leagueLegendaryItemDropRate,
                                    legendaryItem(leagueItemGrade, inLeague), usual));
  return goods.AddMod(drawFineOr(luck.dice, luck.tables.mods, leagueSuperModDropRate, superMod(inLeague), usual));
}

Goods foolsBox(const Luck& luck) {
  Goods goods = Goods().AddGold(4010).AddChip(41);
  return addThing(goods, luck, upToRare);
}

Goods exploration(const Luck& luck, int hours) {
  Goods goods = Goods().AddChip(about(luck.dice, ::exploration::chips * hours));
  if (hours <= 1) return goods;
  static_assert(::exploration::rareFinds == 2);      // a mod and an item
  const int spray = luck.dice.chance(20) ? 100 : 0;  // in place of the item
  addDrops(goods, luck, ofRank(thing::RARE), 100, 100 - spray, spray);
  return goods;
}

// ---- Missions and gifts

Goods mission(const MissionScript& row) {
  return row.IsTrade() ? Goods().AddBallSuper(1) : Goods().AddGold(row.RewardGold);
}

// Returns the reward of a weekly mission, as the mission's panel shows it. It grows with each challenge level that the
// player has won in ten stages.
Goods worldMission(const PlayerState& account) {
  int level = 0;
  while (level < StageDataScript::CHALLENGE_MAX && account.stagesWon(level + 1) >= stagesToMaster) ++level;
  if (level == StageDataScript::CHALLENGE_MAX) ++level;
  const int times = ::mission::rewardTimes(level);
  return Goods().AddGold(::mission::weeksGold * times).AddChip(::mission::weeksChips * times);
}

Goods fellowshipLevel(const Luck& luck, int level) {
  const thing::Rank rank = level % 10 == 0 ? thing::LEGENDARY : thing::RARE;
  return Goods().AddMod(draw(luck.dice, luck.tables.mods, ofRank(rank)));
}

Goods attendance(int day) {
  if (day == gift::attendanceDays) return Goods().AddBallSuper(gift::attendanceSuperBalls);
  return Goods().AddGold(gift::attendanceGold(day)).AddBall(gift::attendanceBalls);
}

Goods wordExchange(int index) {
  const std::array gifts{Goods().AddGold(gift::exchangeGold), Goods().AddBallSuper(gift::exchangeSuperBalls),
                         Goods().AddChip(gift::exchangeChips), Goods().AddBall(gift::exchangeBalls)};
  return gifts.at(std::size_t(index));
}

Goods word(int index) { return Goods().AddBallSuper(2 * (index + 1)); }
Goods foolsGift() { return Goods().AddBallSuper(1); }
Goods review() { return Goods().AddBallSuper(gift::reviewSuperBalls); }
Goods news(int letters) { return Goods().AddGold(100 * letters).AddChip(5 * letters); }

}  // namespace rewards
