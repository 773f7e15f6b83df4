// Registers the requests for playing, by topic. Their functions check the requests and count; rewards.cpp decides what
// they pay.
#pragma once

class GameServer;

void answerLobby(GameServer& game);
void answerTutorial(GameServer& game);
void answerLineups(GameServer& game);
void answerHeroes(GameServer& game);
void answerCombinations(GameServer& game);
void answerWorld(GameServer& game);
void answerLeague(GameServer& game);
void answerWarIsland(GameServer& game);
void answerShop(GameServer& game);
void answerEvents(GameServer& game);

inline void answerPlay(GameServer& game) {
  for (const auto answer : {answerLobby, answerTutorial, answerLineups, answerHeroes, answerCombinations, answerWorld,
                            answerLeague, answerWarIsland, answerShop, answerEvents})
    answer(game);
}
