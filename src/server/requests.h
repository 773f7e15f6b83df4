// Registers the requests for playing, by topic. Their handlers check and count what the player has done; rewards.cpp
// decides what it pays.
#pragma once

class GameServer;
struct Account;
struct GameTables;

void registerLobbyRequests(GameServer& game);
void registerTutorialRequests(GameServer& game);
void registerLineupRequests(GameServer& game);
void registerHeroRequests(GameServer& game);
void registerCombinationRequests(GameServer& game);
void registerWorldRequests(GameServer& game);
void registerLeagueRequests(GameServer& game);
void registerWarIslandRequests(GameServer& game);
void registerShopRequests(GameServer& game);
void registerResearchRequests(GameServer& game);
void registerBannerRequests(GameServer& game);
void registerEventRequests(GameServer& game);

// If the player's tutorial was interrupted at a choice of heroes that is already made, lets it resume at an open one.
// An earlier version of the game had the choices in another order.
void resumeAtOpenChoice(Account& account, const GameTables& tables);

inline void registerPlayRequests(GameServer& game) {
  for (const auto answer :
       {registerLobbyRequests, registerTutorialRequests, registerLineupRequests, registerHeroRequests,
        registerCombinationRequests, registerWorldRequests, registerLeagueRequests, registerWarIslandRequests,
        registerShopRequests, registerResearchRequests, registerBannerRequests, registerEventRequests})
    answer(game);
}
