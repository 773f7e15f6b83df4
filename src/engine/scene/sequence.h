// Timed sequences: coroutines that a component runs.
//
//   Sequence Banner::show() {
//     co_await seconds(0.5f);
//     co_await until([this] { return ready; });
//     co_await fadeOut();                          // another sequence, to its end
//   }
//   const SequenceHandle shown = start(show());    // runs at once, up to its first wait
//
// A sequence ends for good when its owner's object is hidden or destroyed. If it is a member function of another
// component, it also ends when that one is destroyed. A step that is running then still finishes. Pass parameters by
// value or as Ref: the caller's variables are gone by the first wait.
#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <type_traits>
#include <utility>

#include "engine/base/ref.h"

namespace engine {

namespace detail {

struct SequenceRun;
enum class WaitKind : std::uint8_t { Frame, GameTime, RealTime, PhysicsStep, Condition, Join, Over };

}  // namespace detail

class [[nodiscard]] Sequence {
 public:
  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  Sequence() = default;
  explicit Sequence(Handle handle) : handle_(handle) {}
  Sequence(Sequence&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
  Sequence& operator=(Sequence&& other) noexcept {
    std::swap(handle_, other.handle_);
    return *this;
  }
  ~Sequence() {
    if (handle_) handle_.destroy();
  }

  Handle handle() const { return handle_; }

 private:
  Handle handle_;
};

// Handle of a started sequence. Stopping one that has ended does nothing.
class SequenceHandle {
 public:
  SequenceHandle() = default;
  SequenceHandle(detail::SequenceRun* run, std::uint64_t id) : run_(run), id_(id) {}

  bool running() const;
  void stop() const;
  explicit operator bool() const { return id_ != 0; }  // whether a sequence was started
  bool operator==(const SequenceHandle&) const = default;
  detail::SequenceRun* run() const { return run_; }

 private:
  detail::SequenceRun* run_ = nullptr;
  std::uint64_t id_ = 0;
};

struct Wait {
  detail::WaitKind kind;
  float seconds = 0;
};
inline Wait nextFrame() { return {detail::WaitKind::Frame}; }
// Waits for so many seconds of game time, at least one frame.
inline Wait seconds(float gameTime) { return {detail::WaitKind::GameTime, gameTime}; }
inline Wait realSeconds(float realTime) { return {detail::WaitKind::RealTime, realTime}; }
inline Wait nextPhysicsStep() { return {detail::WaitKind::PhysicsStep}; }

template <class Condition>
struct Until {
  Condition holds;
};
// Waits until the condition is true. It is tested once a frame; if it is true at once, there is no wait.
template <class Condition>
Until<Condition> until(Condition condition) {
  return {std::move(condition)};
}

namespace detail {

// Interface to the scheduler: these register what a sequence waits for.
void suspend(SequenceRun& run, Wait wait);
void suspend(SequenceRun& run, bool (*test)(void*), void* state);
void suspend(SequenceRun& run, const SequenceHandle& other);
bool isOver(const SequenceRun& run);
void enter(SequenceRun& run, Sequence::Handle leaf);

}  // namespace detail

struct Sequence::promise_type {
  detail::SequenceRun* run = nullptr;
  Handle caller;  // the sequence that awaits this one
  std::exception_ptr failure;
  bool hasMaker = false;
  Ref<Object> maker;  // the object whose member function this is

  promise_type() = default;
  // For a coroutine that is a member function, the compiler passes its object first.
  template <class Maker, class... Args>
  explicit promise_type(Maker& self, Args&...) {
    using Class = std::remove_cvref_t<Maker>;  // some compilers deduce a reference here
    if constexpr (std::is_base_of_v<Object, Class>) {
      hasMaker = true;
      maker = const_cast<Class*>(&self);
    }
  }

  Sequence get_return_object() { return Sequence(Handle::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  void unhandled_exception() { failure = std::current_exception(); }
  void return_void() {}

  struct BackToCaller {
    bool await_ready() noexcept { return false; }
    std::coroutine_handle<> await_suspend(Handle ended) noexcept;
    void await_resume() noexcept {}
  };
  BackToCaller final_suspend() noexcept { return {}; }

  struct Timed {
    Wait wait;
    bool await_ready() { return false; }
    void await_suspend(Handle h) { detail::suspend(*h.promise().run, wait); }
    void await_resume() {}
  };
  Timed await_transform(Wait wait) { return {wait}; }

  template <class Condition>
  struct Polled {
    Condition holds;
    bool await_ready() { return holds(); }
    void await_suspend(Handle h) {
      detail::suspend(*h.promise().run, [](void* state) { return bool(static_cast<Polled*>(state)->holds()); }, this);
    }
    void await_resume() {}
  };
  template <class Condition>
  Polled<Condition> await_transform(Until<Condition> wait) {
    return {std::move(wait.holds)};
  }
  // Waits for anything that has `done()`, such as a request or a scene load.
  template <class Task>
    requires requires(const Task& task) {
      { task.done() } -> std::convertible_to<bool>;
    }
  auto await_transform(Task task) {
    return await_transform(until([task = std::move(task)] { return bool(task.done()); }));
  }

  struct Joined {
    SequenceHandle other;
    bool await_ready() { return !other.running(); }
    void await_suspend(Handle h) { detail::suspend(*h.promise().run, other); }
    void await_resume() {}
  };
  Joined await_transform(SequenceHandle other) { return {other}; }

  struct Nested {
    Sequence inner;
    bool await_ready() { return !inner.handle() || inner.handle().done(); }
    std::coroutine_handle<> await_suspend(Handle outer);
    void await_resume() {
      if (inner.handle() && inner.handle().promise().failure) std::rethrow_exception(inner.handle().promise().failure);
    }
  };
  Nested await_transform(Sequence inner) { return {std::move(inner)}; }
};

}  // namespace engine
