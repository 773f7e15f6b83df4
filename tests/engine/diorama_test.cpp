/*
 * Paints small scenes in memory and compares single pixels with the colour expected at a point of
 * the world. Tests fill the diorama, call paint() and look up the result with at(), which projects
 * through the current view, so the view must not change between the two. Diorama, view and screen
 * carry over from one paint() to the next within a test. Other checks cover target sizes, equal
 * output from the instruction sets, and the built-in meshes.
 */
#include "engine/draw/diorama_painter.h"

#include "engine/draw/lanes.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace engine {
namespace {

constexpr Pixel red = 0xFFFF0000, green = 0xFF00FF00, blue = 0xFF0000FF, black = 0xFF000000;

CardPicture plainPicture(Pixel color) { return CardPicture(Bitmap(16, 16, toColor(color))); }

// Paints on a small screen, with a black background. The camera is at the origin and looks along z.
struct DioramaTest : testing::Test {
  static constexpr int width = 64, height = 48;
  Diorama diorama{.background = {.kind = Background::Kind::plain, .top = {0, 0, 0, 1}}};
  // The angle is the vertical one: at depth 5 the view reaches 5 up and down, and 5 * 64 / 48 =
  // 6.67 to each side.
  CameraView view{.fieldOfView = 90, .viewport = {0, 0, width, height}};
  DioramaPainter painter;
  Bitmap screen{width, height, Color::rgb(0x123456)};

  void paint() { painter.paint(diorama, view, screen); }
  // Returns the colour of the pixel at which a point of the world is seen.
  Pixel at(Vec3 world) const {
    const Vec3 point = view.toScreen(world);
    // Screen points count y upward, rows of the bitmap count downward: y = 10 lies in row 48 - 1 -
    // 10 = 37.
    return toPixel(screen.at(int(point.x), height - 1 - int(point.y)));
  }
};

TEST_F(DioramaTest, DepthTestWorksInAnyOrder) {
  const CardPicture redPicture = plainPicture(red), greenPicture = plainPicture(green),
                    bluePicture = plainPicture(blue);
  // A card's position is the middle of its lower edge: the red one reaches from x = -1 to 1 and
  // from y = -1 to 1.
  diorama.cards = {{.picture = &redPicture, .position = {0, -1, 4}, .size = {2, 2}},
                   {.picture = &greenPicture, .position = {1, -1, 5}, .size = {2, 2}},
                   {.picture = &bluePicture, .position = {0, -4, 8}, .size = {8, 8}}};
  // A half-transparent black card in front of the others halves the brightness of what is behind it.
  diorama.cards.push_back(
      {.picture = &bluePicture, .position = {0, 0.2f, 2}, .size = {4, 4}, .colors = {.tint = {0, 0, 0, 0.5f}}});
  paint();
  EXPECT_EQ(at({0, -0.5f, 4}), red);
  EXPECT_EQ(at({1.6f, -0.5f, 5}), green);
  EXPECT_EQ(at({-3, -2, 8}), blue);
  EXPECT_NEAR(at({-3, 2, 8}) & 0xFF, 128, 1);

  const Bitmap expected = screen;
  // Depths were listed as 4, 5, 8, 2. Once sorted, the transparent card comes before all that
  // shows through it, and the pixels must still be the same.
  std::sort(diorama.cards.begin(), diorama.cards.end(),
            [](const Card& a, const Card& b) { return a.position.z < b.position.z; });
  paint();
  EXPECT_TRUE(std::ranges::equal(screen.pixels(), expected.pixels()));
  std::reverse(diorama.cards.begin(), diorama.cards.end());
  paint();
  EXPECT_TRUE(std::ranges::equal(screen.pixels(), expected.pixels()));
}

TEST_F(DioramaTest, CrossingCardsHideEachOtherInPart) {
  const CardPicture redPicture = plainPicture(red), greenPicture = plainPicture(green);
  // The cards cross at x = 0. Turned by 45 degrees, the red one comes nearer on the right and the
  // green one on the left, so neither is in front as a whole and depth must decide at each pixel.
  diorama.cards = {
      {.picture = &redPicture, .position = {0, -2, 5}, .rotation = fromEuler(0, 45, 0), .size = {4, 4}},
      {.picture = &greenPicture, .position = {0, -2, 5}, .rotation = fromEuler(0, -45, 0), .size = {4, 4}}};
  diorama.light = {.color = {1, 1, 1, 1}, .ambient = {1, 1, 1, 1}};
  paint();
  const Pixel left = at({-1, 0, 5}), right = at({1, 0, 5});
  EXPECT_GT(left & 0xFF00, left >> 16 & 0xFF);
  EXPECT_GT(right >> 16 & 0xFF, right & 0xFF00);
}

TEST_F(DioramaTest, CardWindowRepeatsPicture) {
  Bitmap sheet(32, 32, toColor(blue));  // the upper half becomes red and green
  for (int y = 0; y < 16; ++y)
    for (int x = 0; x < 32; ++x) sheet.set(x, y, toColor(x < 16 ? red : green));
  const CardPicture picture(sheet);
  // The window gives an offset and a size in parts of the picture, with y counted from below, and
  // it wraps around. With x = -7.25, the first column looks at -7.25 + 0.125 = -7.125, which is
  // 0.875 of the picture: green. With y = 0.5, the row at height 0.75 looks at 1.25, thus 0.25:
  // blue.
  const struct {
    Rect window;
    std::array<Pixel, 4> upperRow;
  } cases[] = {{{0, 0, 1, 1}, {red, red, green, green}},
               {{0.5f, 0.5f, 0.5f, 0.5f}, {green, green, green, green}},
               {{-7.25f, 0, 1, 1}, {green, red, red, green}},
               {{0, 0.5f, 1, 1}, {blue, blue, blue, blue}},
               {{0, 0, 2, 1}, {red, green, red, green}}};
  for (const auto& c : cases)
    for (const float fold : {0.f, 1.f}) {
      diorama.cards = {{.picture = &picture, .position = {0, -4, 5}, .size = {8, 8}, .fold = fold, .window = c.window}};
      paint();
      for (std::size_t i = 0; i < 4; ++i)
        EXPECT_EQ(at({-3 + 2 * float(i), 2, 5}), c.upperRow[i]) << c.window.x << ", quarter " << i;
      EXPECT_EQ(at({4.5f, 2, 5}), at({0, 4.8f, 5}));  // nothing spills over
    }
}

TEST_F(DioramaTest, ThingsBehindCameraAreClipped) {
  const CardPicture picture = plainPicture(green);
  diorama.pages = {{.center = {0, -1, 0}, .color = {0, 0, 1, 1}, .lineSpacing = 0}};
  // Card and box both run from z = -10 to 10, through the plane of the camera, where points can't
  // be projected, so only their front parts may appear.
  diorama.cards = {{.picture = &picture, .position = {1, -1, 0}, .rotation = fromEuler(0, 90, 0), .size = {20, 2}}};
  diorama.shapes = {
      {.mesh = &Mesh::box(), .position = {-2, 0, 0}, .scale = {1, 1, 20}, .color = {1, 0, 0, 1}, .edgeWidth = 0}};
  paint();
  EXPECT_EQ(at({0, -1, 5}), blue);
  EXPECT_EQ(at({0, 2, 5}), black);
  EXPECT_GT(at({1, 0, 4}) & 0xFF00, 0x8000);
  EXPECT_GT(at({-1.5f, 0, 4}) >> 16 & 0xFF, 0x80);
}

TEST_F(DioramaTest, FiguresStandAndFaceTheViewer) {
  const CardPicture picture = plainPicture(green);
  diorama.figures = {{.picture = &picture, .position = {2, -1, 0}, .height = 2, .shadow = 0}};
  for (float yaw : {0.f, 70.f, 180.f}) {
    // The camera circles the figure at a distance of 5 and looks at it. The figure stands from y =
    // -1 to 1, so 0.7 lies inside and 1.3 outside.
    view.position = Vec3(2, 0, 0) - fromEuler(0, yaw, 0) * Vec3(0, 0, 5);
    view.rotation = fromEuler(0, yaw, 0);
    paint();
    EXPECT_EQ(at({2, 0.7f, 0}), green) << yaw;
    EXPECT_EQ(at({2, -0.7f, 0}), green) << yaw;
    EXPECT_EQ(at({2, 1.3f, 0}), black) << yaw;
    EXPECT_EQ(at({2, -1.3f, 0}), black) << yaw;
  }
}

TEST_F(DioramaTest, FiguresFlipFoldAndDissolve) {
  Bitmap halves(32, 32, toColor(green));
  for (int y = 0; y < 32; ++y)
    for (int x = 0; x < 16; ++x) halves.set(x, y, toColor(red));
  const CardPicture picture(halves);
  diorama.figures = {{.picture = &picture, .position = {0, -2, 4}, .height = 4, .shadow = 0}};
  Figure& figure = diorama.figures[0];
  paint();
  EXPECT_EQ(at({-1, 1, 4}), red);
  EXPECT_EQ(at({1, 1, 4}), green);

  figure.flipped = true;
  paint();
  EXPECT_EQ(at({-1, 1, 4}), green);
  EXPECT_EQ(at({1, 1, 4}), red);

  // The upper half turns back behind the lower one. Its old place is empty, while the front still
  // shows below, red because the figure is still flipped.
  figure.fold = 179;
  paint();
  EXPECT_EQ(at({1, 1, 4}), black);
  EXPECT_EQ(at({1, -1, 4}), red);

  // If the figure is folded toward the viewer, its blank back shows.
  figure.fold = -179;
  paint();
  const Pixel back = at({1, -1, 4});
  // Neither half of the picture has any blue, so this must be the back.
  EXPECT_GT(back & 0xFF, 0x80);
}

TEST_F(DioramaTest, RibbonsAndRingsOnTheGround) {
  view.position = {0, 10, 0};
  view.rotation = fromEuler(90, 0, 0);
  diorama.pages = {{.color = toColor(green), .lineSpacing = 0}};
  // Width goes inward from the radius: the first ring covers distances 3 to 4 from its centre. The
  // second, as wide as its radius, is a filled quarter around +x, which leaves out the point
  // straight along +z.
  diorama.rings = {{.center = {0, 0, 2}, .radius = 4, .width = 1, .color = toColor(red)},
                   {.center = {-8, 0, 0}, .radius = 3, .width = 3, .color = toColor(blue), .yaw = 90, .angle = 90}};
  const RibbonPoint points[] = {{{6, 0, -6}, 1, toColor(blue)}, {{6, 0, 6}, 1, toColor(blue)}};
  diorama.ribbons = {{.points = points, .onGround = true}};
  paint();
  EXPECT_EQ(at({0, 0, 2}), green);
  EXPECT_EQ(at({0, 0, 5.5f}), red);
  EXPECT_EQ(at({3.5f, 0, 2}), red);
  EXPECT_EQ(at({-6.5f, 0, 0}), blue);
  EXPECT_EQ(at({-8, 0, 2}), green);
  EXPECT_EQ(at({6, 0, 5}), blue);
  EXPECT_EQ(at({6, 0, 7}), green);
}

TEST_F(DioramaTest, EveryTargetSizeAndViewportWorks) {
  const CardPicture picture = plainPicture(green);
  diorama.pages = {{}};
  diorama.figures = {{.picture = &picture, .position = {0, -0.5f, 3}, .height = 40, .tilt = 20, .fold = 60}};
  diorama.shapes = {{.mesh = &Mesh::sphere(), .position = {0, 0, 2}}};
  diorama.rings = {{.center = {0, -1, 2}}};
  for (auto [w, h] : {std::pair{1, 1}, {1, 7}, {13, 1}, {37, 23}}) {
    Bitmap small(w, h);
    view.viewport = {0, 0, float(w), float(h)};
    painter.paint(diorama, view, small);
    // An opaque pixel has 255 as its alpha, so a zero means a pixel that wasn't painted.
    EXPECT_EQ(std::ranges::count(small.pixels(), 0u), 0);
  }
  diorama.clear();
  view.viewport = {10, 10, 20, 10};
  paint();
  // The viewport holds 20 * 10 pixels of black background; the rest keeps the colour that the
  // fixture gave the screen.
  EXPECT_EQ(std::ranges::count(screen.pixels(), black), 200);
  EXPECT_EQ(toPixel(screen.at(10, height - 1 - 10)), black);
}

TEST_F(DioramaTest, LaterCameraDrawsOverEarlier) {
  const CardPicture redPicture = plainPicture(red), greenPicture = plainPicture(green);
  diorama.cards = {{.picture = &redPicture, .position = {0, -1, 2}, .size = {2, 2}}};
  paint();
  // Without a background the old pixels stay, but depth starts anew: green at depth 8 covers red
  // at depth 2. Seen at depth 2 it spans only x = -0.25 to 0.25, so red remains at 0.8.
  diorama.background.kind = Background::Kind::none;
  diorama.cards = {{.picture = &greenPicture, .position = {0, -1, 8}, .size = {2, 2}}};
  paint();
  EXPECT_EQ(at({0, 0, 8}), green);
  EXPECT_EQ(at({0.8f, 0, 2}), red);
}

// Returns a picture of noise and plain parts, which are drawn in different ways.
CardPicture speckledPicture(int size) {
  Bitmap sheet(size, size);
  for (int y = 0; y < size; ++y)
    for (int x = 0; x < size; ++x) {
      const std::uint32_t noise = std::uint32_t(x * 7919 + y * 104729) * 2654435761u;
      // Squares of 24 pixels alternate between noise and one colour, which is opaque in the left
      // half and fully transparent in the right.
      const bool isPlain = (x / 24 + y / 24) % 2 == 0;
      sheet.set(x, y, isPlain ? Color::rgb(0x3A7B2C, x < size / 2 ? 1 : 0) : toColor(noise | 0xFF000000));
    }
  return CardPicture(sheet);
}

TEST_F(DioramaTest, InstructionSetsPaintTheSamePixels) {
  const CardPicture large = speckledPicture(300), small = speckledPicture(50);
  diorama.pages = {{.center = {0, -3, 0}}};
  diorama.fog = {.start = 5, .end = 60};
  diorama.cards = {{.picture = &large, .position = {-4, -2.9f, 3}, .rotation = fromEuler(90, 0, 0), .size = {9, 9}},
                   {.picture = &large, .position = {3, -2, 30}, .rotation = fromEuler(0, 30, 8), .size = {30, 30}},
                   {.picture = &small, .position = {-4, -3, 9}, .size = {7, 9}, .fold = 25},
                   {.picture = &small, .position = {2, 1, 8}, .size = {9, 4}}};
  diorama.figures = {{.picture = &small, .position = {0, -3, 5}, .height = 4, .flipped = true, .tilt = 20},
                     {.picture = &large, .position = {3, -3, 6}, .height = 5},
                     {.picture = &small, .position = {4, -3, 5}, .height = 3, .colors = {.tint = {1, 0.5f, 1, 0.6f}}}};
  diorama.marks = {{.position = {-2, 0, 4}, .size = {3, 3}, .angle = 30, .colors = {.additive = true}}};
  diorama.rings = {{.center = {0, -2.9f, 6}, .radius = 3, .width = 0.5f, .color = Color::rgb(0x3366FF, 0.5f)}};
  diorama.shapes = {{.mesh = &Mesh::sphere(), .position = {5, 2, 9}, .scale = {3, 3, 3}}};
  view.viewport = {0, 0, 333, 200};
  screen = Bitmap(333, 200);
  const LaneForm widest = laneForm;
  // The plain form gives the reference, and the loop steps down to it from the form in use at the
  // start. The setting outlives this test, so it's put back at the end.
  laneForm = LaneForm::plain;
  paint();
  const Bitmap expected = screen;
  for (laneForm = widest; laneForm != LaneForm::plain; laneForm = LaneForm(int(laneForm) - 1)) {
    paint();
    EXPECT_TRUE(std::ranges::equal(screen.pixels(), expected.pixels())) << int(laneForm);
  }
  laneForm = widest;
}

TEST(Mesh, BuiltInSolidsAreClosedAndFaceOutward) {
  for (const Mesh* mesh : {&Mesh::box(), &Mesh::sphere(), &Mesh::cylinder(), &Mesh::cone()}) {
    for (const Mesh::Edge& edge : mesh->edges()) EXPECT_NE(edge.left, edge.right);
    Vec3 low(1), high(-1);
    for (Vec3 point : mesh->points()) {
      low = glm::min(low, point);
      high = glm::max(high, point);
    }
    EXPECT_TRUE(nearlyEqual(high, -low));
    for (const Triangle& triangle : mesh->triangles()) {
      const auto [a, b, c] = triangle.corners;
      const auto points = mesh->points();
      // The sum of the corners points from the origin toward the middle of the triangle, so a
      // positive product means that the normal leads outward. Corners (1,0,0), (0,1,0) and (0,0,1)
      // give the normal (1,1,1) and a product of 3.
      EXPECT_GT(dot(cross(points[b] - points[a], points[c] - points[a]), points[a] + points[b] + points[c]), 0);
    }
  }
}

}  // namespace
}  // namespace engine
