/*
 * Stores listeners in a shared list that is never changed once published: joining and removing
 * build a new list and swap it in. A call in progress keeps the list it started with.
 */
#include "engine/base/event.h"

#include <algorithm>

namespace engine {

struct ListenerList::Listener {
  // Tells a listener without an owner, which stays until removed, from one whose owner is gone.
  bool bound;
  Ref<Object> owner;
  OperationKey key;
  AnyCall call;
  int token = 0;

  bool isGone() const { return bound && !owner; }
};

void ListenerList::remove(int token) {
  drop([token](const Listener& l) { return l.token == token; });
}

void ListenerList::leave(const Ref<Object>& owner, const OperationKey& key) {
  drop([&](const Listener& l) { return l.bound && l.owner == owner && l.key == key; });
}

bool ListenerList::empty() const {
  return !listeners_ || std::all_of(listeners_->begin(), listeners_->end(), std::mem_fn(&Listener::isGone));
}

void ListenerList::callAll(void* arguments) const {
  const auto snapshot = listeners_;
  if (!snapshot) return;
  for (const Listener& l : *snapshot) {
    // Checked right before each call, as an earlier listener may have destroyed this owner.
    if (l.isGone()) continue;
    try {
      l.call(arguments);
    } catch (...) {
      logCaught("event listener");
    }
  }
}

int ListenerList::join(AnyCall call) { return join({false, {}, {}, std::move(call)}); }
int ListenerList::join(const Ref<Object>& owner, const OperationKey& key, AnyCall call) {
  return join({true, owner, key, std::move(call)});
}

int ListenerList::join(Listener listener) {
  std::vector<Listener> next;
  if (listeners_)
    std::remove_copy_if(listeners_->begin(), listeners_->end(), std::back_inserter(next),
                        std::mem_fn(&Listener::isGone));
  // Counts on even after `clear`, so an old token can't remove a newer listener.
  listener.token = ++lastToken_;
  next.push_back(std::move(listener));
  listeners_ = std::make_shared<const std::vector<Listener>>(std::move(next));
  return lastToken_;
}

template <class Match>
void ListenerList::drop(Match match) {
  if (!listeners_) return;
  std::vector<Listener> next = *listeners_;
  const auto last = std::find_if(next.rbegin(), next.rend(), match);
  if (last == next.rend()) return;
  // A reverse iterator's base() is one element further on, hence the std::next.
  next.erase(std::next(last).base());
  listeners_ = std::make_shared<const std::vector<Listener>>(std::move(next));
}

}  // namespace engine
