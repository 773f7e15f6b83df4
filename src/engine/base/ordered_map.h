// A dictionary that keeps the order in which its keys were first set.
#pragma once

#include <cstddef>
#include <stdexcept>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {

// `entries_` holds the pairs in order, and `places_` maps each key to its index there, so both
// must change together. Adding or erasing a key can invalidate pointers, references and iterators
// to the values.
template <class Key, class Value>
class OrderedMap {
 public:
  using Entry = std::pair<Key, Value>;
  using iterator = typename std::vector<Entry>::iterator;
  using const_iterator = typename std::vector<Entry>::const_iterator;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<Entry> entries) {
    // For a duplicate key the later value wins at the earlier place: {a 1, b 2, a 3} becomes {a 3,
    // b 2}.
    for (const Entry& e : entries) (*this)[e.first] = e.second;
  }

  Value& operator[](const Key& key) {
    // The size is the index that a new entry will get; for a known key it is ignored and the old
    // index is returned.
    const auto [place, added] = places_.try_emplace(key, entries_.size());
    if (added) entries_.emplace_back(key, Value());
    return entries_[place->second].second;
  }
  // Returns false if the key already exists; its value is kept.
  bool insert(const Key& key, Value value) {
    if (!places_.try_emplace(key, entries_.size()).second) return false;
    entries_.emplace_back(key, std::move(value));
    return true;
  }
  // Returns nullptr if the key is missing.
  Value* find(const Key& key) {
    const auto place = places_.find(key);
    return place == places_.end() ? nullptr : &entries_[place->second].second;
  }
  // Casting const away is harmless, as the other `find` changes nothing.
  const Value* find(const Key& key) const { return const_cast<OrderedMap*>(this)->find(key); }
  const Value& at(const Key& key) const {
    if (const Value* value = find(key)) return *value;
    throw std::out_of_range("no such key");
  }
  bool contains(const Key& key) const { return places_.contains(key); }

  bool erase(const Key& key) {
    const auto place = places_.find(key);
    if (place == places_.end()) return false;
    // Copied first, because erasing invalidates `place`.
    const std::size_t gap = place->second;
    places_.erase(place);
    entries_.erase(entries_.begin() + std::ptrdiff_t(gap));
    // Entries after the gap have moved down by one, so their indices follow: after erasing a from
    // a 0, b 1, c 2, there remain b 0 and c 1. This makes erasing take time in proportion to the
    // size.
    for (auto& [other, index] : places_)
      if (index > gap) --index;
    return true;
  }
  void clear() {
    entries_.clear();
    places_.clear();
  }
  void reserve(std::size_t count) {
    entries_.reserve(count);
    places_.reserve(count);
  }

  std::size_t size() const { return entries_.size(); }
  bool empty() const { return entries_.empty(); }
  // These iterators expose the key as well. Changing it would leave `places_` with the old one.
  iterator begin() { return entries_.begin(); }
  iterator end() { return entries_.end(); }
  const_iterator begin() const { return entries_.begin(); }
  const_iterator end() const { return entries_.end(); }

  // Order counts: the same pairs set in another order are not equal.
  bool operator==(const OrderedMap& other) const { return entries_ == other.entries_; }

 private:
  std::vector<Entry> entries_;
  std::unordered_map<Key, std::size_t> places_;
};

}  // namespace engine
