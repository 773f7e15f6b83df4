#include "engine/draw/mesh.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <utility>

namespace engine {

namespace {

// Cosine of the angle from which two faces show a crease.
constexpr float creaseCosine = 0.7f;
constexpr int sides = 24;

// Returns a solid of revolution. `rings` are radii and heights around the vertical axis, from the top down. If the
// first or last radius is 0, it ends in a point, otherwise in a flat lid.
Mesh turned(std::vector<Vec2> rings) {
  if (rings.front().x > 0) rings.insert(rings.begin(), {0, rings.front().y});
  if (rings.back().x > 0) rings.push_back({0, rings.back().y});
  std::vector<Vec3> points;
  for (Vec2 ring : rings) {
    const int count = ring.x > 0 ? sides : 1;
    for (int i = 0; i < count; ++i) {
      const float angle = 2 * pi * float(i) / sides;
      points.push_back({ring.x * std::sin(angle), ring.y, ring.x * std::cos(angle)});
    }
  }
  std::vector<Triangle> triangles;
  std::size_t upper = 0;
  for (std::size_t ring = 1; ring < rings.size(); ++ring) {
    const std::size_t lower = upper + (rings[ring - 1].x > 0 ? sides : 1);
    const auto corner = [&](std::size_t start, float radius, int i) {
      return std::uint16_t(radius > 0 ? start + std::size_t(i % sides) : start);
    };
    for (int i = 0; i < sides; ++i) {
      const auto a = corner(upper, rings[ring - 1].x, i), b = corner(upper, rings[ring - 1].x, i + 1);
      const auto c = corner(lower, rings[ring].x, i), d = corner(lower, rings[ring].x, i + 1);
      if (a != b) triangles.push_back({{a, c, b}});
      if (c != d) triangles.push_back({{b, c, d}});
    }
    upper = lower;
  }
  return {std::move(points), std::move(triangles)};
}

}  // namespace

Mesh::Mesh(std::vector<Vec3> points, std::vector<Triangle> triangles)
    : points_(std::move(points)), triangles_(std::move(triangles)) {
  // Face normals. Their length is proportional to the face's area, so that large faces weigh more at a shared corner.
  std::vector<Vec3> faces;
  std::vector<std::vector<std::size_t>> around(points_.size());
  for (const Triangle& triangle : triangles_) {
    const auto [a, b, c] = triangle.corners;
    for (std::uint16_t corner : triangle.corners) around[corner].push_back(faces.size());
    faces.push_back(cross(points_[b] - points_[a], points_[c] - points_[a]));
  }
  const auto creased = [&](std::size_t one, std::size_t other) {
    return dot(normalized(faces[one]), normalized(faces[other])) < creaseCosine;
  };

  std::map<std::pair<std::uint16_t, std::uint16_t>, std::size_t> edgeIndex;
  for (std::size_t face = 0; face < faces.size(); ++face) {
    std::array<Vec3, 3> normals;
    for (std::size_t i = 0; i < 3; ++i) {
      const std::uint16_t from = triangles_[face].corners[i], to = triangles_[face].corners[(i + 1) % 3];
      for (std::size_t other : around[from])
        if (!creased(face, other)) normals[i] += faces[other];
      normals[i] = normalized(normals[i]);

      const auto [place, isNew] = edgeIndex.try_emplace(std::minmax(from, to), edges_.size());
      if (isNew) {
        edges_.push_back({from, to, std::uint16_t(face), std::uint16_t(face), true});
        continue;
      }
      Edge& edge = edges_[place->second];
      edge.right = std::uint16_t(face);
      edge.crease = creased(edge.left, face);
    }
    normals_.push_back(normals);
  }
}

const Mesh& Mesh::box() {
  static const Mesh mesh = [] {
    std::vector<Vec3> points;
    for (int i = 0; i < 8; ++i) points.push_back(Vec3(i & 1, i >> 1 & 1, i >> 2) - 0.5f);
    std::vector<Triangle> triangles;
    constexpr std::uint16_t faces[6][4] = {{0, 2, 3, 1}, {5, 7, 6, 4}, {4, 6, 2, 0},
                                           {1, 3, 7, 5}, {2, 6, 7, 3}, {4, 0, 1, 5}};
    for (const auto& [a, b, c, d] : faces) {
      triangles.push_back({{a, b, c}});
      triangles.push_back({{a, c, d}});
    }
    return Mesh(std::move(points), std::move(triangles));
  }();
  return mesh;
}

const Mesh& Mesh::sphere() {
  static const Mesh mesh = [] {
    constexpr int steps = 12;
    std::vector<Vec2> rings;
    for (int i = 0; i <= steps; ++i) {
      const float angle = pi * float(i) / steps;
      rings.push_back({i % steps == 0 ? 0 : std::sin(angle) / 2, std::cos(angle) / 2});
    }
    return turned(std::move(rings));
  }();
  return mesh;
}

const Mesh& Mesh::cylinder() {
  static const Mesh mesh = turned({{0.5f, 0.5f}, {0.5f, -0.5f}});
  return mesh;
}

const Mesh& Mesh::cone() {
  static const Mesh mesh = turned({{0, 0.5f}, {0.5f, -0.5f}});
  return mesh;
}

}  // namespace engine
