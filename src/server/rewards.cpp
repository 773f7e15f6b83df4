#include "server/rewards.h"

#include "data/tables/rank_letters.h"
#include "server/calendar.h"
#include "server/dice.h"
#include "server/game_tables.h"

namespace rewards {
namespace {

// In the order of Deed.
struct Experience {
  int ExpInfo::*today;
  int timesADay, points;
};
constexpr Experience experience[] = {
    {&ExpInfo::ExpWorldWin, 10, 3},  {&ExpInfo::ExpChallengeWin, 20, 3}, {&ExpInfo::ExpLeagueWin, 10, 3},
    {&ExpInfo::ExpSummonWin, 1, 15}, {&ExpInfo::ExpDefenceWin, 10, 2},   {&ExpInfo::ExpMission, 4, 5},
};

// How often each rank comes, among the ranks that a place has: plain, rare, legendary, super.
constexpr std::array<int, UIDefine::MAX> rankWeights{100, 25, 4, 1};
constexpr int challengeForLegends = 6;             // below it, stages drop no mod and no item above rare
constexpr int lostShare = 4;                       // a lost duel or raid pays a quarter of the gold, and nothing else
constexpr int ordinaryBall = 1, superiorBall = 2;  // as the tables number them

// One of the rows that fit; 0 when none does.
template <class Row, class Fits>
int draw(Dice& dice, const Rows<Row>& rows, const Fits& fits) {
  std::array<std::vector<int>, UIDefine::MAX> byRank;
  for (const Row& row : rows)
    if (fits(row)) byRank.at(row.Rank).push_back(row.ID);
  int total = 0;
  for (std::size_t rank = 0; rank < byRank.size(); ++rank) total += byRank[rank].empty() ? 0 : rankWeights[rank];
  int roll = dice.between(1, std::max(total, 1));
  for (std::size_t rank = 0; rank < byRank.size(); ++rank)
    if (!byRank[rank].empty() && (roll -= rankWeights[rank]) <= 0) return dice.oneOf(byRank[rank]);
  return 0;
}

// Each with its chance, in percent.
template <class Fits>
void addDrops(Goods& goods, const Luck& luck, const Fits& fits, int mod, int item, int spray) {
  if (luck.dice.chance(mod)) goods.AddMod(draw(luck.dice, luck.tables.mods, fits));
  if (luck.dice.chance(item)) goods.AddItem(draw(luck.dice, luck.tables.items, fits));
  if (luck.dice.chance(spray)) goods.AddSpray(draw(luck.dice, luck.tables.sprays, fits));
}

// Exactly one: mostly a mod, else an item or a spray.
template <class Fits>
Goods& addThing(Goods& goods, const Luck& luck, const Fits& fits) {
  const int roll = luck.dice.between(1, 10);
  if (roll <= 3) goods.AddItem(draw(luck.dice, luck.tables.items, fits));
  if (roll == 4) goods.AddSpray(draw(luck.dice, luck.tables.sprays, fits));
  if (goods.item.empty() && goods.spray.empty()) goods.AddMod(draw(luck.dice, luck.tables.mods, fits));
  return goods;
}

auto ofRank(UIDefine::RANK rank) {
  return [rank](const auto& row) { return row.Rank == rank; };
}
constexpr auto upToRare = [](const auto& row) { return row.Rank <= UIDefine::RARE; };
auto inBall(int kind) {
  return [kind](const auto& row) { return row.Drop.Ball == kind || row.Drop.Ball == DropData::TOTAL; };
}

int missingHero(const Luck& luck, const Account& account) {
  std::vector<int> missing = luck.tables.heroes;
  std::erase_if(missing, [&](int id) { return account.findHero(id); });
  return luck.dice.oneOf(missing);
}

int missingSkin(const Luck& luck, const Account& account) {
  return draw(luck.dice, luck.tables.skins,
              [&](const SkinScript& skin) { return skin.SpecialDrop == 0 && !holds(account.skin_list, skin.ID); });
}

int about(Dice& dice, int amount) { return amount * dice.between(90, 110) / 100; }

}  // namespace

void earnExperience(Account& account, Deed deed) {
  const Experience& rule = experience[int(deed)];
  int& times = account.exp_info.*rule.today;
  if (times >= rule.timesADay) return;
  ++times;
  account.exp += rule.points;
}

// Battles.

// Winning each part of a stage once pays for the ranks that five heroes need in the next one.
Goods stageBattle(const Luck& luck, const StageDataScript& stage, int challenge, bool won) {
  if (!won) return {};  // any challenge can be lost in seconds
  const int step = stage.ID + 2 * challenge;
  const int gold = about(luck.dice, 400 + 120 * step + 20 * step * step);
  Goods goods = Goods().AddGold(gold).AddBall(2 + step / 3);
  const auto dropsHere = [&]<class Row>(const Row& row) {
    return row.Drop.IsDropStage(stage.ID) &&
           (upToRare(row) || challenge >= challengeForLegends || std::is_same_v<Row, SprayScript>);
  };
  addDrops(goods, luck, dropsHere, 45, 25, 12);
  return goods;
}

int superBallsOfFirstClear(int challenge) { return std::max(challenge, 1); }

Goods leagueBattle(const Luck& luck, int points, bool won) {
  const int gold = about(luck.dice, 800 + 4 * std::min(points, 1000));
  if (!won) return Goods().AddGold(gold / lostShare);
  Goods goods = Goods().AddGold(gold).AddBall(3);
  addDrops(
      goods, luck, [](const auto& row) { return row.Drop.League != 0; }, 20, 10, 0);
  return goods;
}

int leaguePoints(int own, int opponents, bool won) {
  return won ? 10 + std::clamp((opponents - own) / 10, -5, 10) : -std::min(own, 4);
}

Goods defenceRound(const Luck& luck, int round) {
  Goods goods = Goods().AddGold(about(luck.dice, 250 + 80 * round)).AddBall(1 + round / 10);
  addDrops(
      goods, luck, [round](const auto& row) { return row.Drop.Defence > 0 && row.Drop.Defence <= round; }, 15, 0, 0);
  return goods;
}

Goods summonBattle(const Luck& luck, int boss, int rank, bool won) {
  const int gold = about(luck.dice, 2000 * rank * rank);
  if (!won) return Goods().AddGold(gold / lostShare);
  const auto guarded = [&](const ModScript& mod) {
    return (mod.Drop.SummonID == boss || mod.Drop.SummonID == DropData::TOTAL) &&
           holds(mod.Drop.SummonRank, SubViewSummon::RANK_STR.at(std::size_t(rank)));
  };
  const int prize = draw(luck.dice, luck.tables.mods, guarded);
  return Goods().AddGold(gold).AddBall(5 * rank).AddMod(prize ? prize : draw(luck.dice, luck.tables.mods, upToRare));
}

int summonLoot(int rank, int partsDestroyed) { return 300 * rank * partsDestroyed; }
int fellowshipOfDefenceRound() { return 10; }
int fellowshipOfSummon(int rank, bool won) { return won ? 30 + 10 * rank : 10; }

// Boxes.

Goods ball(const Luck& luck) {
  Goods goods;
  goods.AddGold(about(luck.dice, 120));
  goods.AddChip(luck.dice.between(3, 7));
  return addThing(goods, luck, inBall(ordinaryBall));
}

Goods superBall(const Luck& luck, const Account& account) {
  Goods goods;
  addDrops(goods, luck, inBall(superiorBall), 100, 100, 0);
  const int roll = luck.dice.between(1, 100);
  if (const int hero = roll <= 20 ? missingHero(luck, account) : 0)
    goods.hero = {hero};
  else if (const int skin = roll <= 26 ? missingSkin(luck, account) : 0)
    goods.AddSkin(skin);
  else if (const int spray = roll <= 32 ? draw(luck.dice, luck.tables.sprays, inBall(superiorBall)) : 0)
    goods.AddSpray(spray);
  else
    goods.AddChip(about(luck.dice, 50));
  return goods;
}

Goods stageBall(const Luck& luck, const Account& account, int stage) {
  Goods goods = Goods().AddGold(1000 * stage).AddMod(draw(luck.dice, luck.tables.mods, ofRank(UIDefine::RARE)));
  if (const int hero = missingHero(luck, account))
    goods.hero = {hero};
  else
    goods.AddChip(20 * stage);
  return goods;
}

Goods leagueBox(const Luck& luck, int points) {
  const int strength = std::min(points, 1000);
  Goods goods = Goods().AddGold(about(luck.dice, 500 + strength)).AddChip(10 + strength / 25);
  return addThing(goods, luck, [](const auto& row) { return row.Drop.League != 0; });
}

Goods foolsBox(const Luck& luck) {
  Goods goods = Goods().AddGold(401).AddChip(41);
  return addThing(goods, luck, upToRare);
}

Goods exploration(const Luck& luck, int hours) {
  Goods goods = Goods().AddChip(about(luck.dice, 40 * hours));
  if (hours > 1) addDrops(goods, luck, ofRank(UIDefine::RARE), 100, 100, 0);
  return goods;
}

// Missions and gifts.

Goods mission(const MissionScript& row) {
  return row.IsTrade() ? Goods().AddBallSuper(1) : Goods().AddGold(row.RewardGold);
}

// As the mission's panel promises it: it grows with the challenges that are won in ten stages, one after the other.
Goods worldMission(const Account& account) {
  int level = 0;
  while (level < StageDataScript::CHALLENGE_MAX && account.hasMastered(level + 1)) ++level;
  if (level == StageDataScript::CHALLENGE_MAX) ++level;
  const int times = level < 2 ? 1 : 5 * level - 5;
  return Goods().AddGold(10'000 * times).AddChip(100 * times);
}

Goods fellowshipLevel(const Luck& luck, int level) {
  const UIDefine::RANK rank = level % 10 == 0 ? UIDefine::LEGENDARY : UIDefine::RARE;
  return Goods().AddMod(draw(luck.dice, luck.tables.mods, ofRank(rank)));
}

Goods attendance(int day) {
  return day == attendanceDays ? Goods().AddBallSuper(3) : Goods().AddGold(1000 * day).AddBall(5);
}

Goods wordExchange(int index) {
  const std::array gifts{Goods().AddGold(2000), Goods().AddBallSuper(1), Goods().AddChip(30), Goods().AddBall(10)};
  return gifts.at(std::size_t(index));
}

Goods word(int index) { return Goods().AddBallSuper(2 * (index + 1)); }
Goods foolsGift() { return Goods().AddBallSuper(1); }
Goods review() { return Goods().AddBallSuper(3); }

}  // namespace rewards
