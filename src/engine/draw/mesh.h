// Triangle meshes with one colour per triangle. They also list their edges, because outlines and creases are drawn as
// lines.
#pragma once

#include "engine/base/math.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

namespace engine {

// Corners run clockwise as seen from outside.
struct Triangle {
  std::array<std::uint16_t, 3> corners{};
  Color color{1, 1, 1, 1};
};

class Mesh {
 public:
  // Faces that meet at a blunt angle are shaded as one curve, others show a crease.
  Mesh(std::vector<Vec3> points, std::vector<Triangle> triangles);

  // All fit into a cube of size 1 around the origin.
  static const Mesh& box();
  static const Mesh& sphere();
  static const Mesh& cylinder();
  static const Mesh& cone();

  struct Edge {
    std::uint16_t from, to;
    std::uint16_t left, right;  // the triangles on both sides
    bool crease;
  };

  std::span<const Vec3> points() const { return points_; }
  std::span<const Triangle> triangles() const { return triangles_; }
  // The normal at each corner of each triangle.
  std::span<const std::array<Vec3, 3>> normals() const { return normals_; }
  std::span<const Edge> edges() const { return edges_; }

 private:
  std::vector<Vec3> points_;
  std::vector<Triangle> triangles_;
  std::vector<std::array<Vec3, 3>> normals_;
  std::vector<Edge> edges_;
};

}  // namespace engine
