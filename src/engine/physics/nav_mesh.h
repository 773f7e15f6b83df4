// What agents walk on, made from the floors of the loaded scenes. Only the physics folder uses this.
#pragma once

#include <DetourNavMesh.h>
#include <DetourNavMeshQuery.h>

#include <memory>
#include <optional>
#include <vector>

#include "engine/base/math.h"

namespace engine {

class Floor;

class NavMesh {
 public:
  // Made anew on the first call after a floor has come or gone.
  static NavMesh& current();
  static void floorsChanged();

  // Tells one mesh from the next: places on an old one mean nothing.
  int version() const { return version_; }

  struct Spot {
    dtPolyRef polygon;
    Vec3 position;
  };
  // The nearest spot to walk on, not much farther away than `within`; one may also hang in the air above it.
  std::optional<Spot> nearest(Vec3 point, float within) const;
  // How high the ground is; `point` tells which of several floors is meant.
  float heightAt(Vec3 point) const;

  dtNavMeshQuery& query() { return *query_; }
  const dtQueryFilter& filter() const { return filter_; }

 private:
  struct Sheet {
    Vec3 center, right, ahead;  // half its size
    bool blocked, round;
    std::vector<Vec3> corners() const;
    bool holds(Vec3 point) const;  // of its plane
  };

  void build();

  int version_ = 0;
  std::vector<Sheet> sheets_;
  std::unique_ptr<dtNavMesh, decltype(&dtFreeNavMesh)> mesh_{nullptr, &dtFreeNavMesh};
  std::unique_ptr<dtNavMeshQuery, decltype(&dtFreeNavMeshQuery)> query_{nullptr, &dtFreeNavMeshQuery};
  dtQueryFilter filter_;
};

}  // namespace engine
