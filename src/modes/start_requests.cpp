#include "modes/start_requests.h"

#include <algorithm>

#include "app/game_master.h"
#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "modes/war_island/hub/war_island_requests.h"
#include "net/credentials.h"
#include "net/req_key.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

namespace {

// hasFullLineup and canPayFor tell the player the reason if they return false.

bool hasFullLineup(LineupManager::KIND kind) {
  if (!LineupManager::Instance()->GetLineup(kind, true).empty()) return true;
  PopupMessage::MSG({}, "", Lang::MSG("INVALID_LINEUP"));
  return false;
}

bool canPayFor(GameMaster::SceneType scene, int auto_count) {
  const int cost = GameMaster::Instance()->GetBattleCost(scene, 1);
  if (auto_count <= 0 || UserData::Instance()->Gold >= cost) return true;
  PopupMessage::NOT_ENOUGH_GOLD(cost);
  return false;
}

// Returns the highest grade up to `rank` at which the boss can be summoned. The grade of the last boss may not be open
// for this one.
int openSummonRank(int boss, int rank) {
  while (rank > 1 && !UserRecord::Instance()->IsClearSummonRank(boss, rank - 1)) --rank;
  return std::max(rank, 1);
}

void meet(LineupManager::ENEMY place, Opponent& enemy) {
  expect(enemy.enemy_hero_info.size() >= LineupManager::MEMBEM_MAX, "an opponent without five heroes");
  enemy.enemy_hero_info.resize(LineupManager::MEMBEM_MAX);
  LineupManager::Instance()->SetEnemyLineup(place, enemy.enemy_nickname, enemy.enemy_hero_info, enemy.enemy_formation,
                                            enemy.enemy_chain_attack);
}

}  // namespace

void StageStart::Request(int stage, const Callback& callback) {
  const TutorialManager& tutorial = *TutorialManager::Instance();
  const int step = tutorial.isPause ? tutorial.getTutorialID() : 0;
  Post({{"bin", ReqKey::Encrypt(BinParameters{stage, step, Credentials().device()})}}, callback);
}

void LeagueStart::Request(int auto_count, const Callback& callback) {
  if (!hasFullLineup(LineupManager::LEAGUE) || !canPayFor(GameMaster::LEAGUE, auto_count)) return;
  Post({{"bin", ReqKey::Encrypt(BinParameters{auto_count, Credentials().device()})}}, callback);
}

void LeagueStart::Succeed() {
  meet(LineupManager::ENEMY::LEAGUE, *this);
  LineupManager::Instance()->SetLeagueRest(r_h);
}

void FriendlyStart::Request(const std::string& nickname, const Callback& callback) {
  if (hasFullLineup(LineupManager::FRIENDLY)) Post({{"nickname", nickname}}, callback);
}

void FriendlyStart::Succeed() { meet(LineupManager::ENEMY::FRIENDLY, *this); }

void DefenceStart::Request(int last_round, int auto_count, const Callback& callback) {
  if (!hasFullLineup(LineupManager::DEFENCE) || !canPayFor(GameMaster::WARISLAND_DEFENCE, auto_count)) return;
  Post({{"bin", ReqKey::Encrypt(BinParameters{last_round, auto_count, Credentials().device()})}}, callback);
}

void DefenceStart::Succeed() { UserRecord::Instance()->UpdateFellowshipDefencePlay(d_d_p); }

void SummonStart::Request(int boss, int auto_count, const Callback& callback) {
  if (UserRecord::Instance()->GetSummonCoreHP() != 0) return send(boss, auto_count, callback);
  const int rank = UserRecord::Instance()->SummonRank;
  SummonInit::Request(0, [rank, auto_count, callback](const SummonInit& reply) {
    if (reply.IsSucceed()) AutoInit(openSummonRank(reply.summon_id, rank), auto_count, callback);
  });
}

void SummonStart::AutoInit(int rank, int auto_count, const Callback& callback) {
  SummonInit::Request(rank, [auto_count, callback](const SummonInit& reply) {
    if (reply.IsSucceed()) send(reply.summon_id, auto_count, callback);
  });
}

void SummonStart::send(int boss, int auto_count, const Callback& callback) {
  if (!hasFullLineup(LineupManager::SUMMON) || !canPayFor(GameMaster::WARISLAND_SUMMON, auto_count)) return;
  Post({{"bin", ReqKey::Encrypt(BinParameters{boss, auto_count, Credentials().device()})}}, callback);
}

float SummonStart::CalculationRTAvg(const LineupManager::Heroes& lineUpList) {
  int sum = 0, count = 0;
  for (const SharedRef<HeroData>& hero : lineUpList) {
    if (!hero) continue;
    sum += hero->Rank + hero->Tech;
    count += 2;
  }
  return count == 0 ? 0 : float(sum) / float(count);
}
