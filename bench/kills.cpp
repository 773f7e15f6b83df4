// Kills the client, and its server with it, again and again during random input. Each next start must succeed, and what
// the server has confirmed must still be there. The arguments are how many kills, and the seed.
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "bench.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/data/json.h"
#include "engine/scene/clock.h"
#include "server/account.h"
#include "server/dice.h"
#include "server/game_server.h"
#include "server/local_server.h"
#include "tour/random_input.h"

using namespace engine;

namespace {

constexpr int longestStart = 120;         // seconds, on a busy machine
constexpr int longestLife = 5000;         // milliseconds of play from the lobby on, before the next kill
constexpr int longestStartToKill = 2500;  // milliseconds; some clients are killed while they start

Preparation grown() {
  return prepared::rich() + prepared::allHeroes() + prepared::heroesAt(30, 30) + prepared::stagesCompleted(12) +
         prepared::stocked(3);
}

// Plays until the process is killed.
[[noreturn]] void play(const Path& folder, std::uint64_t seed) {
  setWallClock(TourDriver::firstNoon);
  folders().data = folder / "data";
  folders().cache = folder / "cache";
  std::ofstream faults(folder / "faults", std::ios::app);
  addLogListener([&](std::string_view text, std::string_view where, LogLevel level) {
    if (level != LogLevel::Log) faults << text << " (" << where << ")" << std::endl;
  });

  const std::shared_ptr<GameServer> game = LocalServer::gameFor(folders().offered);
  // The account after the last reply. The file doesn't exist while a request is handled.
  const Path confirmed = folder / "confirmed";
  const auto account = [&] {
    const Account* const kept = game->accounts.find(TourDriver::nickname());
    return kept ? toJson(*kept) : "";
  };
  if (const auto before = readFile(confirmed); before && *before != account())
    faults << "confirmed was " << *before << ", and there is " << account() << std::endl;
  std::vector<LocalServer::Part> parts = LocalServer::everything(folders().offered, game);
  for (LocalServer::Part& part : parts) {
    part.answer = [&, answer = part.answer](const HttpServer::Request& request) {
      deleteFile(confirmed);
      const HttpServer::Response response = answer(request);
      writeFile(confirmed, account());
      return response;
    };
  }
  const LocalServer server(std::move(parts));
  server.useForClient();

  App app({.mode = RunMode::Offscreen});
  TourDriver player(app, *game, "eng");
  // Conquests are left out: they change accounts between requests, and so after `confirmed` was written.
  RandomInput random(player, seed, {"Conquest", "ResetButton"});
  if (fileExists(folder / "known")) {
    player.openScene("GameStart");
  } else {
    player.arriveAmidPopups(grown());
    writeFile(folder / "known", "");
  }
  for (int steps = 1;; steps = 200) {
    if (random.play(steps))
      writeFile(folder / "home", "");
    else
      faults << "no way home:\n" << random.report() << std::endl;
  }
}

// A child process, which is killed when its parent ends for any reason.
class Program {
 public:
  explicit Program(const std::vector<std::string>& arguments) : id_(fork()) {
    if (id_ != 0) return;
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    if (getppid() != parent_) _exit(0);  // the parent has ended already
    std::vector<char*> words;
    for (const std::string& argument : arguments) words.push_back(const_cast<char*>(argument.c_str()));
    words.push_back(nullptr);
    execv("/proc/self/exe", words.data());
    _exit(127);
  }
  ~Program() {
    ::kill(id_, SIGKILL);
    waitpid(id_, nullptr, 0);
  }
  Program(const Program&) = delete;

  bool isRunning() const { return waitpid(id_, nullptr, WNOHANG) == 0; }

 private:
  const pid_t parent_ = getpid(), id_;
};

bool appears(const Path& file, const Program& program) {
  const bench::Stopwatch watch;
  while (!fileExists(file)) {
    if (watch.milliseconds() > longestStart * 1000 || !program.isRunning()) return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  return true;
}

int killAll(int kills, std::uint64_t seed) {
  const Path folder = std::filesystem::temp_directory_path() / ("bench-kills-" + std::to_string(getpid()));
  std::filesystem::create_directories(folder);
  Dice dice(seed);
  int failedStarts = 0;
  for (int killed = 0; killed <= kills; ++killed) {
    deleteFile(folder / "home");
    const Program client({"client", folder, std::to_string(seed + std::uint64_t(killed))});
    if (killed > 0 && killed < kills && dice.chance(25)) {
      std::this_thread::sleep_for(std::chrono::milliseconds(dice.between(0, longestStartToKill)));
    } else if (appears(folder / "home", client)) {
      std::this_thread::sleep_for(std::chrono::milliseconds(dice.between(0, longestLife)));
    } else {
      ++failedStarts;
      std::fprintf(stderr, "the start after kill %d fails\n", killed);
    }
  }

  const std::string faults = readFile(folder / "faults").value_or("");
  std::fputs(faults.c_str(), stderr);
  bench::figure("road.kills", kills, "kills", (">=" + std::to_string(kills)).c_str());
  bench::figure("road.failed_starts_after_kills", failedStarts, "starts", "<=0");
  bench::figure("road.faults_after_kills", double(std::ranges::count(faults, '\n')), "lines", "<=0");
  std::filesystem::remove_all(folder);
  return 0;
}

}  // namespace

int main(int count, char** arguments) {
  if (arguments[0] == std::string("client")) play(arguments[1], std::stoull(arguments[2]));
  return killAll(count > 1 ? std::atoi(arguments[1]) : 200, count > 2 ? std::stoull(arguments[2]) : 1);
}
