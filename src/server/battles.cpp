/*
 * Carries a battle from its start to its rewards for the modes. startBattle charges the price and
 * leaves the battle in the account, and endBattle checks the client's report against it, takes it
 * out and returns it with the result. Counting, paying out and entering a ranking are separate
 * calls that work on the same account. Rankings are built anew on each call from the players'
 * stored best scores.
 */
#include "server/battles.h"

#include "rules/errors.h"
#include "server/account.h"
#include "server/foes.h"
#include "server/league.h"
#include "server/ranking.h"

using Call = GameServer::Call;

namespace {

constexpr std::size_t topLength = 20;
constexpr std::size_t longestLog = 1 << 20;  // bytes, once unpacked; five minutes of battle take 160 KB

// Whether the player has won. On the world map only victories have an `ending`. Reports of defence rounds usually have
// none: such a round is won if all of its enemies have fallen and a hero still stands.
bool isWon(const RunningBattle& battle, const BattleReport& report, const GameTables& tables) {
  switch (battle.kind) {
    case lineup::WORLD: return report.ending.has_value();
    case lineup::DEFENCE:
      // A missing ending counts as 1 here, so survivors and fallen foes decide. Any other ending
      // loses the round, even if all foes fell.
      return report.survivors() > 0 && report.ending.value_or(1) == 1 &&
             report.beats(foesInRound(tables, battle.progress));
    // An empty optional never equals 1, so a report without an ending is a defeat.
    default: return report.ending == 1;
  }
}

void tally(Account& account, const Account::Tally& first, bool won) {
  const auto key = [](const Account::Tally& one) { return std::tuple(one.hero, one.kind, one.v1, one.v2); };
  auto kept = std::ranges::find(account.tallies, key(first), key);
  // Inserting may move the entries, so `kept` must be taken anew from the result.
  if (kept == account.tallies.end()) kept = account.tallies.insert(kept, first);
  ++kept->plays;
  kept->wins += won;
}

// Counts the battle for the running events, as the client does.
void countForEvents(Account& account, lineup::Kind kind) {
  const bool world = kind == lineup::WORLD, league = kind == lineup::LEAGUE;
  const bool defence = kind == lineup::DEFENCE, summon = kind == lineup::SUMMON;
  if (account.event_word_completion) account.event_word_completion->count(world, league, defence, summon);
  if (!account.event_fools_day) return;
  EventFoolsDay& fools = *account.event_fools_day;
  // Defence copies the day's count instead of adding one, so DailyDefence must be up to date
  // before this runs. The other kinds add one to `l_p`.
  if (defence)
    fools.setCount(EventFoolsDay::DEFENCE, account.record_info.DailyDefence);
  else
    fools.setCount(world    ? EventFoolsDay::WORLD
                   : league ? EventFoolsDay::LEAGUE
                            : EventFoolsDay::SUMMON,
                   fools.l_p + 1);
}

// The function captures the name by value, so it doesn't depend on the caller's string. A player
// without an entry yields no score, which differs from a score of 0.
Ranking rankingBy(const Call& call, const std::string& ranking) {
  return {call.game, call.account(), "best " + ranking, [=](const Account& player) {
            const auto best = player.bestScores.find(ranking);
            return best == player.bestScores.end() ? std::nullopt : std::optional(best->second);
          }};
}

std::vector<TopRanking> topOf(const Ranking& ranking) {
  std::vector<TopRanking> rows;
  for (const auto& [place, score, player] : ranking.top(topLength))
    rows.push_back({player->nickname, score, player->record_info.TotalDefenceRound});
  return rows;
}

}  // namespace

std::string startBattle(const Call& call, const RunningBattle& battle, int price) {
  Account& account = call.account();
  require(!account.team(battle.kind).empty(), Error::IncompleteLineup);  // the client asks for more in some modes
  // Nothing is due up to and including the moment the pass ends.
  const int due = engine::Date::utcNow() > account.superPassEnd ? price : 0;
  account.pay(Goods().AddGold(due));
  // This must come before the next line, while the account still holds the earlier battle.
  forfeitLeagueBattle(account);
  account.battle = battle;
  // Keeps what was really charged: with a price of 50, a player with a running pass has 0 here.
  account.battle->price = due;
  return std::to_string(call.game.dice.between(100'000, 999'999'999));
}

EndedBattle endBattle(const Call& call, lineup::Kind kind) {
  Account& account = call.account();
  // Unsigned numbers wrap around where signed ones would overflow. For example, 3 * 1,000,000,000
  // is 3,000,000,000, which becomes -1,294,967,296 as an int.
  const auto number = std::uint32_t(call.session.packetCount) * std::uint32_t(call.session.packetBase);
  require(call.bin<BattleEnd::BinParameters>().value == int(number), Error::ForgedPacket);
  require(account.battle && account.battle->kind == kind, Error::NoBattle);
  const std::optional<std::string> log = BattleReport::unpack(call.text("result"), longestLog);
  const auto report = log ? BattleReport::read(*log, call.game.tables, account.battle->heroes) : std::nullopt;
  // Covers both a log that can't be unpacked and one that can't be read.
  require(report.has_value(), Error::ForgedPacket);
  const bool won = isWon(*account.battle, *report, call.game.tables);
  // Moves on only after all checks, so a refused report leaves both the expected number and the
  // running battle as they were.
  ++call.session.packetCount;
  account.school_record_info.SupplyBreak +=
      kind == lineup::SUMMON || kind == lineup::DEFENCE ? std::min(report->supplyBoxes, rewards::mostSupplies) : 0;
  // Emptying the account's battle makes a second report fail with NoBattle. `won` had to be found
  // before this, as isWon reads the battle.
  return {*std::exchange(account.battle, {}), *report, won};
}

void countForHeroes(Account& account, lineup::Kind kind, bool won, int v1, int v2) {
  for (const HeroInfo& hero : account.team(kind))
    tally(account, {.hero = hero.id, .kind = kind, .v1 = v1, .v2 = v2}, won);
}

void countBattle(Account& account, lineup::Kind kind, bool won, int v1, int v2) {
  countForHeroes(account, kind, won, v1, v2);
  countForEvents(account, kind);
}

void payOut(const Call& call, const Goods& goods, BattleRewards& reply) {
  // Must come first, as the reply shows the experience after the gain.
  call.account().gain(goods, call.game.tables);
  reply.user_exp = call.account().exp;
  reply.r_gold = goods.gold;
  reply.r_ball = goods.ball;
  reply.r_mod_id = firstOf(goods.mod);
}

RankingInfo enterRanking(const Call& call, const std::string& ranking, int score) {
  Account& account = call.account();
  // Creates the entry with 0 for a first score, so a best score is never below 0.
  int& best = account.bestScores[ranking];
  best = std::max(best, score);
  // Built after the best score is stored, so the places already include it. With a best of 900 and
  // a new score of 700, the reply has the places of both, and 900 stays.
  const Ranking all = rankingBy(call, ranking);
  return {topOf(all), all.placeOf(score), score, all.placeOf(best), best};
}

std::vector<TopRanking> topOf(const Call& call, const std::string& ranking) { return topOf(rankingBy(call, ranking)); }
