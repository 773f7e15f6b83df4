#include "net/requests/weekly_reward_requests.h"
#include "server/community_answers.h"
#include "server/game_server.h"

// One machine has no rankings of the week or the month: nobody came first, and no reward waits.
void answerRankingRewards(GameServer& game) {
  game.answer<WeeklyRewardTopUser>([](const GameServer::Call& call, WeeklyRewardTopUser&) { call.account(); });
  game.answer<WeeklyRewardAwardList>([](const GameServer::Call& call, WeeklyRewardAwardList&) { call.account(); });
}
