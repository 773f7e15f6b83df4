// Event with a list of listeners, called in the order in which they joined. Listeners that are added or removed during
// a call make no difference until the next one. A listener with an owner is dropped when the owner is destroyed. If one
// throws, the error is logged and the others are still called.
#pragma once

#include <cstring>
#include <functional>
#include <memory>
#include <tuple>
#include <utility>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/ref.h"

namespace engine {

// Identifies a member function, whatever its type is.
class OperationKey {
 public:
  OperationKey() = default;
  template <class Operation>
  explicit OperationKey(Operation operation) {
    static_assert(sizeof(operation) <= sizeof(bytes_));
    std::memcpy(bytes_, &operation, sizeof(operation));
  }
  explicit operator bool() const { return *this != OperationKey(); }
  bool operator==(const OperationKey& other) const { return std::memcmp(bytes_, other.bytes_, sizeof(bytes_)) == 0; }

 private:
  unsigned char bytes_[16] = {};
};

// The part of Event that doesn't depend on its arguments. It is implemented in a .cpp file because half the game
// includes this header.
class ListenerList {
 public:
  void remove(int token);
  void clear() { listeners_.reset(); }
  bool empty() const;

 protected:
  using AnyCall = std::function<void(void* arguments)>;

  int join(AnyCall call);
  int join(const Ref<Object>& owner, const OperationKey& key, AnyCall call);
  void leave(const Ref<Object>& owner, const OperationKey& key);
  void callAll(void* arguments) const;

 private:
  struct Listener;
  int join(Listener listener);
  template <class Match>
  void drop(Match match);

  std::shared_ptr<const std::vector<Listener>> listeners_;
  int lastToken_ = 0;
};

template <class... Args>
class Event : public ListenerList {
 public:
  using Call = std::function<void(Args...)>;

  // Returns a token for `remove`.
  int add(Call call) { return join(taking(std::move(call))); }
  int add(const Ref<Object>& owner, Call call) { return join(owner, {}, taking(std::move(call))); }
  template <class T, class Base>
  int add(T* target, void (Base::*operation)(Args...)) {
    return join(Ref<Object>(target), OperationKey(operation),
                taking([target, operation](Args... args) { (target->*operation)(args...); }));
  }

  using ListenerList::remove;
  // Removes the listener; if it was added several times, only the latest.
  template <class T, class Base>
  void remove(T* target, void (Base::*operation)(Args...)) {
    leave(Ref<Object>(target), OperationKey(operation));
  }

  void operator()(Args... args) const {
    std::tuple<Args&...> all(args...);
    callAll(&all);
  }

 private:
  template <class Given>
  static AnyCall taking(Given call) {
    return
        [call = std::move(call)](void* arguments) { std::apply(call, *static_cast<std::tuple<Args&...>*>(arguments)); };
  }
};

}  // namespace engine
