// A list of listeners. They run in the order of joining, over a snapshot: whoever joins or leaves meanwhile counts from
// the next time on. A listener bound to a component leaves with it, and one that fails harms no other.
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

// What events have in common, whatever they hand over. It stands in a .cpp, for half the game includes this.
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

  // The token removes this very listener.
  int add(Call call) { return join(taking(std::move(call))); }
  int add(const Ref<Object>& owner, Call call) { return join(owner, {}, taking(std::move(call))); }
  template <class T, class Base>
  int add(T* target, void (Base::*operation)(Args...)) {
    return join(Ref<Object>(target), OperationKey(operation),
                taking([target, operation](Args... args) { (target->*operation)(args...); }));
  }

  using ListenerList::remove;
  // Of several alike the latest goes.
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
