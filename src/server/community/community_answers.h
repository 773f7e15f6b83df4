// Registers the requests about clans, reviews, customer support and rankings.
#pragma once

class GameServer;

void answerClans(GameServer& game);
void answerReviews(GameServer& game);
void answerSupport(GameServer& game);
void answerRankingRewards(GameServer& game);
