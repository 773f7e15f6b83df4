// Fights real battles against the real server, each with an account of its own.
#pragma once

#include "battle/setup/flow/stage_play_controller.h"
#include "core/base/mathfx.h"
#include "crowd.h"
#include "engine/scene/clock.h"
#include "modes/war_island/defence/defence_buff_card_select.h"
#include "modes/war_island/defence/defence_manager.h"
#include "net/login/test_login.h"
#include "net/requests/time_update.h"
#include "net/requests/war_island_requests.h"
#include "net/transport/nets.h"
#include "net/transport/req_key.h"
#include "rewards/result/result_ui_manager.h"
#include "server/game_server.h"
#include "server/local_server.h"
#include "server/prepared_accounts.h"

namespace bench {

inline bool showsResult() { return Crowd::hub().ResultUIManager->object().active(); }

// Any five, the toughest in front.
inline Preparation drawnParty(int rank, int tech) {
  return prepared::allHeroes() + prepared::heroesAt(rank, tech) + [](Account& account, const GameTables& tables) {
    std::vector<int> ids = tables.heroes;
    Mathfx::Shuffle(ids);
    ids.resize(LineupManager::MEMBEM_MAX);
    std::ranges::sort(ids, std::greater(), [&](int id) { return tables.units.named(id).hero_hp; });
    prepared::lineup(ids).applyTo(account, tables);
  };
}

class Fighter {
 public:
  Fighter(RunMode mode, const Path& folder) : crowd(LineupManager::MEMBEM_MAX, mode) {
    Crowd::restoreMap();
    game = std::make_shared<GameServer>(*folderSource((folders().content / "packages" / "tables").string()),
                                        folder / "server");
    game->allowsDeveloperLogin = true;
    server = std::make_unique<LocalServer>(LocalServer::partsOf(game), 0);
    UIDefine::GAME_SERVER_URL = server->address() + "/";
    UIDefine::SET_SERVER_URL("");
  }

  App& app() const { return *crowd.app; }
  const GameTables& tables() const { return game->tables; }

  struct Outcome {
    bool won;
    double seconds;  // as the player sits through it
  };
  // `progress` counts the parts from 1; the completed stage and its challenges follow.
  Outcome stage(int id, int progress, const Preparation& party) {
    logIn(party + prepared::stagesCompleted(id - 1) +
          [=](Account& account) { account.stage(id).stage_now = progress; });
    GameMaster::Instance()->SelectedStageID = id;
    GameMaster::Instance()->SceneToWorld(true);
    awaitBattle();
    const double start = gameClock().realTime;
    const auto hasWon = [] { return Crowd::hub().ResultWin->active(); };
    if (!app().runUntil([&] { return hasWon() || showsResult(); }, patience))
      throw std::runtime_error("a battle without end");
    const Outcome outcome{hasWon(), gameClock().realTime - start};
    app().runUntil(showsResult);
    return outcome;
  }

  // Whether it came to an end.
  bool raid(int boss, int grade, const Preparation& party) {
    logIn(party + [=](Account& account) {
      account.record_info.SummonID = boss;
      account.record_info.SummondRankList[boss] = grade - 1;
    });
    SummonInit::Request(grade, [](const SummonInit&) { GameMaster::Instance()->SceneToSummon(true); });
    awaitBattle();
    return app().runUntil(showsResult, patience);
  }

  void beginDefence(int bestRound, const Preparation& party) {
    logIn(party + [=](Account& account) { account.record_info.TotalDefenceRound = bestRound; });
    GameMaster::Instance()->SceneToDefence(true);
    awaitBattle();
  }
  // Up to the next one's first wave, or to the result.
  bool playRound(const std::function<void()>& eachFrame = {}) {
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
  static constexpr float patience = 700;  // seconds for a battle or a round; twice the time limit, for all slow motion

  void logIn(const Preparation& preparation) {
    const std::string nickname = format("Player{0}", ++players);
    (prepared::rich() + preparation).applyAt(*game, nickname);
    Nets::Reset();
    HttpAgent::INIT_TIME_CHECK();
    TimeUpdate::isLoginUpdateComplete = false;
    ReqKey::Request("bench", [&](const ReqKey&) { TestLogin::Request(nickname); });
    app().runUntil([] { return !findFirst<HttpAgent>(); });
  }
  void awaitBattle() {
    app().runUntil([] { return !GameMaster::Instance()->isLoadingComplete; });
    app().runUntil([] { return GameMaster::Instance()->isLoadingComplete; }, patience);
  }

  static inline int players = 0;
  std::shared_ptr<GameServer> game;
  std::unique_ptr<LocalServer> server;
  Crowd crowd;
};

}  // namespace bench
