#include "engine/opener/opener.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <ctime>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <thread>
#include <utility>

#include "engine/audio/sound_file.h"
#include "engine/base/budget.h"
#include "engine/base/log.h"
#include "engine/draw/picture_file.h"
#include "engine/opener/process.h"

namespace engine::opener {

namespace {

constexpr std::size_t atFirst = 2;  // one for the frames, one for what is drawn ahead

// No frame waits for a sound, so only this share of its time counts.
constexpr double shareOfSounds = 0.1;

std::string program = "opener";
double patience = 1;

// Those that wait for work.
class Crew {
 public:
  void holdBack() { isHeldBack_ = true; }
  void prepare() {
    if (isHeldBack_) starter_ = std::jthread([this] { startFirst(); });
  }
  void add(Sender sender, std::unique_ptr<Process> process) {
    const std::scoped_lock lock(mutex_);
    idle_[std::size_t(sender)].push_back(std::move(process));
  }
  // None where the system lets none be started, and for ours while they are held back.
  std::unique_ptr<Process> next(Sender sender) {
    if (isMissing_ || (isHeldBack_ && sender == Sender::Us)) return nullptr;
    if (std::unique_ptr<Process> process = idle(sender)) return process;
    for (const bool isLast : {false, true}) {  // the system may end one as it starts
      try {
        return std::make_unique<Process>(program);
      } catch (const std::exception& problem) {
        if (isLast && !isMissing_.exchange(true))
          logWarning("No process can be started to open pictures and sounds, so only our own are: " +
                     std::string(problem.what()));
      }
    }
    return nullptr;
  }

 private:
  void startFirst() {
    try {
      for (std::size_t i = count(Sender::Us); i < atFirst; ++i) {
        add(Sender::Us, std::make_unique<Process>(program));
        isHeldBack_ = false;
      }
    } catch (const std::exception&) {
      // Who needs one starts it, and tells if it can't be.
    }
    isHeldBack_ = false;
  }

  std::size_t count(Sender sender) {
    const std::scoped_lock lock(mutex_);
    return idle_[std::size_t(sender)].size();
  }
  std::unique_ptr<Process> idle(Sender sender) {
    const std::scoped_lock lock(mutex_);
    std::vector<std::unique_ptr<Process>>& all = idle_[std::size_t(sender)];
    std::erase_if(all, [](const auto& process) { return process->isGone(); });
    if (all.empty()) return nullptr;
    std::unique_ptr<Process> process = std::move(all.back());
    all.pop_back();
    return process;
  }

  std::mutex mutex_;
  std::array<std::vector<std::unique_ptr<Process>>, 3> idle_;  // by whose files they have held
  std::atomic<bool> isHeldBack_ = false, isMissing_ = false;
  std::jthread starter_;  // last: it ends before the others go
};

Crew& crew() {
  static Crew all;
  return all;
}

// What strangers' pictures and sounds take. A part is forgotten as time goes by, for a player may stay for hours, and
// all of them are shown again and again.
class Account {
 public:
  void add(double seconds) {
    const std::scoped_lock lock(mutex_);
    const Time::time_point now = Time::now();
    const double passed = std::chrono::duration<double>(now - std::exchange(last_, now)).count();
    taken_ = std::max(taken_ - passed * budget::shareForAServer, 0.) + seconds;
    if (taken_ >= budget::secondsForAServer * patience && !isClosed_.exchange(true))
      logWarning("This server's pictures and sounds take too long: none of the others is opened");
  }
  void close() { isClosed_ = true; }
  bool isClosed() const { return isClosed_; }

 private:
  using Time = std::chrono::steady_clock;

  std::mutex mutex_;
  Time::time_point last_ = Time::now();
  double taken_ = 0;  // seconds
  std::atomic<bool> isClosed_ = false;
} strangers;

double secondsOfThread() {
  timespec worked{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &worked);
  return double(worked.tv_sec) + double(worked.tv_nsec) * 1e-9;
}

// A process for one file.
class Loan {
 public:
  Loan(Sender sender, Request::Kind kind) : sender_(sender), kind_(kind), process_(crew().next(sender)) {}
  ~Loan() {
    if (!process_) return;
    const double seconds = process_->taken();
    if (sender_ == Sender::Stranger) strangers.add(seconds * (kind_ == Request::Sound ? shareOfSounds : 1));
    if (process_->isUsable()) crew().add(sender_, std::move(process_));
  }
  Loan(const Loan&) = delete;

  explicit operator bool() const { return bool(process_); }
  Process* operator->() const { return process_.get(); }

 private:
  const Sender sender_;
  const Request::Kind kind_;
  std::unique_ptr<Process> process_;
};

double secondsFor(Sender sender, Request::Kind kind) {
  const double seconds = kind == Request::Sound ? budget::secondsForASound : budget::secondsForAPicture;
  return sender == Sender::Stranger ? seconds * patience : seconds;
}

// Calls `take` with the process and its reply. False when there is none, and the file one of ours: it may be opened
// within this program.
template <class Take>
bool openElsewhere(const Request& request, std::string_view file, const std::stop_token& stop, Take take) {
  const Sender sender = SentBy::now();
  const bool isStrangers = sender == Sender::Stranger;
  if (isStrangers && hasGivenUp()) throw GivenUp();
  for (int attempt = 1;; ++attempt) {
    const Loan process(sender, request.kind);
    if (!process) break;
    try {
      take(*process.operator->(), process->ask(request, file, secondsFor(sender, request.kind), stop));
      return true;
    } catch (const Ended&) {
      if (isStrangers || attempt == 2) throw;  // the system may have ended it, which is not our file's fault
    }
  }
  if (sender == Sender::Us) return false;
  if (isStrangers) strangers.close();
  throw GivenUp();
}

}  // namespace

void holdBack() { crew().holdBack(); }
void begin() { crew().prepare(); }

void openPicture(std::string_view file, int width, int height, const std::function<std::uint32_t*(int, int)>& roomFor) {
  const auto take = [&](Process& process, const Reply& reply) {
    const auto fits = [](int side, int asked) { return side >= 1 && side <= asked + 1; };  // rounded up at times
    if (!fits(reply.width, width) || !fits(reply.height, height)) throw std::runtime_error("it has another size");
    process.take(roomFor(reply.width, reply.height),
                 std::size_t(reply.width) * std::size_t(reply.height) * sizeof(std::uint32_t));
  };
  if (!openElsewhere({Request::Picture, std::uint32_t(file.size()), width, height}, file, {}, take))
    readPicture(file, width, height, roomFor);
}

std::vector<std::int16_t> openSound(std::string_view file, const std::stop_token& stop) {
  std::vector<std::int16_t> samples;
  const auto take = [&samples](Process& process, const Reply& reply) {
    constexpr std::size_t ofBothEars = 2 * sizeof samples[0];
    samples.resize(2 * (std::min<std::size_t>(reply.bytes, budget::sharedMemory) / ofBothEars));
    process.take(samples.data(), samples.size() * sizeof samples[0]);
  };
  const bool isOpen = openElsewhere({Request::Sound, std::uint32_t(file.size())}, file, stop, take);
  return isOpen ? samples : readSound(file);
}

WorkFor::WorkFor(Sender sender) : sentBy_(sender), begin_(secondsOfThread()) {}
WorkFor::~WorkFor() {
  if (SentBy::now() == Sender::Stranger) strangers.add(secondsOfThread() - begin_);
}

bool hasGivenUp() { return strangers.isClosed(); }

void replace(std::string standIn, double share) {
  program = std::move(standIn);
  patience = share;
}

}  // namespace engine::opener
