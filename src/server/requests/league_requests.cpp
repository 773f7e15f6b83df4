// Requests of the league and of friendly battles. In both the opponent is another player's stored line-up.
#include "modes/campaign/league/league_requests.h"
#include "core/base/id_list.h"
#include "modes/start_requests.h"
#include "rules/battles.h"
#include "rules/errors.h"
#include "rules/grades.h"
#include "rules/league.h"
#include "server/account.h"
#include "server/banner_card.h"
#include "server/battles.h"
#include "server/calendar.h"
#include "server/community/clans.h"
#include "server/league.h"
#include "server/ranking.h"
#include "server/requests.h"

using Call = GameServer::Call;
using league::listLength, league::mostBoxes, league::topLength;

namespace {

constexpr std::size_t opponentsToChooseFrom = 5;  // the nearest in strength

// Returns the sum of the team's ranks and techs. The league's points would say little about its strength: they fade
// each week.
int strengthOf(const std::vector<HeroInfo>& team) {
  int levels = 0;
  for (const HeroInfo& hero : team) levels += hero.r + hero.t;
  return levels;
}

bool canFight(const Account& player, lineup::Kind kind) { return player.team(kind).size() == lineup::members; }

const Account& playerNamed(const Call& call) {
  const Account* const player = call.game.findPlayer(call.text("nickname"));
  require(player, Error::UnknownPlayer);
  return *player;
}

LeagueTable tableOf(const Call& call, std::size_t length) {
  LeagueTable table;
  for (const auto& [place, points, player] : leagueRanking(call.game, call.account()).top(length)) {
    table.rank.push_back(place);
    table.banner.push_back(player->banner);
    table.wp.push_back(points);
    table.nickname.push_back(player->nickname);
    table.clanname.push_back(call.game.clans->nameOf(player->nickname));
  }
  for (std::vector<int>* column : {&table.rank, &table.banner, &table.wp}) column->resize(length);
  for (std::vector<std::string>* column : {&table.nickname, &table.clanname}) column->resize(length);
  return table;
}

LeagueStanding standingOf(const Call& call) {
  const Account::League& league = call.account().league;
  return {leagueRanking(call.game, call.account()).own().place, league.points, league.tries, league.boxes};
}

// Returns the ids of the heroes that rest in the league this week, padded with zeros. They fight with half their hit
// points. Every hero has its turn.
std::string restingHeroes(const GameTables& tables) {
  std::vector<int> resting(lineup::members);
  for (std::size_t i = 0; i < league::restingHeroes; ++i)
    resting[i] = tables.heroes[(league::restingHeroes * std::size_t(weekOf(today())) + i) % tables.heroes.size()];
  return joinIds(resting);
}

const Account& chooseOpponent(const Call& call) {
  const Account& account = call.account();
  const double won = (account.record_info.TotalLeagueWin + 4.0) / (account.record_info.TotalLeague + 8);
  const int own = strengthOf(account.team(lineup::LEAGUE));
  const int aimed = int(own * (0.7 + 0.47 * won));  // so that most players win a little more than half of their battles
  const auto strength = [](const Account& player) {
    const std::vector<HeroInfo> team = player.team(lineup::LEAGUE);
    return team.size() == lineup::members ? std::optional(strengthOf(team)) : std::nullopt;
  };
  const Ranking byStrength(call.game, account, "league strength", strength, std::chrono::minutes(1));
  std::vector<const Account*> others = byStrength.nearest(aimed, opponentsToChooseFrom);
  // Strengths are cached, and the line-up may have changed since.
  std::erase_if(others, [](const Account* other) { return !canFight(*other, lineup::LEAGUE); });
  require(!others.empty(), Error::UnknownPlayer);
  return *others[std::size_t(call.game.dice.between(0, int(others.size()) - 1))];
}

void present(const Call& call, const Account& enemy, lineup::Kind kind, Opponent& reply) {
  reply.enemy_nickname = enemy.nickname;
  reply.enemy_exp = enemy.exp;
  reply.enemy_formation = enemy.l_formation.at(enemy.lineupInUse(kind));
  reply.enemy_chain_attack = enemy.l_chain_attack.at(enemy.lineupInUse(kind));
  reply.enemy_hero_info = enemy.team(kind);
  reply.user_banner = bannerCard(call.game, call.account(), call.account().banner);
  reply.enemy_banner = bannerCard(call.game, enemy, enemy.banner);
}

void tellMain(const Call& call, LeagueMain& reply) {
  forfeitLeagueBattle(call.account());  // the player has returned to the lobby, and so left the battle
  settleLeague(call.game, call.account());
  static_cast<LeagueTable&>(reply) = tableOf(call, topLength);
  static_cast<LeagueStanding&>(reply) = standingOf(call);
  reply.r_h = restingHeroes(call.game.tables);
  reply.l_o = call.account().school_record_info.TotalLeagueOne;
}

void tellList(const Call& call, LeagueRankList& reply) { static_cast<LeagueTable&>(reply) = tableOf(call, listLength); }

void tellLineup(const Call& call, LeagueLineup& reply) {
  call.account();  // refuses callers who haven't logged in
  const Account& player = playerNamed(call);
  reply.hero_id = player.lineup(lineup::LEAGUE);
  reply.hero_skin = player.skins(lineup::LEAGUE);
}

void analyse(const Call& call, LeagueLineupAnalysis& reply) {
  const Account& player = playerNamed(call);
  require(canFight(player, lineup::LEAGUE), Error::IncompleteLineup);
  reply.c_gold = LeagueLineupAnalysis::C_GOLD;
  call.account().pay(Goods().AddGold(reply.c_gold));
  reply.hero_info = player.team(lineup::LEAGUE);
}

void startLeague(const Call& call, LeagueStart& reply) {
  call.bin<LeagueStart::BinParameters>();
  const Account& enemy = chooseOpponent(call);
  const int price = leaguePrice * call.account().league.tries++;
  reply.seed = startBattle(call, {.kind = lineup::LEAGUE, .opponent = enemy.nickname}, price);
  present(call, enemy, lineup::LEAGUE, reply);
  reply.enemy_wp = pointsInWeek(enemy, call.account().league.week);
  reply.r_h = restingHeroes(call.game.tables);
}

void countLeague(Account& account, const BattleReport& report, bool won, LeagueEnd& reply) {
  RecordInfo& record = account.record_info;
  reply.t_l = ++record.TotalLeague;
  reply.t_l_w = record.TotalLeagueWin += won;
  reply.t_l_k = record.TotalLeagueKill += report.kills;
  reply.t_l_d = record.TotalLeagueDeath += report.deaths;
  reply.d_l = ++record.DailyLeague;
  reply.d_l_w = record.DailyLeagueWin += won;
  const int grade = leagueGrade(account.league.points);
  record.TotalLeagueRank = std::max(record.TotalLeagueRank, grade);
  countBattle(account, lineup::LEAGUE, won, grade);
}

// Changes only the caller's account: the opponent neither gains nor loses points.
void endLeague(const Call& call, LeagueEnd& reply) {
  Account& account = call.account();
  Account::League& league = account.league;
  const EndedBattle battle = endBattle(call, lineup::LEAGUE);
  const bool won = battle.isWon;
  const Account* const enemy = call.game.findPlayer(battle.opponent);
  const int enemyPoints = enemy ? pointsInWeek(*enemy, league.week) : 0;
  league.points += rewards::leaguePoints(league.points, enemyPoints, won);
  league.boxes = std::min(league.boxes + won, mostBoxes);
  countLeague(account, battle.report, won, reply);
  if (won) rewards::earnExperience(account, rewards::Deed::League);

  const Goods goods = rewards::leagueBattle(luckOf(call), league.points, won);
  payOut(call, goods, reply);
  reply.r_item_id = firstOf(goods.item);
  reply.c_s_r = enterRanking(call, "league", battle.report.score(1 + leagueGrade(enemyPoints)));
  static_cast<LeagueStanding&>(reply) = standingOf(call);
  const LeagueTable top = tableOf(call, topLength);
  reply.rank_list = {top.rank, top.wp, top.nickname};
}

// Opens a league box. Only the server's count of boxes matters, not the number in the request.
void openBox(const Call& call, LeagueReward& reply) {
  Account& account = call.account();
  require(account.league.boxes > 0, Error::NotOwned);
  reply.l_box = --account.league.boxes;
  ++account.school_record_info.LeagueBoxOpen;
  const Goods goods = rewards::leagueBox(luckOf(call), account.league.points);
  account.gain(goods, call.game.tables);
  reply.r_gold = goods.gold;
  reply.r_chip = goods.chip;
  reply.r_spray_id = firstOf(goods.spray);
  reply.r_mod_id = firstOf(goods.mod);
  reply.r_item_id = firstOf(goods.item);
}

void startFriendly(const Call& call, FriendlyStart& reply) {
  const Account& enemy = playerNamed(call);
  require(canFight(enemy, lineup::FRIENDLY), Error::IncompleteLineup);
  reply.seed = startBattle(call, {.kind = lineup::FRIENDLY, .opponent = enemy.nickname});
  present(call, enemy, lineup::FRIENDLY, reply);
}

void endFriendly(const Call& call, FriendlyEnd& reply) {
  const EndedBattle battle = endBattle(call, lineup::FRIENDLY);
  reply.w_n = battle.isWon ? call.nickname() : battle.opponent;
}

}  // namespace

void registerLeagueRequests(GameServer& game) {
  game.answer<LeagueMain>(tellMain);
  game.answer<LeagueRankList>(tellList);
  game.answer<LeagueLineup>(tellLineup);
  game.answer<LeagueLineupAnalysis>(analyse);
  game.answer<LeagueStart>(startLeague);
  game.answer<LeagueEnd>(endLeague);
  game.answer<LeagueReward>(openBox);
  game.answer<FriendlyStart>(startFriendly);
  game.answer<FriendlyEnd>(endFriendly);
}
