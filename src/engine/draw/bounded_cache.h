// Keeps what was made lately, within a bound. What isn't asked for while half the bound fills anew is dropped, but
// nothing that the picture under way or the one before it shows: a large window may need more than the bound. Beyond
// the budget that doesn't count either, for many huge pictures would take all memory.
#pragma once

#include "engine/base/budget.h"

#include <cstddef>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>

namespace engine {

inline int picturesBegun = 0;

// Keys are plain structs of whole numbers.
template <class Key, class Value>
class BoundedCache {
  static_assert(std::has_unique_object_representations_v<Key>, "the key is hashed byte by byte");

 public:
  explicit BoundedCache(std::size_t mostBytes) : half(mostBytes / 2) {}

  // The value for `key`, made by `make` when it isn't there; `sizeOf` tells its bytes. The reference holds until the
  // next call.
  template <class Make, class SizeOf>
  const Value& get(const Key& key, Make&& make, SizeOf&& sizeOf) {
    if (const auto found = young.find(key); found != young.end()) return found->second;
    if (youngBytes > half && (picturesBegun > filledSince + 1 || youngBytes > budget::shownPictures)) {
      old = std::exchange(young, {});
      youngBytes = 0;
      filledSince = picturesBegun;
    }
    auto kept = old.extract(key);
    const Value& value =
        kept ? young.insert(std::move(kept)).position->second : young.emplace(key, make()).first->second;
    youngBytes += sizeOf(value);
    return value;
  }

  bool has(const Key& key) const { return young.contains(key) || old.contains(key); }

 private:
  struct Hash {
    std::size_t operator()(const Key& key) const {
      return std::hash<std::string_view>()({reinterpret_cast<const char*>(&key), sizeof key});
    }
  };
  std::unordered_map<Key, Value, Hash> young, old;
  std::size_t half, youngBytes = 0;
  int filledSince = 0;
};

}  // namespace engine
