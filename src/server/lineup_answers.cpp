/*
 * Registers the replies to two line-up requests. Each handler only copies the request's fields
 * into its reply.
 */
#include <cstdio>
#include "server/answers.h"

#include "net/lineup_requests.h"
#include "server/game_server.h"

void answerLineups(GameServer& game) {
  game.answer<HeroSetLineup>([](const GameServer::Call& call, HeroSetLineup& reply) {
    reply.kind = LineupManager::KIND(call.number("kind"));
    // sscanf stops at the first part that is no number: "3,7" sets two members and leaves the
    // other three as they were.
    std::sscanf(call.text("lineup").c_str(), "%d,%d,%d,%d,%d", &reply.member1, &reply.member2, &reply.member3,
                &reply.member4, &reply.member5);
    reply.chain_attack = call.text("chain_attack");
  });
  game.answer<HeroSetFormation>([](const GameServer::Call& call, HeroSetFormation& reply) {
    reply.kind = LineupManager::KIND(call.number("kind"));
    reply.formation = call.number("formation");
  });
}
