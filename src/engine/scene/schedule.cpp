#include "engine/scene/schedule.h"

#include <algorithm>
#include <deque>
#include <queue>
#include <unordered_map>

#include "engine/base/log.h"
#include "engine/scene/clock.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"

namespace engine {

namespace {

// Tolerance in seconds, because sums of frame times miss round numbers by rounding errors.
constexpr double timeTolerance = 1e-5;

std::string nameOf(const Ref<Component>& owner) { return owner ? owner->info().name : "a component that is gone"; }

}  // namespace

// A started sequence with the nested sequences that it awaits. Runs are reused and never freed, so handles stay valid.
struct detail::SequenceRun {
  std::uint64_t id = 0;  // 0: unused
  Sequence root;
  Sequence::Handle leaf;  // the innermost sequence, which waits
  Ref<Component> owner;
  bool over = false;      // stopped; ends after the current step
  bool running = false;   // inside a step
  bool awaited = false;   // another sequence waits for its end
  std::size_t place = 0;  // index in `waits`

  // The condition or sequence that it waits for. Other waits are described in `waits`.
  bool (*test)(void*) = nullptr;
  void* state = nullptr;
  SequenceHandle joined;

  static void count(Component& owner, int change) { owner.sequences_ += change; }
  static int countOf(const Component& owner) { return owner.sequences_; }
};

namespace {

using detail::SequenceRun;
using detail::WaitKind;

// State of a waiting run. Checked every frame in the order of starting, so it is kept small.
struct Waiting {
  SequenceRun* run;
  double due;
  std::uint64_t since;  // the frame in which the wait began
  WaitKind kind;
};

std::vector<Waiting> waits;
std::deque<SequenceRun> runs;
std::vector<SequenceRun*> freeRuns;
std::uint64_t lastId = 0;
int physicsWaits = 0;

void write(SequenceRun& run, WaitKind kind, double due) {
  Waiting& wait = waits[run.place];
  physicsWaits += (kind == WaitKind::PhysicsStep) - (wait.kind == WaitKind::PhysicsStep);
  wait.kind = kind;
  wait.due = due;
  wait.since = gameClock().frame;
}

void release(SequenceRun& run) {
  if (Component* const owner = run.owner.get()) SequenceRun::count(*owner, -1);
  write(run, WaitKind::Over, 0);
  run.id = 0;
  run.leaf = {};
  const Sequence ended = std::move(run.root);  // destroying its variables may start or stop other sequences
}

void end(SequenceRun& run) {
  run.over = true;
  if (!run.running && run.id != 0) release(run);
}

// Wakes the sequences that wait for this run to end.
void tellWaiting(SequenceRun& run) {
  // With the id, because other sequences may have waited for an earlier use of this run.
  const SequenceHandle ended(&run, run.id);
  for (Waiting& wait : waits)
    if (wait.kind == WaitKind::Join && wait.run->joined == ended) wait.kind = WaitKind::Frame;
}

bool makersAlive(const SequenceRun& run) {
  for (Sequence::Handle h = run.leaf; h; h = h.promise().caller)
    if (h.promise().hasMaker && !h.promise().maker) return false;
  return true;
}

void step(SequenceRun& run) {
  if (!run.owner || !makersAlive(run)) return end(run);
  run.running = true;
  run.leaf.resume();
  run.running = false;
  const Sequence::Handle root = run.root.handle();
  if (root.done() && root.promise().failure) {
    try {
      std::rethrow_exception(root.promise().failure);
    } catch (...) {
      logCaught("sequence of " + nameOf(run.owner));
    }
  }
  if (root.done() && run.awaited) tellWaiting(run);
  if (root.done() || run.over) release(run);
}

void closeGaps() {
  std::size_t kept = 0;
  for (const Waiting& wait : waits) {
    if (wait.kind == WaitKind::Over) {
      freeRuns.push_back(wait.run);
    } else {
      wait.run->place = kept;
      waits[kept++] = wait;
    }
  }
  waits.resize(kept);
}

void resumeSequences() {
  const Clock& now = gameClock();
  const std::size_t count = waits.size();  // sequences started meanwhile wait for the next frame
  bool gaps = false;
  for (std::size_t i = 0; i < count; ++i) {
    const Waiting& wait = waits[i];
    bool due = false;
    switch (wait.kind) {
      case WaitKind::Frame: due = true; break;
      case WaitKind::GameTime: due = now.gameTime + timeTolerance >= wait.due; break;
      case WaitKind::RealTime: due = now.realTime + timeTolerance >= wait.due; break;
      case WaitKind::Condition:
        if (wait.since != now.frame) {
          SequenceRun& run = *wait.run;
          try {
            due = run.owner && makersAlive(run) ? run.test(run.state) : true;
          } catch (...) {
            logCaught("condition that a sequence waits for");
            end(run);
          }
        }
        break;
      case WaitKind::PhysicsStep:
      case WaitKind::Join: break;
      case WaitKind::Over: gaps = true; break;
    }
    if (due && waits[i].since != now.frame) step(*waits[i].run);
  }
  if (gaps) closeGaps();
}

}  // namespace

namespace detail {

void suspend(SequenceRun& run, Wait wait) {
  const Clock& now = gameClock();
  const double from = wait.kind == WaitKind::RealTime ? now.realTime : now.gameTime;
  write(run, wait.kind, from + double(wait.seconds));
}

void suspend(SequenceRun& run, bool (*test)(void*), void* state) {
  run.test = test;
  run.state = state;
  write(run, WaitKind::Condition, 0);
}

void suspend(SequenceRun& run, const SequenceHandle& other) {
  run.joined = other;
  other.run()->awaited = true;
  write(run, WaitKind::Join, 0);
}

bool isOver(const SequenceRun& run) { return run.over; }
void enter(SequenceRun& run, Sequence::Handle leaf) { run.leaf = leaf; }

}  // namespace detail

std::coroutine_handle<> Sequence::promise_type::BackToCaller::await_suspend(Handle ended) noexcept {
  promise_type& promise = ended.promise();
  if (!promise.caller) return std::noop_coroutine();
  detail::enter(*promise.run, promise.caller);
  // A run that was stopped meanwhile ends here, as at any other wait: the caller's next step may need an owner that is
  // gone, or continue cancelled work.
  return detail::isOver(*promise.run) ? std::coroutine_handle<>(std::noop_coroutine()) : promise.caller;
}

std::coroutine_handle<> Sequence::promise_type::Nested::await_suspend(Handle outer) {
  detail::SequenceRun& whole = *outer.promise().run;
  if (detail::isOver(whole)) return std::noop_coroutine();
  inner.handle().promise().caller = outer;
  inner.handle().promise().run = &whole;
  detail::enter(whole, inner.handle());
  return inner.handle();
}

bool SequenceHandle::running() const { return run_ && id_ != 0 && run_->id == id_ && !run_->over; }

void SequenceHandle::stop() const {
  if (running()) end(*run_);
}

namespace schedule {

SequenceHandle start(Component& owner, Sequence sequence) {
  if (!owner.alive() || !owner.object().activeInTree() || !sequence.handle()) return {};
  if (freeRuns.empty()) freeRuns.push_back(&runs.emplace_back());
  SequenceRun& run = *freeRuns.back();
  freeRuns.pop_back();
  run.id = ++lastId;
  run.root = std::move(sequence);
  run.leaf = run.root.handle();
  run.leaf.promise().run = &run;
  run.owner = &owner;
  run.over = run.awaited = false;
  SequenceRun::count(owner, 1);
  run.place = waits.size();
  waits.push_back({&run, 0, gameClock().frame, WaitKind::Frame});
  const SequenceHandle handle(&run, run.id);
  step(run);
  return handle;
}

void stopAll(Component& owner) {
  int left = SequenceRun::countOf(owner);
  for (std::size_t i = 0; left > 0 && i < waits.size(); ++i) {
    if (waits[i].kind == WaitKind::Over || waits[i].run->owner.get() != &owner) continue;
    --left;
    end(*waits[i].run);
  }
}

void resumeAfterPhysicsStep() {
  if (physicsWaits == 0) return;
  const std::size_t count = waits.size();
  for (std::size_t i = 0; i < count; ++i) {
    if (waits[i].kind != WaitKind::PhysicsStep) continue;
    waits[i].kind = WaitKind::Frame;
    --physicsWaits;
    step(*waits[i].run);
  }
}

}  // namespace schedule

// ---- Delayed and repeating calls

namespace {

struct Call {
  Ref<Component> owner;
  OperationKey key;
  float interval;  // seconds; negative: called only once
  std::function<void()> operation;
};

struct Due {
  double time;
  CallToken token;
  std::uint64_t since;  // the frame in which the call was made
  bool operator<(const Due& other) const { return time != other.time ? time > other.time : token > other.token; }
};

std::unordered_map<CallToken, Call> calls;
std::priority_queue<Due> dues;
CallToken lastToken = 0;

CallToken makeCall(Component& owner, const OperationKey& key, float first, float interval,
                   std::function<void()> operation) {
  if (!owner.alive()) return 0;
  calls.emplace(++lastToken, Call{&owner, key, interval, std::move(operation)});
  dues.push({gameClock().gameTime + double(std::max(first, 0.f)), lastToken, gameClock().frame});
  return lastToken;
}

void runDueCalls() {
  const Clock& now = gameClock();
  std::vector<Due> madeNow;
  while (!dues.empty() && dues.top().time <= now.gameTime + timeTolerance) {
    Due due = dues.top();
    dues.pop();
    const auto found = calls.find(due.token);
    if (found == calls.end()) continue;
    if (due.since == now.frame) {
      madeNow.push_back(due);
      continue;
    }
    if (!found->second.owner) {
      calls.erase(found);
      continue;
    }
    const Ref<Component> owner = found->second.owner;
    const float interval = found->second.interval;
    std::function<void()> operation = std::move(found->second.operation);  // moved out, as it may cancel itself
    if (interval < 0) {
      calls.erase(found);
    } else {
      due.time += double(interval);
      if (interval == 0) due.since = now.frame;  // once a frame
      dues.push(due);
    }
    try {
      operation();
    } catch (...) {
      logCaught("delayed call of " + nameOf(owner));
    }
    if (const auto again = calls.find(due.token); again != calls.end()) again->second.operation = std::move(operation);
  }
  for (const Due& due : madeNow) dues.push(due);
}

}  // namespace

namespace schedule {

CallToken call(Component& owner, OperationKey key, float seconds, std::function<void()> operation) {
  return makeCall(owner, key, seconds, -1, std::move(operation));
}

CallToken repeat(Component& owner, OperationKey key, float first, float interval, std::function<void()> operation) {
  return makeCall(owner, key, first, std::max(interval, 0.f), std::move(operation));
}

bool isPending(CallToken token) { return calls.contains(token); }

bool isPending(const Component& owner, const OperationKey& key) {
  return std::any_of(calls.begin(), calls.end(),
                     [&](const auto& entry) { return entry.second.owner.get() == &owner && entry.second.key == key; });
}

void cancel(CallToken token) { calls.erase(token); }

void cancel(const Component& owner, const OperationKey& key) {
  std::erase_if(calls, [&](const auto& e) { return e.second.owner.get() == &owner && e.second.key == key; });
}

void cancelAll(const Component& owner) {
  std::erase_if(calls, [&](const auto& e) { return e.second.owner.get() == &owner; });
}

void runCallsAndSequences() {
  runDueCalls();
  resumeSequences();
}

void clear() {
  calls.clear();
  dues = {};
  for (std::size_t i = 0; i < waits.size(); ++i)
    if (waits[i].kind != WaitKind::Over) end(*waits[i].run);
  closeGaps();
}

}  // namespace schedule

}  // namespace engine
