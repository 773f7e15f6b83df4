#include "server/community/conquest_accounts.h"

#include <algorithm>
#include <utility>

#include "rules/conquest.h"
#include "rules/errors.h"
#include "server/account.h"
#include "server/battles.h"
#include "server/game_server.h"
#include "server/letters.h"
#include "server/rewards.h"

using Net::WebSocket::ConquestResult;
using Net::WebSocket::ConquestStanding;

namespace {

// Refuses players who don't meet the grade's conditions. The client checks the same before it asks.
void requireFit(const Account& account, int grade) {
  require(conquest::isGrade(grade), Error::BadRequest);
  require(grade <= account.record_info.TotalConquestRank, Error::Locked);
  const std::vector<HeroInfo> team = account.team(lineup::CONQUEST);
  const int level = conquest::levelByGrade.at(std::size_t(grade));
  const auto isFit = [level](const HeroInfo& hero) { return hero.r >= level && hero.t >= level; };
  require(team.size() == lineup::members && std::ranges::all_of(team, isFit), Error::IncompleteLineup);
}

// Counts the game in the player's record, unless the player hasn't fought. A victory opens the next grade.
void countGame(RecordInfo& record, const RunningConquest::Member& deeds, const rewards::Conquest& game) {
  if (deeds.battles == 0) return;
  ++record.TotalConquest;
  record.TotalConquestWin += game.won;
  record.TotalConquestKill += deeds.kills;
  record.TotalConquestDeath += deeds.deaths;
  record.FellowshipConquestCompetitionExp += rewards::fellowshipOfConquest(game);
  if (game.won && game.grade >= record.TotalConquestRank && conquest::isGrade(record.TotalConquestRank + 1))
    ++record.TotalConquestRank;
}

// Spends the entry fee. A player who has missed the game gets it back at his next login.
void spendStake(Account& account, const RunningConquest::Member& deeds) {
  if (!deeds.isMissing) account.conquestStake = 0;
}

}  // namespace

int ConquestAccounts::takeStake(const std::string& nickname, int grade) {
  const Account* const stored = game_.accounts.find(nickname);
  require(stored, Error::NoSession);
  requireFit(*stored, grade);
  Account account = *stored;
  const bool hasPass = engine::Date::utcNow() <= account.superPassEnd;
  const int price = hasPass ? 0 : conquest::priceByGrade.at(std::size_t(grade));
  account.pay(Goods().AddGold(price));
  account.conquestStake += price;
  account.conquestBalance -= price;
  game_.accounts.save(nickname, account);
  return price;
}

int ConquestAccounts::returnStake(const std::string& nickname) {
  if (!game_.hasAccount(nickname)) return 0;
  Account account = *game_.accounts.find(nickname);
  const int stake = std::exchange(account.conquestStake, 0);
  account.gain(Goods().AddGold(stake), game_.tables);
  account.conquestBalance += stake;
  game_.accounts.save(nickname, account);
  return stake;
}

int ConquestAccounts::payLeaver(const std::string& nickname, const RunningConquest& game, bool isAway) {
  if (!game_.hasAccount(nickname)) return 0;
  const RunningConquest::Member& deeds = *game.find(nickname);
  const rewards::Conquest share = game.shareOf(deeds);
  const Goods goods = rewards::conquest({game_.tables, dice_}, share);
  Account account = *game_.accounts.find(nickname);
  countGame(account.record_info, deeds, share);
  spendStake(account, deeds);
  if (isAway && goods.gold > 0) {
    sendGift(account, game_.tables, RecordTypes::Place::Conquest, goods);
  } else {
    account.gain(goods, game_.tables);
    account.conquestBalance += goods.gold;
  }
  game_.accounts.save(nickname, account);
  return goods.gold;
}

void ConquestAccounts::settle(const std::string& nickname, const RunningConquest& game) {
  const RunningConquest::Member& deeds = *game.find(nickname);
  const rewards::Conquest share = game.shareOf(deeds);
  const Goods goods = rewards::conquest({game_.tables, dice_}, share);
  Account account = *game_.accounts.find(nickname);
  countGame(account.record_info, deeds, share);
  spendStake(account, deeds);
  account.conquestGold += goods.gold;
  account.conquestMod = firstOf(goods.mod);
  game_.accounts.save(nickname, account);
}

void ConquestAccounts::handOver(const std::string& nickname, ConquestResult& result) {
  Account account = *game_.accounts.find(nickname);
  result.r_gold = std::exchange(account.conquestGold, 0);
  result.r_mod_id = std::exchange(account.conquestMod, 0);
  account.gain(Goods().AddGold(result.r_gold).AddMod(result.r_mod_id), game_.tables);
  account.conquestBalance += result.r_gold;
  game_.accounts.save(nickname, account);
  result.standing = standingOf(nickname);
}

void ConquestAccounts::countBattle(const std::string& nickname, int grade, bool won) {
  Account account = *game_.accounts.find(nickname);
  countForHeroes(account, lineup::CONQUEST, won, grade);
  game_.accounts.save(nickname, account);
}

void ConquestAccounts::pay(const std::string& nickname, int gold) {
  Account account = *game_.accounts.find(nickname);
  account.pay(Goods().AddGold(gold));
  account.conquestStake += gold;
  account.conquestBalance -= gold;
  game_.accounts.save(nickname, account);
}

int ConquestAccounts::balanceOf(const std::string& nickname) const {
  const Account* const account = game_.accounts.find(nickname);
  return account ? account->conquestBalance : 0;
}

std::optional<ConquestStanding> ConquestAccounts::standingOf(const std::string& nickname) const {
  const Account* const account = game_.accounts.find(nickname);
  if (!account) return std::nullopt;
  const RecordInfo& record = account->record_info;
  return ConquestStanding{record.TotalConquest,     record.TotalConquestWin,
                          record.TotalConquestRank, record.FellowshipConquestCompetitionExp,
                          record.TotalConquestKill, record.TotalConquestDeath};
}
