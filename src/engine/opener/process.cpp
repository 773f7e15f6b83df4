#include "engine/opener/process.h"

#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/mman.h>
#include <sys/socket.h>
#include <sys/wait.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <csignal>
#include <cstring>
#include <ctime>
#include <filesystem>
#include <system_error>

#include "engine/base/budget.h"

namespace engine::opener {

namespace {

constexpr std::chrono::milliseconds betweenLooks(50);

// Of the time that a process is waited for, this share counts as work. On a busy machine honest ones wait as well.
constexpr double shareOfWaiting = 1 / 3.;

constexpr std::size_t keptMemory = 8 << 20;  // that is shared; more goes back to the system after its use

void demand(bool isDone, const char* what) {
  if (!isDone) throw std::system_error(errno, std::generic_category(), what);
}

std::pair<int, int> pairOfEnds() {
  int ends[2];
  demand(socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, ends) == 0, "no line to it");
  return {ends[0], ends[1]};
}

}  // namespace

Process::Line::Line() : Line(pairOfEnds()) {}

Process::Process(const std::string& name) : Process(name, Line(), Line()) {
  try {
    hear(budget::secondsForAPicture, {});
  } catch (const Ended&) {
    throw std::runtime_error("it ends at once");  // as where it can't be confined
  }
}

Process::Process(const std::string& name, Line line, Line life)
    : line_(std::move(line.ours)), life_(std::move(life.ours)), memory_(memfd_create("opener", MFD_CLOEXEC)) {
  demand(memory_.isOpen() && ftruncate(memory_.number(), budget::sharedMemory) == 0, "no memory to share");
  const std::string program = std::filesystem::read_symlink("/proc/self/exe").replace_filename(name);
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_adddup2(&files, line.its.number(), itsLine);
  posix_spawn_file_actions_adddup2(&files, memory_.number(), itsMemory);
  posix_spawn_file_actions_adddup2(&files, life.its.number(), itsLife);
  posix_spawn_file_actions_addclosefrom_np(&files, itsLife + 1);  // sockets that libraries leave open to all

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

Process::~Process() {
  kill(id_, SIGKILL);
  waitpid(id_, nullptr, 0);
}

// The system ends processes when it lacks memory, and players may.
bool Process::isGone() const {
  pollfd line{line_.number(), 0, 0};
  return poll(&line, 1, 0) > 0;
}

Reply Process::ask(const Request& request, std::string_view file, double seconds, const std::stop_token& stop) {
  if (file.size() > budget::file) throw std::runtime_error("no file may be so large");
  demand(pwrite(memory_.number(), file.data(), file.size(), 0) == ssize_t(file.size()), "no memory to share");
  send(line_.number(), &request, sizeof request, MSG_NOSIGNAL);
  const Reply reply = hear(seconds, stop);
  std::string problem(reply.problem, strnlen(reply.problem, sizeof reply.problem));
  std::ranges::replace_if(problem, [](char letter) { return letter < ' ' || letter > '~'; }, '?');
  return problem.empty() ? reply : throw std::runtime_error(problem);
}

void Process::take(void* to, std::size_t bytes) {
  isUsable_ = pread(memory_.number(), to, bytes, 0) == ssize_t(bytes);
  if (!isUsable_) throw std::runtime_error("only a part of it could be opened");
  if (bytes > keptMemory)
    fallocate(memory_.number(), FALLOC_FL_PUNCH_HOLE | FALLOC_FL_KEEP_SIZE, keptMemory, budget::sharedMemory);
}

// Looks are counted, not the clock: while the whole machine stands still, nobody waits.
Reply Process::hear(double seconds, const std::stop_token& stop) {
  isUsable_ = false;
  const double end = secondsTaken() + seconds;
  pollfd line{line_.number(), POLLIN, 0};
  while (poll(&line, 1, int(betweenLooks.count())) <= 0) {
    waited_ += std::chrono::duration<double>(betweenLooks).count();
    if (stop.stop_requested() || secondsTaken() > end) throw std::runtime_error("it takes too long to open");
  }
  Reply reply;
  if (recv(line_.number(), &reply, sizeof reply, 0) != sizeof reply) throw Ended();
  isUsable_ = true;
  return reply;
}

double Process::secondsWorked() const {
  clockid_t clock{};
  timespec worked{};
  if (clock_getcpuclockid(id_, &clock) == 0) clock_gettime(clock, &worked);
  return double(worked.tv_sec) + double(worked.tv_nsec) * 1e-9;
}

double Process::secondsTaken() const { return std::max(secondsWorked() - workedBefore_, waited_ * shareOfWaiting); }

double Process::taken() {
  const double seconds = secondsTaken();
  workedBefore_ = secondsWorked();
  waited_ = 0;
  return seconds;
}

}  // namespace engine::opener
