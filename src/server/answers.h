// The server's operations for playing, by topic.
#pragma once

class GameServer;

void answerLineups(GameServer& game);

inline void answerPlay(GameServer& game) { answerLineups(game); }
