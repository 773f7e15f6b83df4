// What is where: all colliders that a sphere or a ray meets, as they stand at this very moment. Colliders that are off
// are never found, nor are layers outside the mask.
//
//   for (const Hit& hit : sphereCast(position, 0.5f, forward, 10)) ...
#pragma once

#include <limits>
#include <utility>
#include <vector>

#include "engine/physics/collider.h"
#include "engine/scene/layers.h"

namespace engine {

// A list whose memory goes to the next one of its kind, so that queries don't allocate.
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
  std::vector<T>& list() { return items_; }

 private:
  static std::vector<std::vector<T>>& spare() {
    static std::vector<std::vector<T>> lists;
    return lists;
  }

  std::vector<T> items_;
};

struct Hit {
  Ref<Collider> collider;
  float distance;  // that the sphere or ray has gone; 0 for what it touches at its start
};

// By distance; those at the same one in the order in which they became active. The direction may have any length.
Found<Hit> sphereCast(Vec3 origin, float radius, Vec3 direction, float length, LayerMask layers = queryLayers);
Found<Hit> rayCast(const Ray& ray, float length = std::numeric_limits<float>::infinity(),
                   LayerMask layers = queryLayers);
// In the order in which they became active.
Found<Ref<Collider>> overlapSphere(Vec3 center, float radius, LayerMask layers = queryLayers);

}  // namespace engine
