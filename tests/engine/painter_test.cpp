#include "engine/draw/painter.h"

#include <gtest/gtest.h>

#include "input_limits.h"

using namespace engine;

namespace {

constexpr Color red{1, 0, 0, 1}, blue{0, 0, 1, 1}, black{0, 0, 0, 1};

// A black picture of 720 rows, so that units are pixels.
struct PainterTest : testing::Test {
  Bitmap picture = Bitmap(1280, 720, black);
  Painter painter;

  void SetUp() override { painter.begin(picture); }
  Color at(float x, float y) const { return picture.at(int(x), 719 - int(y)); }
};

}  // namespace

TEST_F(PainterTest, PlacementsNestAndEndWithTheirScope) {
  {
    const auto outer = painter.scope();
    painter.place(Placement::at({100, 100}, 90, {2, 2}));  // x points up, y to the left
    painter.clip({0, -100, 50, 200});
    {
      const auto inner = painter.scope();
      painter.place(Placement::at({10, 0}));
      painter.fade(0.5f);
      painter.rectangle({0, 0, 10, 5}, red);
    }
    painter.rectangle({40, 0, 100, 5}, blue);
  }
  painter.rectangle({0, 0, 10, 10}, blue);
  EXPECT_NEAR(at(95, 130).r, 0.5, 0.01);
  EXPECT_EQ(at(105, 130), black);
  EXPECT_EQ(at(95, 190), blue);
  EXPECT_EQ(at(95, 210), black) << "clipped";
  EXPECT_EQ(at(5, 5), blue);
}

TEST_F(PainterTest, PanelHasRoundCornersLineAndLowerEdge) {
  painter.panel({100, 100, 200, 80}, {.fill = red, .radius = 14, .line = blue, .edge = {0, 1, 0, 1}, .edgeHeight = 4});
  EXPECT_EQ(at(200, 140), red);
  EXPECT_EQ(at(100, 140), blue);
  EXPECT_EQ(at(200, 101), Color(0, 1, 0, 1));
  EXPECT_EQ(at(200, 179), blue);
  for (const auto& [x, y] : {std::pair(101, 101), std::pair(298, 101), std::pair(101, 178), std::pair(298, 178)})
    EXPECT_EQ(at(float(x), float(y)), black) << x << " " << y;
}

TEST_F(PainterTest, PicturesAreFittedFilledAndFlipped) {
  Bitmap halves(20, 10, red);
  for (int y = 0; y < 10; ++y)
    for (int x = 10; x < 20; ++x) halves.set(x, y, blue);

  painter.picture(halves, {0, 0, 200, 100});
  EXPECT_EQ(at(20, 50), red);
  EXPECT_EQ(at(180, 50), blue);

  painter.picture(halves, {0, 200, 200, 100}, {.flipped = true});
  EXPECT_EQ(at(20, 250), blue);

  painter.picture(halves, {300, 0, 200, 100}, {.fill = {PictureFill::Horizontal, 0.25f}});
  EXPECT_EQ(at(340, 50), red);
  EXPECT_EQ(at(360, 50), black);

  painter.picture(halves, {600, 0, 100, 100}, {.fill = {PictureFill::Radial, 0.25f}});
  EXPECT_EQ(at(680, 80), blue) << "the first quarter, clockwise from the top";
  EXPECT_EQ(at(680, 20), black);
  EXPECT_EQ(at(620, 80), black);

  painter.picture(halves, {300, 200, 200, 100}, {.borders = {10, 0, 0, 0}});
  EXPECT_EQ(at(305, 250), red);
  EXPECT_EQ(at(315, 250), blue) << "the border keeps its ten pixels";
}

TEST_F(PainterTest, GrowingPictureFillsItsBox) {
  Bitmap halves(200, 100, red);
  for (int y = 0; y < 100; ++y)
    for (int x = 100; x < 200; ++x) halves.set(x, y, blue);
  const PackedBitmap packed(halves);
  for (const float width : {200.f, 240.f, 300.f, 380.f, 380.f}) {
    SCOPED_TRACE(width);
    std::ranges::fill(picture.edit(), toPixel(black));
    painter.begin(picture);
    painter.picture(packed, {100, 100, width, width / 2});
    const float middle = 100 + width / 2;
    EXPECT_GT(at(102, 102).r, 0.98f);
    EXPECT_GT(at(middle - 3, 120).r, 0.98f);
    EXPECT_GT(at(middle + 3, 120).b, 0.98f);
    EXPECT_GT(at(97 + width, 97 + width / 2).b, 0.98f);
    EXPECT_EQ(at(101 + width, 120), black);
    EXPECT_EQ(at(98, 120), black);
  }
  EXPECT_EQ(at(100, 100), red) << "at rest its edges are sharp";
  EXPECT_EQ(at(479, 289), blue);
}

TEST_F(PainterTest, ChangedBitmapIsDrawnAgain) {
  Bitmap bitmap(10, 10, red);
  painter.picture(bitmap, {0, 0, 100, 100});
  std::ranges::fill(bitmap.edit(), toPixel(blue));
  painter.picture(bitmap, {0, 0, 100, 100});
  EXPECT_EQ(at(50, 50), blue);
}

TEST_F(PainterTest, TextIsDrawnWhereItWasLaidOut) {
  const TextLayout layout = layOut("H<color=#0000FF>H", {.size = 100, .bold = true}, {300, 125});
  painter.text(layout, {100, 100}, {.color = red});
  const auto inkBetween = [&](float left, float right) {
    Color sum{0, 0, 0, 0};
    for (float x = left; x < right; ++x) sum.r += at(x, 150).r, sum.b += at(x, 150).b;
    return sum;
  };
  const float second = 100 + layout.characters[1].position.x;
  EXPECT_GT(inkBetween(100, second).r, 10);
  EXPECT_EQ(inkBetween(100, second).b, 0);
  EXPECT_GT(inkBetween(second, 300).b, 10);
}

// Projected points and unfinished animations can lead to infinite, NaN or degenerate placements.
TEST_F(PainterTest, ExtremePlacementsAreHarmless) {
  constexpr float huge = 1e30f, none = std::numeric_limits<float>::quiet_NaN();
  constexpr float endless = std::numeric_limits<float>::infinity();
  const Bitmap bitmap(20, 20, red);
  const TextLayout layout = layOut("text", {}, {100, 20});
  for (const Placement& placement :
       {Placement::at({huge, 5}), Placement::at({none, none}), Placement::at({endless, 0}, 30),
        Placement::at({300, 300}, 0, {0, 1}), Placement::at({300, 300}, 45, {1e-6f, 1}),
        Placement::at({300, 300}, 10, {2000, 20}), Placement{{1, 1}, {1, 1}, {300, 300}}}) {
    const auto scope = painter.scope();
    painter.place(placement);
    const Rect area{0, 0, 50, 1};
    painter.rectangle(area, blue);
    painter.panel(area, {.line = red, .edgeHeight = 4, .shadow = black});
    painter.picture(bitmap, area, {.borders = {5, 5, 5, 5}});
    painter.picture(bitmap, area, {.fill = {PictureFill::Radial, 0.3f}});
    painter.line({0, 0}, {50, 1}, 1, red);
    painter.text(layout, {0, 0}, {.outline = red});
    painter.clip({0, 0, 10, 10});
  }
  for (const Rect& area : {Rect{-1e9f, 0, 2e9f, 1}, Rect{0, 0, -5, 0}, Rect{0, 0, none, huge}}) {
    painter.panel(area, {});
    painter.picture(bitmap, area);
    painter.line({area.x, area.y}, {area.width, area.height}, 2, red);
  }
  painter.disc({0, 0}, 1e9f, red);
  painter.rectangle({0, 0, 10, 10}, blue);
  EXPECT_EQ(at(5, 5), blue);
}

// Seen nearly edge-on, a picture is narrower than a pixel, so that positions in it are inexact.
TEST(Painter, PutTurnedReadsWithinTheBitmap) {
  struct Case {
    int size;
    Placement placement;
  };
  Bitmap picture(1280, 720, black);
  for (const auto& [size, placement] : {Case{300, Placement::at({1178.5f, 673.5f}, 2.7f, {0.003f, -1})},
                                        Case{200, Placement::at({597.1f, 646.7f}, 2.3f, {0.002f, -1})}})
    putTurned(Surface(picture), Bitmap(size, size, red), placement);  // the sanitizer reports reads beyond the edges
}

TEST(Painter, DrawsNothingWithoutAPicture) {
  Bitmap none;
  Painter painter;
  painter.begin(none);
  painter.clip({0, 0, 10, 10});
  EXPECT_FALSE(painter.shows({0, 0, 100, 100}));
  painter.panel({0, 0, 100, 100}, {});
  painter.text(layOut("text", {}, {100, 20}), {0, 0});
  painter.picture(Bitmap(5, 5, red), {0, 0, 10, 10}, {.fill = {PictureFill::Radial, 0.5f}});
}

TEST_F(PainterTest, LargeWordInSmallTextIsLimited) {
  const std::string word = "<size=590>Ink</size>";
  const InputLimits limit(word);
  painter.place(Placement::at({640, 360}, 0, {40, 40}));
  painter.text(layOut(word, {.size = 1, .wrap = false}, {100, 100}), {0, 0}, {.color = red});
}

// With such a small tilt, rows that miss the element would meet it billions of pixels further on.
TEST_F(PainterTest, TinyTiltIsDrawnWithinThePicture) {
  for (const float tilt : {1e-3f, 1e-6f, 1e-10f, -1e-10f}) {
    const std::string input = "tilted by " + std::to_string(tilt);
    const InputLimits limit(input);
    const auto whole = painter.scope();
    painter.place({{1, tilt}, {3e-4f, 1}, {0.3f, 0.7f}});
    painter.panel({0, 640, 1280, 64}, {.fill = red});
  }
}
