// The server's operations for what players do with each other, and with us.
#pragma once

class GameServer;

void answerClans(GameServer& game);
void answerReviews(GameServer& game);
void answerSupport(GameServer& game);
void answerRankingRewards(GameServer& game);
