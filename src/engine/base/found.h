// A short-lived list whose memory goes to the next one of its kind, so that queries and layouts don't allocate. For the
// main thread only.
#pragma once

#include <utility>
#include <vector>

namespace engine {

template <class T>
class Found {
 public:
  Found() {
    if (spare().empty()) return;
    items_ = std::move(spare().back());
    spare().pop_back();
  }
  Found(Found&&) = default;
  Found& operator=(Found&&) = delete;
  ~Found() {
    if (items_.capacity() == 0) return;
    items_.clear();
    spare().push_back(std::move(items_));
  }

  auto begin() const { return items_.begin(); }
  auto end() const { return items_.end(); }
  std::size_t size() const { return items_.size(); }
  bool empty() const { return items_.empty(); }
  const T& operator[](std::size_t i) const { return items_[i]; }
  T& operator[](std::size_t i) { return items_[i]; }
  void add(T item) { items_.push_back(std::move(item)); }
  const std::vector<T>& list() const { return items_; }
  std::vector<T>& list() { return items_; }

 private:
  static std::vector<std::vector<T>>& spare() {
    static std::vector<std::vector<T>> lists;
    return lists;
  }

  std::vector<T> items_;
};

}  // namespace engine
