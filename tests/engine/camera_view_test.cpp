#include "engine/draw/camera_view.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

void expectNear(Vec3 actual, Vec3 expected, float tolerance = 1e-3f) {
  EXPECT_NEAR(actual.x, expected.x, tolerance);
  EXPECT_NEAR(actual.y, expected.y, tolerance);
  EXPECT_NEAR(actual.z, expected.z, tolerance);
}

TEST(CameraView, ScreenPointsCountFromTheLowerLeft) {
  CameraView view{.fieldOfView = 90, .viewport = {0, 0, 1280, 720}};
  expectNear(view.toScreen({0, 0, 10}), {640, 360, 10});
  // With a field of view of 90 degrees, a point at the upper edge is as high above the view's axis as it is far away.
  expectNear(view.toScreen({0, 10, 10}), {640, 720, 10});
  expectNear(view.toScreen({-5, 0, 10}), {460, 360, 10});

  view.rotation = fromEuler(0, 90, 0);
  expectNear(view.toScreen({10, 0, 0}), {640, 360, 10});

  view = {.orthographicSize = 5, .viewport = {100, 50, 200, 100}};
  expectNear(view.toScreen({2, 1, 30}), {220, 110, 30});
  EXPECT_LT(view.toScreen({0, 0, -1}).z, 0);
}

TEST(CameraView, WorldToScreenRoundTrip) {
  const CameraView views[] = {
      {.position = {3, 8, -12}, .rotation = fromEuler(28, 35, 0), .fieldOfView = 40},
      {.position = {-4, 2, 6}, .rotation = fromEuler(-10, 200, 15), .viewport = {320, 0, 333, 501}},
      {.position = {0, 20, 0}, .rotation = fromEuler(90, 0, 0), .orthographicSize = 7},
  };
  for (const CameraView& view : views)
    for (Vec3 local : {Vec3(0, 0, 5), Vec3(2, -1, 9), Vec3(-6, 3, 40), Vec3(1, 1, -3)}) {
      const Vec3 world = view.position + view.rotation * local;
      const Vec3 screen = view.toScreen(world);
      EXPECT_NEAR(screen.z, local.z, 1e-4f);
      expectNear(view.toWorld(screen), world);
      if (local.z < 0) continue;
      const Ray ray = view.rayThrough(Vec2(screen));
      EXPECT_NEAR(length(ray.direction), 1, 1e-5f);
      expectNear(ray.at(dot(world - ray.origin, ray.direction)), world);
    }
}

}  // namespace
}  // namespace engine
