// A list of listeners. They run in the order of joining, over a snapshot: whoever joins or leaves meanwhile counts from
// the next time on. A listener bound to a component leaves with it, and one that fails harms no other.
#pragma once

#include <algorithm>
#include <cstring>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/ref.h"

namespace engine {

// Tells one member operation from another, whatever its type.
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

template <class... Args>
class Event {
 public:
  using Call = std::function<void(Args...)>;

  // The token removes this very listener.
  int add(Call call) { return join({}, false, {}, std::move(call)); }
  int add(const Ref<Object>& owner, Call call) { return join(owner, true, {}, std::move(call)); }
  template <class T, class Base>
  int add(T* target, void (Base::*operation)(Args...)) {
    return join(Ref<Object>(target), true, OperationKey(operation),
                [target, operation](Args... args) { (target->*operation)(args...); });
  }

  void remove(int token) {
    drop([token](const Listener& l) { return l.token == token; });
  }
  template <class T, class Base>
  void remove(T* target, void (Base::*operation)(Args...)) {
    drop([owner = Ref<Object>(target), key = OperationKey(operation)](const Listener& l) {
      return l.bound && l.owner == owner && l.key == key;
    });
  }
  void clear() { listeners_.reset(); }

  bool empty() const {
    if (listeners_)
      for (const Listener& l : *listeners_)
        if (!l.bound || l.owner) return false;
    return true;
  }

  void operator()(Args... args) const {
    const auto snapshot = listeners_;
    if (!snapshot) return;
    for (const Listener& l : *snapshot) {
      if (l.bound && !l.owner) continue;
      try {
        l.call(args...);
      } catch (...) {
        logCaught("event listener");
      }
    }
  }

 private:
  struct Listener {
    int token;
    bool bound;
    Ref<Object> owner;
    OperationKey key;
    Call call;
  };

  int join(const Ref<Object>& owner, bool bound, OperationKey key, Call call) {
    std::vector<Listener> next;
    if (listeners_)
      for (const Listener& l : *listeners_)
        if (!l.bound || l.owner) next.push_back(l);
    next.push_back({++lastToken_, bound, owner, key, std::move(call)});
    listeners_ = std::make_shared<const std::vector<Listener>>(std::move(next));
    return lastToken_;
  }

  // Of several alike the latest goes.
  template <class Match>
  void drop(Match match) {
    if (!listeners_) return;
    std::vector<Listener> next = *listeners_;
    const auto last = std::find_if(next.rbegin(), next.rend(), match);
    if (last == next.rend()) return;
    next.erase(std::next(last).base());
    listeners_ = std::make_shared<const std::vector<Listener>>(std::move(next));
  }

  std::shared_ptr<const std::vector<Listener>> listeners_;
  int lastToken_ = 0;
};

}  // namespace engine
