#include "server/result_cache.h"

#include "server/game_server.h"

namespace {

constexpr std::size_t mostEntries = 100;  // since players can ask for any number of rankings

}  // namespace

const std::any* ResultCache::find(const GameServer& game, const std::string& name, std::chrono::seconds lasting) const {
  const auto found = entries_.find(name);
  if (found == entries_.end()) return nullptr;
  const double age = game.stopwatch() - found->second.since;
  return age >= 0 && age < double(lasting.count()) ? &found->second.value : nullptr;
}

// Caches a value. If the running transaction fails, the entry is removed again, as it can depend on what the
// transaction has changed.
void ResultCache::keep(const GameServer& game, const std::string& name, std::any value) {
  if (game.accounts.all().size() < manyAccounts) return;
  game.database.protect(entries_);
  if (entries_.size() >= mostEntries)
    entries_.erase(std::ranges::min_element(entries_, {}, [](const auto& entry) { return entry.second.since; }));
  entries_[name] = {game.stopwatch(), std::move(value)};
}

void ResultCache::forget(const GameServer& game) {
  game.database.protect(entries_);
  entries_.clear();
}
