// Registers the requests about clans, reviews, customer support and rankings.
#pragma once

class GameServer;

void registerClanRequests(GameServer& game);
void registerReviewRequests(GameServer& game);
void registerSupportRequests(GameServer& game);
void registerRankingRewardRequests(GameServer& game);
