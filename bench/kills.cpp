// The hand plays against a server of its own, and now the client is killed, now the server, now both. Each next start
// must succeed, and what the server has confirmed must still be there. The arguments are how many kills, and the seed.
#include <fcntl.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>
#include <thread>

#include "bench.h"
#include "core/base/deployment.h"
#include "core/base/setting_manager.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/scene/world.h"
#include "engine/ui/press.h"
#include "server/database_connection.h"
#include "server/dice.h"
#include "server/game_server.h"
#include "server/local_server.h"
#include "tools/tour/hand.h"

using namespace engine;

namespace {

constexpr int longestStart = 120;         // seconds, on a busy machine
constexpr int longestLife = 5000;         // milliseconds in the lobby, before the next kill
constexpr int longestStartToKill = 2500;  // milliseconds, of a client that doesn't get so far

// Lines that outlive whoever has written them.
class Journal {
 public:
  explicit Journal(Path path) : path_(std::move(path)) {}

  void write(const std::string& line) const {
    const int file = open(path_.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
    const std::string text = line + "\n";
    if (file < 0 || ::write(file, text.data(), text.size()) != ssize_t(text.size()))
      throw std::runtime_error("the journal can't be written");
    close(file);
  }
  std::string all() const { return readFile(path_).value_or(""); }
  // Whoever is killed while writing leaves a part of a line, to which the next one is joined.
  std::string last() const {
    const std::string text = all();
    const std::size_t end = text.rfind('\n');
    if (end == text.npos || end + 1 < text.size()) return "";
    const std::size_t before = end == 0 ? text.npos : text.rfind('\n', end - 1);
    return text.substr(before + 1, end - before - 1);
  }

 private:
  const Path path_;
};

// The server.

constexpr const char* busy = "busy";

// One line: each record with its hash.
std::string digestOf(const Path& file) {
  if (!fileExists(file)) return "";
  const Connection kept = openDatabase(file);
  std::string all;
  for (const std::string& table : tablesIn(kept.get())) {
    if (table == "clan_chats") continue;  // comes over a socket, between the answers
    const Statement rows(kept.get(), "SELECT key, record FROM " + table);
    while (rows.step()) all += format("{0}/{1}={2} ", table, rows.text(0), contentHash(rows.text(1)));
  }
  return all;
}

int serve(const Path& folder, int port) {
  folders().data = folder;
  const Path data = folder / "server" / "accounts.sqlite";
  const Journal confirmed(folder / "confirmed"), faults(folder / "faults");
  addLogListener([&](std::string_view text, std::string_view where, LogLevel level) {
    if (level != LogLevel::Log) faults.write(format("server: {0} ({1})", text, where));
  });
  const std::string last = confirmed.last();
  if (!last.empty() && !last.ends_with(busy) && last != digestOf(data))
    faults.write("confirmed was " + last + "\nand there is " + digestOf(data));

  deployment().developerLogin = true;
  std::vector<LocalServer::Part> parts = LocalServer::everything(folders().offered);
  for (LocalServer::Part& part : parts) {
    part.answer = [&, answer = part.answer](const HttpServer::Request& request) {
      confirmed.write(busy);
      const HttpServer::Response response = answer(request);
      confirmed.write(digestOf(data));
      return response;
    };
  }
  const LocalServer server(std::move(parts), port);
  if (port != 0 && server.port() != port) faults.write("the server's port is taken");
  writeFile(folder / "port", std::to_string(server.port()));
  for (;;) pause();
}

// The client.

// What it says of a server that has just been killed.
bool isOfTheKill(std::string_view text) {
  constexpr std::string_view signs[] = {"connect",      "End of file",     "end of stream", "Empty reply",
                                        "Recv failure", "transfer closed", "Connection"};
  return std::ranges::any_of(signs, [&](std::string_view sign) { return text.find(sign) != text.npos; });
}

Preparation grown() {
  return prepared::rich() + prepared::allHeroes() + prepared::heroesAt(30, 30) + prepared::stagesCompleted(12) +
         prepared::stocked(3);
}

int playAsClient(const Path& folder, int port, std::uint64_t seed) {
  const Journal faults(folder / "faults");
  bool isServerAway = false;  // each try fails at once then, and they are soon used up
  addLogListener([&](std::string_view text, std::string_view where, LogLevel level) {
    isServerAway |= text.find("Failed to connect") != text.npos;
    if (level != LogLevel::Log && !isOfTheKill(text)) faults.write(format("client: {0} ({1})", text, where));
  });
  folders().data = folder / "client";
  folders().cache = folder / "cache";
  deployment().patchServer = format("http://127.0.0.1:{0}", port);
  App app({.mode = RunMode::Offscreen});
  Traveller player(app, nullptr, "eng", folder);
  player.mayOutrunServer = true;
  // The stakes of a conquest travel over a socket, outside the journal.
  Hand hand(player, seed, {"Conquest", "ResetButton"});
  if (fileExists(folder / "known")) {
    player.openScene("GameStart");
  } else {
    player.arriveAmidPopups(grown());
    writeFile(folder / "known", "");
  }
  for (int steps = 1;; steps = 200) {
    if (hand.play(steps))
      writeFile(folder / "home", "");
    else if (!std::exchange(isServerAway, false))
      faults.write("no way home:\n" + hand.report());
  }
}

// The killer.

// It ends with the killer, however that ends.
class Program {
 public:
  explicit Program(const std::vector<std::string>& arguments) : id_(fork()) {
    if (id_ != 0) return;
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    if (getppid() != killer_) _exit(0);  // it has ended already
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
  const pid_t killer_ = getpid(), id_;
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
  std::optional<Program> server, client;
  std::string port = "0";
  int failedStarts = 0, killed = 0;
  const auto start = [&] {
    if (!server) {
      deleteFile(folder / "port");
      server.emplace(std::vector<std::string>{"server", folder, port});
      if (!appears(folder / "port", *server)) return false;
      port = readFile(folder / "port").value_or("");
    }
    if (client) return true;
    deleteFile(folder / "home");
    client.emplace(std::vector<std::string>{"client", folder, port, std::to_string(seed + std::uint64_t(killed))});
    if (killed > 0 && dice.chance(25)) {
      std::this_thread::sleep_for(std::chrono::milliseconds(dice.between(0, longestStartToKill)));
      return true;
    }
    return appears(folder / "home", *client);
  };
  for (; killed < kills; ++killed) {
    if (!start()) {
      ++failedStarts;
      std::fprintf(stderr, "the start after kill %d fails\n", killed);
      server.reset(), client.reset();
      continue;
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(dice.between(0, longestLife)));
    const int victim = dice.between(0, 2);
    if (victim != 0) server.reset();
    if (victim != 1) client.reset();
  }
  client.reset();
  failedStarts += !start();
  client.reset(), server.reset();

  const std::string faults = Journal(folder / "faults").all();
  std::fputs(faults.c_str(), stderr);
  bench::figure("road.kills", killed, "kills", (">=" + std::to_string(kills)).c_str());
  bench::figure("road.failed_starts_after_kills", failedStarts, "starts", "<=0");
  bench::figure("road.faults_after_kills", double(std::ranges::count(faults, '\n')), "lines", "<=0");
  std::filesystem::remove_all(folder);
  return 0;
}

}  // namespace

int main(int count, char** arguments) {
  const std::string role = arguments[0];
  if (role == "server") return serve(arguments[1], std::stoi(arguments[2]));
  if (role == "client") return playAsClient(arguments[1], std::stoi(arguments[2]), std::stoull(arguments[3]));
  return killAll(count > 1 ? std::atoi(arguments[1]) : 200, count > 2 ? std::stoull(arguments[2]) : 1);
}
