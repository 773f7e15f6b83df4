// Fights real battles against the real server.
#pragma once

#include <map>

#include "battle/commands/command_manager.h"
#include "battle/commands/helper_command.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/units/hit_event.h"
#include "core/base/mathfx.h"
#include "crowd.h"
#include "engine/scene/clock.h"
#include "heroes/hero/hero_book_view.h"
#include "lobby/time_update.h"
#include "login/test_login.h"
#include "modes/war_island/defence/defence_buff_card_select.h"
#include "modes/war_island/defence/defence_manager.h"
#include "modes/war_island/hub/war_island_requests.h"
#include "net/nets.h"
#include "net/req_key.h"
#include "rewards/result/result_ui_data.h"
#include "rewards/result/result_ui_manager.h"
#include "server/game_server.h"
#include "server/local_server.h"
#include "tour/prepared_accounts.h"

namespace bench {

inline bool showsResult() { return EndlessBattle::hub().ResultUIManager->object().active(); }

inline bool hasChained() {
  return std::ranges::any_of(HelperCommand::linesOf(UIDataManager::Instance()->battleLog), [](std::string_view line) {
    const std::optional<CommandPacket> packet = HelperCommand::buildCommandPacket(line);
    return packet && packet->command == Command::commandPlayChainAttack;
  });
}

// The damage of the team's chain attacks, and the most that a hero did otherwise to one enemy within a second.
struct Feats {
  int chain = 0, other = 0;
};
inline Feats feats() {
  struct Strike {
    int begin = 0, damage = 0;
  };
  std::map<std::pair<std::string, std::string>, Strike> strikes;  // by attacker and target
  const std::vector<GameObject>& team = battle::heroes()->heros;
  Feats all;
  for (const std::string_view line : HelperCommand::linesOf(UIDataManager::Instance()->battleLog)) {
    const std::optional<CommandPacket> packet = HelperCommand::buildCommandPacket(line);
    if (!packet || packet->command != Command::commandDoDamageEvent) continue;
    const std::string& attacker = packet->parameter.at(0);
    if (std::ranges::count(team, CommandManager::Instance()->getTarget(attacker)) == 0) continue;
    const HitEvent hit = packet->as<HitEvent>();
    if (hit.chain) {
      all.chain += hit.damage;
      continue;
    }
    Strike& strike = strikes[{attacker, packet->target}];
    if (packet->frameCount - strike.begin > CommandManager::COMMAND_FRAMERATE) strike = {packet->frameCount};
    all.other = std::max(all.other, strike.damage += hit.damage);
  }
  return all;
}

// Returns one hero of each pair that a new player chooses from.
inline std::vector<int> newcomersChoice() {
  constexpr int pairs[][2] = {{3, 6}, {2, 8}, {1, 10}, {5, 16}, {7, 9}};
  std::vector<int> team;
  for (const auto& pair : pairs) team.push_back(pair[randomInt(0, 2)]);
  return team;
}

// Sorts the heroes for a line-up: melee fighters in front, ranged ones behind them, each with the toughest first.
inline void lineUp(std::vector<int>& heroes) {
  std::ranges::sort(heroes, std::greater(), [](int id) {
    const TableRow<StageUnitScript> hero = StageUnitScript::GET(id);
    return std::pair(hero->IsMelee(), hero->hero_hp);
  });
}
inline Preparation partyOf(std::vector<int> ids) {
  lineUp(ids);
  return prepared::heroes(ids) + prepared::lineup(ids);
}

// Returns a party of five random heroes.
inline Preparation drawnParty(int rank, int tech) {
  return prepared::allHeroes() + prepared::heroesAt(rank, tech) + [](Account& account, const GameTables& tables) {
    std::vector<int> ids = tables.heroes;
    Mathfx::Shuffle(ids);
    ids.resize(LineupManager::MEMBEM_MAX);
    partyOf(ids).applyTo(account, tables);
  };
}

// Sets the rank and tech of all heroes, and equips them as players usually do by then, with a mod in each open slot.
inline Preparation outfitFor(int level) {
  constexpr int rareItemsFrom = 14, legendaryItemsFrom = 35, legendaryModsFrom = 45;
  constexpr int rare[] = {202, 204, 206, 203, 208}, legendary[] = {301, 302, 303, 304, 305};
  const auto& mods = level < legendaryModsFrom ? rare : legendary;
  return prepared::heroesAt(level, level) + [=](PlayerState& account) {
    constexpr int HeroInfo::* slots[] = {&HeroInfo::m0, &HeroInfo::m1, &HeroInfo::m2, &HeroInfo::m3, &HeroInfo::m4};
    for (HeroInfo& hero : account.hero_info) {
      for (int slot = 0; slot < HeroData::MOD_MAX && HeroBookView::IsModSlotOpen(slot, level); ++slot)
        hero.*slots[slot] = mods[slot];
      if (level >= rareItemsFrom) hero.i = hero.id + (level < legendaryItemsFrom ? 100 : 200);
    }
  };
}

class BattleDriver {
 public:
  BattleDriver(RunMode mode, const Path& folder) : crowd(LineupManager::MEMBEM_MAX, mode) {
    EndlessBattle::restoreMap();
    const Path packages = folders().content / "packages";
    game = std::make_shared<GameServer>(*folderSource((packages / "tables").string()),
                                        folderSource((packages / "battle").string()), folder / "server");
    game->allowsDeveloperLogin = true;
    game->stopwatch = [] { return gameClock().realTime; };
    local = std::make_unique<LocalServer>(LocalServer::partsOf(game), 0);
    UIDefine::GAME_SERVER_URL = local->address() + "/";
    UIDefine::SET_SERVER_URL("");
  }

  App& app() const { return *crowd.app; }
  const GameTables& tables() const { return game->tables; }
  GameServer& server() const { return *game; }  // idle between requests

  // Creates the account if there is none of that name.
  void logIn(const std::string& nickname) {
    Nets::Reset();
    TimeUpdate::isLoginUpdateComplete = false;
    ask([&] { ReqKey::Request("bench", [&](const ReqKey&) { TestLogin::Request(nickname); }); });
  }
  // Sends requests, and waits until they and what follows from them are answered.
  void ask(const std::function<void()>& send) const {
    HttpAgent::INIT_TIME_CHECK();
    send();
    app().runUntil([] { return !findFirst<HttpAgent>(); });
  }

  // Logs in with a new account.
  void logInWithNewAccount(const Preparation& preparation) {
    const std::string nickname = format("Player{0}", ++players);
    (prepared::rich() + preparation).applyAt(*game, nickname);
    logIn(nickname);
    LineupManager::Instance()->CheckAllChainAttack();
  }
  // Waits until the loading that has just begun is complete.
  void awaitBattle() const {
    app().runUntil([] { return !GameMaster::Instance()->isLoadingComplete; });
    app().runUntil([] { return GameMaster::Instance()->isLoadingComplete; }, patience);
  }

  struct Outcome {
    bool won;
    double seconds;  // real time, as for the player
  };
  // Fights a battle of any mode but the defence, from the request on. The time ends when the victory effect or else the
  // result screen appears.
  Outcome fight(const std::function<void()>& begin, const std::function<void()>& eachFrame = {}) const {
    HttpAgent::INIT_TIME_CHECK();
    begin();
    awaitBattle();
    const double start = gameClock().realTime;
    const auto hasWon = [] { return EndlessBattle::hub().ResultWin->active(); };
    const auto isOver = [&] {
      if (eachFrame) eachFrame();
      return hasWon() || showsResult();
    };
    if (!app().runUntil(isOver, patience)) throw std::runtime_error("a battle without end");
    Outcome outcome{hasWon(), gameClock().realTime - start};
    app().runUntil(showsResult);
    if (const auto& record = EndlessBattle::hub().ResultUIManager->resultUiData) outcome.won = record->isWin;
    return outcome;
  }

  // The following fight with a new account if they are given a party.

  // `progress` counts the parts from 1; the completed stage and its challenges follow.
  Outcome stage(int id, int progress, const Preparation& party, const std::function<void()>& eachFrame = {}) {
    logInWithNewAccount(party + prepared::stagesCompleted(id - 1) +
                        [=](PlayerState& account) { account.stage(id).stage_now = progress; });
    return fight(
        [id] {
          GameMaster::Instance()->SelectedStageID = id;
          GameMaster::Instance()->SceneToWorld(true);
        },
        eachFrame);
  }

  // Returns whether the battle came to an end.
  bool raid(int boss, int grade, const Preparation& party, const std::function<void()>& eachFrame = {}) {
    logInWithNewAccount(party + [=](PlayerState& account) {
      account.record_info.SummonID = boss;
      account.record_info.SummonRank = grade;  // or the login would bring the day's boss
      account.record_info.SummondRankList[boss] = grade - 1;
    });
    SummonInit::Request(grade, [](const SummonInit&) { GameMaster::Instance()->SceneToSummon(true); });
    awaitBattle();
    return app().runUntil(
        [&] {
          if (eachFrame) eachFrame();
          return showsResult();
        },
        patience);
  }

  void beginDefence(int bestRound, const Preparation& party) {
    logInWithNewAccount(party + [=](PlayerState& account) { account.record_info.TotalDefenceRound = bestRound; });
    beginDefence();
  }
  void beginDefence() const {
    HttpAgent::INIT_TIME_CHECK();
    GameMaster::Instance()->SceneToDefence(true);
    awaitBattle();
  }
  // Plays a round of a defence: up to the next one's first wave, or to the result.
  bool playRound(const std::function<void()>& eachFrame = {}) const {
    DefenceManager& run = *DefenceManager::Instance();
    const int round = run.round;
    bool isChoosing = false;
    const auto isThrough = [&] {
      if (eachFrame) eachFrame();
      if (run.isRoundSetting && run.isMonsterLoadingComplete && !std::exchange(isChoosing, true))
        run.warDefenceBuffSelect->StartSelectRandomCard();
      return run.round != round || showsResult();
    };
    return app().runUntil(isThrough, patience);
  }

 private:
  // Seconds for a battle or a round; more than twice the time limit, as slow motion takes longer.
  static constexpr float patience = 700;

  static inline int players = 0;
  std::shared_ptr<GameServer> game;
  std::unique_ptr<LocalServer> local;
  EndlessBattle crowd;
};

}  // namespace bench
