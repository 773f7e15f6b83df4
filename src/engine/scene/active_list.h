// List of the active components of one kind, such as those with a frame handler, in the order in which they became
// active.
#pragma once

#include <algorithm>
#include <vector>

#include "engine/base/log.h"

namespace engine {

template <class T>
class ActiveList {
 public:
  void join(T& component) { entries_.push_back(&component); }
  void leave(T& component) {
    const auto entry = std::find(entries_.rbegin(), entries_.rend(), &component);  // the latest usually leave first
    if (entry == entries_.rend()) return;
    if (walks_ == 0) {
      entries_.erase(std::next(entry).base());
    } else {
      *entry = nullptr;
      gaps_ = true;
    }
  }

  // Keeps the allocated memory.
  void clear() { entries_.clear(); }

  // Calls `each` for every component. Those that join during the walk are left out, as are those that leave before
  // their turn. An exception is logged and only ends the call that threw it.
  template <class Each>
  void walk(const Each& each) {
    const Walk walk(*this);
    for (std::size_t i = 0, count = entries_.size(); i < count; ++i) {
      if (i + 4 < count) __builtin_prefetch(entries_[i + 4]);  // components are scattered in memory
      T* const component = entries_[i];
      if (!component) continue;
      try {
        each(*component);
      } catch (...) {
        logCaught(component->info().name);
      }
    }
  }

 private:
  struct Walk {
    ActiveList& list;
    explicit Walk(ActiveList& walked) : list(walked) { ++list.walks_; }
    ~Walk() {
      if (--list.walks_ > 0 || !list.gaps_) return;
      std::erase(list.entries_, nullptr);
      list.gaps_ = false;
    }
  };

  std::vector<T*> entries_;
  int walks_ = 0;
  bool gaps_ = false;
};

}  // namespace engine
