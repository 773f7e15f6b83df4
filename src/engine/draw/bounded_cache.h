// Cache with a limit in bytes. Entries that aren't used while others fill half of the limit are dropped, except those
// used by the current frame or the one before it: a large window may need more than the limit.
#pragma once

#include <cstddef>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>

namespace engine {

inline int framesBegun = 0;

// Keys are plain structs of whole numbers.
template <class Key, class Value>
class BoundedCache {
  static_assert(std::has_unique_object_representations_v<Key>, "the key is hashed byte by byte");

 public:
  explicit BoundedCache(std::size_t mostBytes) : half_(mostBytes / 2) {}

  // Returns the value for `key`, created by `make` if it isn't cached; `sizeOf` returns its size in bytes. The
  // reference is valid until the next call.
  template <class Make, class SizeOf>
  const Value& get(const Key& key, Make&& make, SizeOf&& sizeOf) {
    if (const auto found = young_.find(key); found != young_.end()) return found->second;
    if (youngBytes_ > half_ && framesBegun > filledSince_ + 1) {
      old_ = std::exchange(young_, {});
      youngBytes_ = 0;
      filledSince_ = framesBegun;
    }
    auto kept = old_.extract(key);
    const Value& value =
        kept ? young_.insert(std::move(kept)).position->second : young_.emplace(key, make()).first->second;
    youngBytes_ += sizeOf(value);
    return value;
  }

  bool has(const Key& key) const { return young_.contains(key) || old_.contains(key); }

 private:
  struct Hash {
    std::size_t operator()(const Key& key) const {
      return std::hash<std::string_view>()({reinterpret_cast<const char*>(&key), sizeof key});
    }
  };
  // Two generations. When `young_` has filled half of the limit, it replaces `old_`, whose entries are dropped. An
  // entry of `old_` that is used moves to `young_`.
  std::unordered_map<Key, Value, Hash> young_, old_;
  std::size_t half_, youngBytes_ = 0;
  int filledSince_ = 0;  // the frame in which `young_` was last emptied
};

}  // namespace engine
