#include "engine/physics/nav_mesh.h"

#include <DetourNavMeshBuilder.h>
#include <Recast.h>

#include <algorithm>
#include <cmath>

#include "engine/base/log.h"
#include "engine/physics/floor.h"
#include "engine/scene/active_list.h"
#include "engine/scene/scene_object.h"

namespace engine {

REGISTER(Floor)

namespace {

constexpr float cell = 0.25f, cellHeight = 0.2f;
constexpr float edge = 0.5f;  // agents keep so far from where the floor ends
constexpr float headroom = 2, climb = 0.4f;
constexpr int mostCorners = 6;    // of a polygon
constexpr int roundCorners = 64;  // of a round floor: at a radius of 20 it is true within a tenth of a cell
constexpr int searchNodes = 1024;

ActiveList<Floor> floors;
bool changed = true;

template <class T>
using Recast = std::unique_ptr<T, void (*)(T*)>;

// The corners in order, as Recast reads them.
using Corners = std::vector<Vec3>;

struct Walkable {
  std::vector<Corners> ground, blocked;
  Vec3 low{1e9f}, high{-1e9f};
};

bool rasterize(rcContext& context, const Corners& c, rcHeightfield& cells) {
  for (std::size_t i = 2; i < c.size(); ++i)
    if (!rcRasterizeTriangle(&context, &c[0].x, &c[i - 1].x, &c[i].x, RC_WALKABLE_AREA, cells)) return false;
  return true;
}

// None when there isn't the memory for so large a floor.
Recast<rcPolyMesh> polygonsOf(const Walkable& floor) {
  rcContext context(false);
  int width = 0, depth = 0;
  rcCalcGridSize(&floor.low.x, &floor.high.x, cell, &width, &depth);

  Recast<rcHeightfield> cells(rcAllocHeightfield(), rcFreeHeightField);
  Recast<rcCompactHeightfield> open(rcAllocCompactHeightfield(), rcFreeCompactHeightfield);
  const bool isOpen =
      rcCreateHeightfield(&context, *cells, width, depth, &floor.low.x, &floor.high.x, cell, cellHeight) &&
      std::ranges::all_of(floor.ground, [&](const Corners& c) { return rasterize(context, c, *cells); }) &&
      rcBuildCompactHeightfield(&context, int(headroom / cellHeight), int(climb / cellHeight), *cells, *open);
  if (!isOpen) return {nullptr, rcFreePolyMesh};
  for (const Corners& c : floor.blocked)
    rcMarkConvexPolyArea(&context, &c[0].x, int(c.size()), floor.low.y, floor.high.y, RC_NULL_AREA, *open);

  Recast<rcContourSet> outlines(rcAllocContourSet(), rcFreeContourSet);
  Recast<rcPolyMesh> polygons(rcAllocPolyMesh(), rcFreePolyMesh);
  const bool made = rcErodeWalkableArea(&context, int(std::ceil(edge / cell)), *open) &&
                    rcBuildRegionsMonotone(&context, *open, 0, 0, 0) &&
                    rcBuildContours(&context, *open, 1, 0, *outlines) &&
                    rcBuildPolyMesh(&context, *outlines, mostCorners, *polygons);
  if (!made) polygons.reset();
  return polygons;
}

}  // namespace

void Floor::onEnabled() {
  floors.join(*this);
  NavMesh::floorsChanged();
}

void Floor::onDisabled() {
  floors.leave(*this);
  NavMesh::floorsChanged();
}

Corners NavMesh::Sheet::corners() const {
  if (!round) return {center - right - ahead, center - right + ahead, center + right + ahead, center + right - ahead};
  Corners rim;
  for (int i = 0; i < roundCorners; ++i) {
    const float angle = 2 * pi * float(i) / roundCorners;
    rim.push_back(center + right * std::sin(angle) + ahead * std::cos(angle));
  }
  return rim;
}

bool NavMesh::Sheet::holds(Vec3 point) const {
  const Vec2 share(dot(point - center, right) / lengthSquared(right),
                   dot(point - center, ahead) / lengthSquared(ahead));
  return (round ? length(share) : std::max(std::abs(share.x), std::abs(share.y))) <= 1;
}

void NavMesh::floorsChanged() { changed = true; }

NavMesh& NavMesh::current() {
  static NavMesh mesh;
  if (std::exchange(changed, false)) mesh.build();
  return mesh;
}

void NavMesh::build() {
  ++version_;
  query_.reset();
  mesh_.reset();
  sheets_.clear();
  floors.walk([this](const Floor& floor) {
    const SceneObject& o = floor.object();
    const Vec3 half = o.scale() * Vec3(floor.size.x / 2, 0, floor.size.y / 2);
    sheets_.push_back({o.position(), o.right() * half.x, o.forward() * half.z, floor.blocked, floor.round});
  });

  Walkable floor;
  for (const Sheet& s : sheets_) {
    const Corners corners = s.corners();
    (s.blocked ? floor.blocked : floor.ground).push_back(corners);
    if (s.blocked) continue;
    for (const Vec3& c : corners) {
      floor.low = glm::min(floor.low, c - Vec3(0, 1, 0));
      floor.high = glm::max(floor.high, c + Vec3(0, headroom + 1, 0));
    }
  }
  if (floor.ground.empty()) return;

  const Recast<rcPolyMesh> polygons = polygonsOf(floor);
  if (!polygons || polygons->npolys == 0) return logWarning("nobody can walk on this floor");
  std::fill_n(polygons->flags, polygons->npolys, static_cast<unsigned short>(1));
  dtNavMeshCreateParams parts{};
  parts.verts = polygons->verts;
  parts.vertCount = polygons->nverts;
  parts.polys = polygons->polys;
  parts.polyAreas = polygons->areas;
  parts.polyFlags = polygons->flags;
  parts.polyCount = polygons->npolys;
  parts.nvp = polygons->nvp;
  parts.walkableHeight = headroom;
  parts.walkableRadius = edge;
  parts.walkableClimb = climb;
  std::copy_n(polygons->bmin, 3, parts.bmin);
  std::copy_n(polygons->bmax, 3, parts.bmax);
  parts.cs = cell;
  parts.ch = cellHeight;
  parts.buildBvTree = true;
  unsigned char* data = nullptr;
  int size = 0;
  if (!dtCreateNavMeshData(&parts, &data, &size)) return logWarning("this floor is too finely cut to walk on");
  mesh_.reset(dtAllocNavMesh());
  mesh_->init(data, size, DT_TILE_FREE_DATA);
  query_.reset(dtAllocNavMeshQuery());
  query_->init(mesh_.get(), searchNodes);
}

std::optional<NavMesh::Spot> NavMesh::nearest(Vec3 point, float within) const {
  if (!query_) return {};
  const Vec3 reach(within, within + headroom, within);
  Spot spot{0, point};
  query_->findNearestPoly(&point.x, &reach.x, &filter_, &spot.polygon, &spot.position.x);
  if (spot.polygon == 0) return {};
  return spot;
}

float NavMesh::heightAt(Vec3 point) const {
  std::optional<float> best;
  for (const Sheet& s : sheets_) {
    if (s.blocked) continue;
    const Vec3 normal = cross(s.ahead, s.right);
    const Vec3 beside = point - s.center;
    if (normal.y == 0) continue;
    const float y = s.center.y - (beside.x * normal.x + beside.z * normal.z) / normal.y;
    if (!s.holds({point.x, y, point.z})) continue;
    if (!best || std::abs(y - point.y) < std::abs(*best - point.y)) best = y;
  }
  return best.value_or(point.y);
}

}  // namespace engine
