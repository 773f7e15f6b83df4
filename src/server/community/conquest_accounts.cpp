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
  const auto isFit = [grade](const HeroInfo& hero) { return conquest::isStrongEnough(hero.r, hero.t, grade); };
  require(team.size() == lineup::members && std::ranges::all_of(team, isFit), Error::IncompleteLineup);
}

// Counts the game in the player's record, unless the player hasn't fought. A victory opens the next grade.
void countGame(RecordInfo& record, const rewards::Conquest& game) {
  if (game.battles == 0) return;
  record.TotalConquest += game.battles;
  record.TotalConquestWin += game.victories;
  record.TotalConquestKill += game.kills;
  record.TotalConquestDeath += game.deaths;
  record.FellowshipConquestCompetitionExp += rewards::fellowshipOfConquest(game);
  if (game.won && game.grade >= record.TotalConquestRank && conquest::isGrade(record.TotalConquestRank + 1))
    ++record.TotalConquestRank;
}

// Ends the conquest for the player, and returns the reward.
Goods finish(Account& account, const rewards::Luck& luck, const rewards::Conquest& result) {
  countGame(account.record_info, result);
  account.conquestStake = 0;
  account.conquest.reset();
  return rewards::conquest(luck, result);
}

// Ends the conquest for the player, and stores the reward in the account until the client can be told.
void settleConquest(Account& account, const rewards::Luck& luck, const rewards::Conquest& result, int leastGold = 0) {
  const Goods goods = finish(account, luck, result);
  account.conquestGold += std::max(goods.gold, leastGold);
  account.conquestMod = firstOf(goods.mod);
}

}  // namespace

void settleStoppedConquest(Account& account, const rewards::Luck& luck) {
  if (const auto soFar = account.conquest) settleConquest(account, luck, *soFar, account.conquestStake);
  account.gain(Goods().AddGold(std::exchange(account.conquestStake, 0)), luck.tables);
}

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
  Account account = *game_.accounts.find(nickname);
  const Goods goods = finish(account, {game_.tables, dice_}, game.shareOf(*game.find(nickname)));
  if (isAway && goods.gold > 0) {
    sendGift(account, game_.tables, RecordTypes::Place::Conquest, goods);
  } else {
    account.gain(goods, game_.tables);
    account.conquestBalance += goods.gold;
  }
  game_.accounts.save(nickname, account);
  return goods.gold;
}

void ConquestAccounts::remember(const std::string& nickname, const rewards::Conquest& soFar) {
  const Account* const stored = game_.accounts.find(nickname);
  const bool hasFought = soFar.battles > 0 || soFar.stars > 0;
  if (!stored || !hasFought || stored->conquest == soFar) return;
  Account account = *stored;
  account.conquest = soFar;
  game_.accounts.save(nickname, account);
}

// A player who has missed the game gets the entry fee back at the next login.
void ConquestAccounts::settle(const std::string& nickname, const RunningConquest& game) {
  const RunningConquest::Member& member = *game.find(nickname);
  if (member.isMissing) return;
  Account account = *game_.accounts.find(nickname);
  settleConquest(account, {game_.tables, dice_}, game.shareOf(member));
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
