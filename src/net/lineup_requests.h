// Tells the server whom the player sends into battle. So far no server answers: the callbacks never run.
#pragma once

#include <functional>
#include <string>

#include "data/lineup_manager.h"
#include "net/http_handler.h"

struct HeroSetLineup : HttpHandler {
  LineupManager::KIND kind = LineupManager::FRIENDLY;
  int member1 = 0, member2 = 0, member3 = 0, member4 = 0, member5 = 0;
  std::string chain_attack;
  FIELDS_WITH(HttpHandler, kind, member1, member2, member3, member4, member5, chain_attack)

  using Callback = std::function<void(const HeroSetLineup& reply)>;
  static void Request(LineupManager::KIND kind, const std::string& lineup, const std::string& chain_attack,
                      Callback callback);
};

struct HeroSetFormation : HttpHandler {
  LineupManager::KIND kind = LineupManager::FRIENDLY;
  int formation = 0;
  FIELDS_WITH(HttpHandler, kind, formation)

  using Callback = std::function<void(const HeroSetFormation& reply)>;
  static void Request(LineupManager::KIND kind, int formation, Callback callback);
};
