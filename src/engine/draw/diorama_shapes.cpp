// Draws meshes with their outlines and creases.
#include "engine/draw/band.h"
#include "engine/draw/diorama_frame.h"

#include <cmath>

namespace engine {

namespace {

// Creases are drawn as if nearer than the faces that meet there, by this much.
constexpr float creaseNearer = 0.03f;

// Width of a crease, as a share of the outline's.
constexpr float creaseShare = 0.5f;

Vec3 normalOf(const Shape& shape, Vec3 own) {
  const Vec3 s = shape.scale;
  return normalized(shape.rotation * (own * Vec3(s.y * s.z, s.z * s.x, s.x * s.y)));
}

// Puts the corners into place and finds which faces are turned to the viewer.
void place(const DioramaFrame& frame, const Shape& shape) {
  ShapeScratch& scratch = frame.scratch;
  scratch.points.clear();
  for (Vec3 point : shape.mesh->points())
    scratch.points.push_back(shape.position + shape.rotation * (point * shape.scale));
  const float mirrored = shape.scale.x * shape.scale.y * shape.scale.z < 0 ? -1.f : 1.f;
  scratch.facing.clear();
  for (const Triangle& triangle : shape.mesh->triangles()) {
    const auto [a, b, c] = triangle.corners;
    const Vec3 from = scratch.points[a];
    const Vec3 normal = cross(scratch.points[b] - from, scratch.points[c] - from);
    scratch.facing.push_back(dot(normal, frame.toward(from)) * mirrored < 0);
  }
}

void fillFace(const DioramaFrame& frame, const Shape& shape, std::size_t face, Depth depth) {
  const Light& light = frame.diorama.light;
  const Triangle& triangle = shape.mesh->triangles()[face];
  const Color own = shape.color * triangle.color;
  const float side = frame.scratch.facing[face] ? 1.f : -1.f;
  std::array<InkedPoint, 3> corners;
  for (std::size_t i = 0; i < 3; ++i) {
    const Vec3 point = frame.scratch.points[triangle.corners[i]];
    const float lit = frame.lightOn(normalOf(shape, shape.mesh->normals()[face][i]) * side);
    const Color color = own * lerp(light.ambient, light.color, lit).withAlpha(1);
    corners[i] = {frame.point(point), frame.ink(color, frame.distance(point))};
  }
  frame.raster.fill(corners, depth);
}

void drawEdge(const DioramaFrame& frame, const Shape& shape, const Mesh::Edge& edge, float width, float nearer,
              Depth depth) {
  const Vec3 from = frame.scratch.points[edge.from], to = frame.scratch.points[edge.to];
  const Vec3 along = normalized(to - from);
  const Color color = shape.edge.withAlpha(shape.edge.a * shape.color.a);
  Band band(frame, {.nearer = nearer, .depth = depth});
  // A little longer than the edge, so that neighbours close the corner.
  for (Vec3 point : {from - along * (width / 3), to + along * (width / 3)}) {
    band.add({point, normalized(cross(frame.toward(point), along)) * (width / 2), along, color});
  }
}

}  // namespace

void paintShape(const DioramaFrame& frame, const Shape& shape) {
  place(frame, shape);
  const Mesh& mesh = *shape.mesh;
  const Depth depth = shape.color.a < 1 ? Depth::test : Depth::write;
  const auto& facing = frame.scratch.facing;
  for (std::size_t face = 0; face < facing.size(); ++face)
    if (facing[face]) fillFace(frame, shape, face, depth);
  if (shape.edgeWidth <= 0) return;
  // Outlines are drawn as if this much nearer, because next to them a round solid bulges toward the viewer and would
  // hide them.
  const float bulge = std::sqrt(shape.edgeWidth * length(shape.scale));
  for (const Mesh::Edge& edge : mesh.edges()) {
    const bool outline = facing[edge.left] != facing[edge.right];
    if (outline)
      drawEdge(frame, shape, edge, shape.edgeWidth, bulge, depth);
    else if (edge.crease && facing[edge.left])
      drawEdge(frame, shape, edge, shape.edgeWidth * creaseShare, creaseNearer, depth);
  }
}

}  // namespace engine
