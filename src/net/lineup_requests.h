// Tells the server whom the player sends into battle. So far no server answers: the callbacks never run.
#pragma once

#include <string>

#include "data/lineup_manager.h"
#include "net/server_request.h"

struct HeroSetLineup : ServerRequest<HeroSetLineup> {
  LineupManager::KIND kind = LineupManager::FRIENDLY;
  int member1 = 0, member2 = 0, member3 = 0, member4 = 0, member5 = 0;
  std::string chain_attack;
  FIELDS_WITH(HttpHandler, kind, member1, member2, member3, member4, member5, chain_attack)

  static void Request(LineupManager::KIND kind, const std::string& lineup, const std::string& chain_attack,
                      Callback callback);
};

struct HeroSetFormation : ServerRequest<HeroSetFormation> {
  LineupManager::KIND kind = LineupManager::FRIENDLY;
  int formation = 0;
  FIELDS_WITH(HttpHandler, kind, formation)

  static void Request(LineupManager::KIND kind, int formation, Callback callback);
};
