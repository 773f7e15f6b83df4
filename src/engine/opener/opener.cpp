#include "engine/opener/opener.h"

#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/mman.h>
#include <sys/socket.h>
#include <sys/wait.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cerrno>
#include <chrono>
#include <csignal>
#include <cstring>
#include <ctime>
#include <filesystem>
#include <future>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <string>
#include <system_error>

#include "engine/audio/sound_file.h"
#include "engine/base/budget.h"
#include "engine/base/descriptor.h"
#include "engine/base/log.h"
#include "engine/draw/picture_file.h"
#include "engine/opener/request.h"

namespace engine::opener {

namespace {

using Time = std::chrono::steady_clock;

// The system ends a process that uses up its time. One that sleeps uses none, and one that a file has taken over may
// have more: these are ended from here.
constexpr std::chrono::seconds longestSleep(20);
constexpr double mostSeconds = 2 * budget::secondsForASound;
constexpr std::chrono::milliseconds betweenLooks(50);

constexpr std::size_t keptMemory = 8 << 20;  // that is shared; more goes back to the system after its use

constexpr std::size_t atFirst = 2;  // one for the frames, one for what is drawn ahead

constexpr const char* takesTooLong = "it takes too long to open";

void demand(bool isDone, const char* what) {
  if (!isDone) throw std::system_error(errno, std::generic_category(), what);
}

class Process {
 public:
  Process() : Process(pairOfEnds()) {}
  ~Process() {
    kill(id_, SIGKILL);
    waitpid(id_, nullptr, 0);
  }
  Process(const Process&) = delete;

  bool isBroken() const { return isBroken_; }
  bool isTakenOver() const { return isTakenOver_; }  // by a file: it didn't end at its time
  // The system ends processes when it lacks memory, and players may.
  bool isGone() const {
    pollfd line{line_.number(), 0, 0};
    return poll(&line, 1, 0) > 0;
  }

  void awaitReady() {
    if (!std::exchange(isReady_, true)) hear({});
  }

  // These throw what is wrong with the file.
  Reply ask(const Request& request, std::string_view file, const std::stop_token& stop) {
    if (file.size() > budget::file) throw std::runtime_error("no file may be so large");
    demand(pwrite(memory_.number(), file.data(), file.size(), 0) == ssize_t(file.size()), "no memory to share");
    send(line_.number(), &request, sizeof request, MSG_NOSIGNAL);
    const Reply reply = hear(stop);
    std::string problem(reply.problem, strnlen(reply.problem, sizeof reply.problem));
    std::ranges::replace_if(problem, [](char letter) { return letter < ' ' || letter > '~'; }, '?');
    return problem.empty() ? reply : throw std::runtime_error(problem);
  }
  void take(void* to, std::size_t bytes) {
    isBroken_ = pread(memory_.number(), to, bytes, 0) != ssize_t(bytes);
    if (isBroken_) throw std::runtime_error("only a part of it could be opened");
    if (bytes > keptMemory)
      fallocate(memory_.number(), FALLOC_FL_PUNCH_HOLE | FALLOC_FL_KEEP_SIZE, keptMemory, budget::sharedMemory);
  }

 private:
  static std::array<int, 2> pairOfEnds() {
    std::array<int, 2> ends{};
    demand(socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, ends.data()) == 0, "no line to it");
    return ends;
  }

  explicit Process(const std::array<int, 2>& ends) : line_(ends[0]), memory_(memfd_create("opener", MFD_CLOEXEC)) {
    const Descriptor itsEnd(ends[1]);
    demand(memory_.isOpen() && ftruncate(memory_.number(), budget::sharedMemory) == 0, "no memory to share");
    const std::string program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("opener");
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_adddup2(&files, itsEnd.number(), itsLine);
    posix_spawn_file_actions_adddup2(&files, memory_.number(), itsMemory);
    posix_spawn_file_actions_addopen(&files, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
    posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);  // sockets that libraries leave open to all

    // What a terminal sends to all that it has started is for the client alone.
    posix_spawnattr_t manner;
    posix_spawnattr_init(&manner);
    posix_spawnattr_setflags(&manner, POSIX_SPAWN_SETPGROUP | POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETSIGDEF);
    sigset_t signals;
    sigemptyset(&signals);
    posix_spawnattr_setsigmask(&manner, &signals);
    sigfillset(&signals);
    posix_spawnattr_setsigdefault(&manner, &signals);

    char* const words[] = {const_cast<char*>(program.c_str()), nullptr};
    errno = posix_spawn(&id_, program.c_str(), &files, &manner, words, environ);
    posix_spawnattr_destroy(&manner);
    posix_spawn_file_actions_destroy(&files);
    demand(errno == 0, program.c_str());
  }

  Reply hear(const std::stop_token& stop) {
    isBroken_ = true;
    const double begin = secondsWorked();
    double worked = begin;
    Time::time_point awake = Time::now();
    pollfd line{line_.number(), POLLIN, 0};
    while (poll(&line, 1, int(betweenLooks.count())) <= 0) {
      const double before = std::exchange(worked, secondsWorked());
      if (worked != before) awake = Time::now();
      isTakenOver_ = worked - begin > mostSeconds || Time::now() - awake > longestSleep;
      if (stop.stop_requested() || isTakenOver_) throw std::runtime_error(takesTooLong);
    }
    Reply reply;
    if (recv(line_.number(), &reply, sizeof reply, 0) != sizeof reply) throw std::runtime_error(lastWords());
    isBroken_ = false;
    return reply;
  }

  double secondsWorked() const {
    clockid_t clock{};
    timespec worked{};
    if (clock_getcpuclockid(id_, &clock) == 0) clock_gettime(clock, &worked);
    return double(worked.tv_sec) + double(worked.tv_nsec) * 1e-9;
  }

  // It has closed the line, which is as good as its end.
  const char* lastWords() const {
    kill(id_, SIGKILL);
    siginfo_t end{};
    waitid(P_PID, id_t(id_), &end, WEXITED | WNOWAIT);
    return end.si_status == SIGPROF ? takesTooLong : "it breaks what opens it";
  }

  const Descriptor line_, memory_;
  pid_t id_ = 0;
  bool isReady_ = false, isBroken_ = false, isTakenOver_ = false;
};

// Those that wait for work.
class Crew {
 public:
  void add(std::unique_ptr<Process> process) {
    const std::scoped_lock lock(mutex_);
    idle_.push_back(std::move(process));
  }
  // Starting one takes a while, which only who needs it waits for.
  void prepare() {
    const std::scoped_lock lock(mutex_);
    while (coming_.size() < atFirst)
      coming_.push_back(std::async(std::launch::async, [] { return std::make_unique<Process>(); }));
  }
  // None where the system lets none be started.
  std::unique_ptr<Process> next() {
    for (const bool isLast : {false, true}) {  // the system may end one as it starts
      if (isMissing_) return nullptr;
      try {
        std::unique_ptr<Process> process = idle();
        if (!process) process = coming();
        if (!process) process = std::make_unique<Process>();
        process->awaitReady();
        return process;
      } catch (const std::exception& problem) {
        if (isLast && !isMissing_.exchange(true))
          logWarning("No process can be started to open pictures and sounds, so only our own are: " +
                     std::string(problem.what()));
      }
    }
    return nullptr;
  }

 private:
  std::unique_ptr<Process> idle() {
    const std::scoped_lock lock(mutex_);
    std::erase_if(idle_, [](const auto& process) { return process->isGone(); });
    if (idle_.empty()) return nullptr;
    std::unique_ptr<Process> process = std::move(idle_.back());
    idle_.pop_back();
    return process;
  }
  std::unique_ptr<Process> coming() {
    std::unique_lock lock(mutex_);
    if (coming_.empty()) return nullptr;
    std::future<std::unique_ptr<Process>> next = std::move(coming_.back());
    coming_.pop_back();
    lock.unlock();
    try {
      std::unique_ptr<Process> process = next.get();
      if (!process->isGone()) return process;
    } catch (const std::exception&) {
      // Another one may start, and tells if it can't.
    }
    return nullptr;
  }

  std::mutex mutex_;
  std::vector<std::unique_ptr<Process>> idle_;
  std::vector<std::future<std::unique_ptr<Process>>> coming_;
  std::atomic<bool> isMissing_ = false;
};

Crew& crew() {
  static Crew all;
  return all;
}

std::atomic<double> lost = 0;  // seconds that strangers' files have taken in vain

void lose(double seconds) {
  const double before = lost.fetch_add(seconds);
  if (before < budget::lostSeconds && before + seconds >= budget::lostSeconds)
    logWarning("Too many of this server's pictures and sounds have failed: none of the others is opened");
}

double secondsFor(Request::Kind kind) {
  constexpr double least = 0.1;  // far more than honest pictures take
  if (kind == Request::Sound) return budget::secondsForASound;
  return SentBy::now() == Sender::Us ? budget::secondsForAPicture : std::max((budget::lostSeconds - lost) / 2, least);
}

// One file on its way.
class Opening {
 public:
  explicit Opening(Request::Kind kind) : kind_(kind) {
    if (isStrangers_ && hasGivenUp()) throw GivenUp();
    process_ = crew().next();
    if (process_ || !isStrangers_) return;
    lost = budget::lostSeconds;
    throw GivenUp();
  }
  ~Opening() {
    if (isStrangers_ && !isDone_) {
      const double waited = std::chrono::duration<double>(Time::now() - begin_).count();
      const bool isHostile = process_ && process_->isTakenOver();
      lose(isHostile ? budget::lostSeconds : std::min(waited, seconds_) * (kind_ == Request::Sound ? 0.1 : 1));
    }
    if (process_ && !process_->isBroken()) crew().add(std::move(process_));
  }
  Opening(const Opening&) = delete;

  // None when this process shall do it.
  Process* process() const { return process_.get(); }
  Reply ask(std::string_view file, int width, int height, const std::stop_token& stop) {
    return process_->ask({kind_, std::uint32_t(file.size()), seconds_, width, height}, file, stop);
  }
  void take(void* to, std::size_t bytes) {
    process_->take(to, bytes);
    isDone_ = true;
  }

 private:
  const Request::Kind kind_;
  const bool isStrangers_ = SentBy::now() == Sender::Stranger;
  const double seconds_ = secondsFor(kind_);
  const Time::time_point begin_ = Time::now();
  std::unique_ptr<Process> process_;
  bool isDone_ = false;
};

}  // namespace

void begin() {
  try {
    crew().prepare();
  } catch (const std::exception&) {
    // Who needs one starts it, and tells if it can't be.
  }
}

void openPicture(std::string_view file, int width, int height, const std::function<std::uint32_t*(int, int)>& roomFor) {
  Opening opening(Request::Picture);
  if (!opening.process()) return readPicture(file, width, height, roomFor);
  const Reply reply = opening.ask(file, width, height, {});
  const std::int64_t pixels = std::int64_t(reply.width) * reply.height;
  if (reply.width < 1 || reply.height < 1 || pixels > std::int64_t(budget::pixels))
    throw std::runtime_error("it is too large");
  opening.take(roomFor(reply.width, reply.height), std::size_t(pixels) * sizeof(std::uint32_t));
}

std::vector<std::int16_t> openSound(std::string_view file, const std::stop_token& stop) {
  Opening opening(Request::Sound);
  if (!opening.process()) return readSound(file);
  const Reply reply = opening.ask(file, 0, 0, stop);
  std::vector<std::int16_t> samples(std::min<std::size_t>(reply.bytes, budget::sharedMemory) / sizeof(std::int16_t));
  opening.take(samples.data(), samples.size() * sizeof(std::int16_t));
  return samples;
}

bool hasGivenUp() { return lost >= budget::lostSeconds; }

}  // namespace engine::opener
