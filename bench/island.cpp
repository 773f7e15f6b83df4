// Raids and defences of drawn parties against the real server: every one must come to an end. Then a whole run of the
// defence, for what its fullest round costs to draw and whether it gathers memory.

#include <filesystem>

#include "battle/setup/flow/stage_play_controller.h"
#include "bench.h"
#include "core/base/mathfx.h"
#include "crowd.h"
#include "data/player/user_record.h"
#include "engine/data/draw_ahead.h"
#include "engine/draw/screen.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "frames.h"
#include "modes/war_island/defence/defence_buff_card_select.h"
#include "modes/war_island/defence/defence_manager.h"
#include "modes/war_island/summon/summon_script.h"
#include "net/login/test_login.h"
#include "net/requests/time_update.h"
#include "net/requests/war_island_requests.h"
#include "net/transport/nets.h"
#include "net/transport/req_key.h"
#include "rewards/result/result_ui_manager.h"
#include "server/game_server.h"
#include "server/local_server.h"
#include "server/prepared_accounts.h"

using namespace engine;

namespace {

const Path folder = std::filesystem::temp_directory_path() / "bench-island";
constexpr float patience = 700;  // seconds for a raid or a round; twice the time limit, for all slow motion
constexpr int fullestRound = 16, lastRound = 20;

DefenceManager& run() { return *DefenceManager::Instance(); }
bool showsResult() { return bench::Crowd::hub().ResultUIManager->object().active(); }

Preparation drawnParty(int rank) {
  return prepared::allHeroes() + prepared::heroesAt(rank, rank / 2) + [](Account& account, const GameTables& tables) {
    std::vector<int> ids = tables.heroes;
    Mathfx::Shuffle(ids);
    ids.resize(LineupManager::MEMBEM_MAX);
    prepared::lineup(ids).applyTo(account, tables);
  };
}

class Island {
 public:
  explicit Island(RunMode mode) : crowd(LineupManager::MEMBEM_MAX, mode) {
    game = std::make_shared<GameServer>(*folderSource((folders().content / "packages" / "tables").string()),
                                        folder / "server");
    game->allowsDeveloperLogin = true;
    server = std::make_unique<LocalServer>(LocalServer::partsOf(game), 0);
    UIDefine::GAME_SERVER_URL = server->address() + "/";
    UIDefine::SET_SERVER_URL("");
  }

  App& app() const { return *crowd.app; }

  bool raid(int boss, int grade, int rank) {
    logIn(drawnParty(rank) + [=](Account& account) {
      account.record_info.SummonID = boss;
      account.record_info.SummondRankList[boss] = grade - 1;
    });
    SummonInit::Request(grade, [](const SummonInit&) { GameMaster::Instance()->SceneToSummon(true); });
    awaitBattle();
    return app().runUntil(showsResult, patience);
  }

  void beginDefence(int bestRound, int rank) {
    logIn(drawnParty(rank) + [=](Account& account) { account.record_info.TotalDefenceRound = bestRound; });
    GameMaster::Instance()->SceneToDefence(true);
    awaitBattle();
  }
  // Up to the next one's first wave, or to the result.
  bool playRound(const std::function<void()>& eachFrame = {}) {
    const int round = run().round;
    bool isChoosing = false;
    const auto isThrough = [&] {
      if (eachFrame) eachFrame();
      if (run().isRoundSetting && run().isMonsterLoadingComplete && !std::exchange(isChoosing, true))
        run().warDefenceBuffSelect->StartSelectRandomCard();
      return run().round != round || showsResult();
    };
    return app().runUntil(isThrough, patience);
  }

 private:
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
  bench::Crowd crowd;
};

// Parties are about as strong as what they meet.
void playDrawn(int count) {
  Island island(RunMode::Headless);
  const std::vector<int> bosses = SummonScript::GET_KEY_ALL();
  int endless = 0, won = 0, rounds = 0;
  for (int i = 0; i < count; ++i) {
    const int grade = randomInt(1, 4);
    endless += !island.raid(bosses[std::size_t(i) % bosses.size()], grade, 20 * grade);
    won += UserRecord::Instance()->GetSummonCoreHP() == 0;

    const int best = 5 * randomInt(0, 4);
    island.beginDefence(best, 5 + best);
    while (!showsResult() && island.playRound()) continue;
    endless += !showsResult();
    rounds += UserRecord::Instance()->TotalDefenceRound - best;
  }
  bench::figure("battle.island_without_end", endless, "battles", "<=0");
  bench::figure("battle.raids_won_at_once", 100.0 * won / count, "%", "<=80");
  bench::figure("battle.defence_rounds_held", double(rounds) / count, "a run", ">=3");
}

void playWholeRun() {
  Island island(RunMode::Offscreen);
  std::vector<double> frames;
  std::optional<bench::ThreadWatch> watch;
  const auto draw = [&] {
    const bool isMeasured = run().round == fullestRound && !run().isRoundTimePause;
    if (isMeasured || gameClock().frame % 60 == 0) screen().picture();  // pictures take their memory when drawn
    if (isMeasured && watch) frames.push_back(watch->milliseconds());
    watch.emplace();
  };
  double afterFive = 0;
  island.beginDefence(0, 90);
  while (!showsResult() && island.playRound(draw))
    if (run().round == 6) afterFive = bench::megabytesHeld();
  if (run().lastClearRound != lastRound) throw std::runtime_error("the party has fallen");

  bench::figure("battle.defence_frame", bench::FrameTimes(frames).median(), "ms", "<=8");
  bench::figure("battle.defence_memory", bench::megabytesHeld() / afterFive, "x of round 5", "<=1.1");
}

}  // namespace

int main(int count, char** arguments) {
  engine::setDrawingAhead(true);  // as in a window
  std::filesystem::remove_all(folder);
  folders().data = folder;
  playDrawn(count > 1 ? std::atoi(arguments[1]) : 30);
  playWholeRun();
  std::filesystem::remove_all(folder);
}
