// Requests that change the player's line-ups.
#pragma once

#include <string>

#include "data/player/chain_attack.h"
#include "net/server_request.h"

struct HeroSetLineup : ServerRequest<HeroSetLineup> {
  LineupManager::KIND kind = LineupManager::FRIENDLY;
  int member1 = 0, member2 = 0, member3 = 0, member4 = 0, member5 = 0;
  std::string chain_attack;
  FIELDS_WITH(HttpHandler, kind, member1, member2, member3, member4, member5, chain_attack)

  // `lineup` is a comma-separated list of five hero ids, `chain_attack` one of three.
  static void Request(LineupManager::KIND kind, const std::string& lineup, const std::string& chain_attack,
                      const Callback& callback) {
    Post({{"kind", int(kind)}, {"lineup", lineup}, {"chain_attack", chain_attack}}, callback);
  }
  void Succeed() override;
};

struct HeroSetFormation : ServerRequest<HeroSetFormation> {
  LineupManager::KIND kind = LineupManager::FRIENDLY;
  int formation = 0;
  FIELDS_WITH(HttpHandler, kind, formation)

  static void Request(LineupManager::KIND kind, int formation, const Callback& callback) {
    Post({{"kind", int(kind)}, {"formation", formation}}, callback);
  }
  void Succeed() override;
};

struct HeroSetChainAttack : ServerRequest<HeroSetChainAttack> {
  LineupManager::KIND kind = LineupManager::FRIENDLY;
  std::string chain_attack;
  FIELDS_WITH(HttpHandler, kind, chain_attack)

  static void Request(LineupManager::KIND kind, const std::string& chain_attack, const Callback& callback) {
    Post({{"kind", int(kind)}, {"chain_attack", chain_attack}}, callback);
  }
  void Succeed() override;
};

struct HeroSetAllChainAttack : ServerRequest<HeroSetAllChainAttack> {
  static constexpr bool isQuiet = true;
  std::optional<ChainAttack> chain_attack;
  FIELDS_WITH(HttpHandler, chain_attack)

  static void Request(const ChainAttack& sets, const Callback& callback = {});
  void Succeed() override;
};
