#include "engine/draw/bitmap.h"

#include "engine/base/log.h"
#include "engine/draw/dye.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr Color red{1, 0, 0, 1}, clear{0, 0, 0, 0};

constexpr const char* redHalf = R"(<svg xmlns="http://www.w3.org/2000/svg" width="20" height="10">
<rect width="10" height="10" fill="#F00"/></svg>)";

}  // namespace

TEST(Bitmap, PngRoundTrip) {
  Bitmap bitmap(3, 2);
  bitmap.set(0, 0, red);
  bitmap.set(2, 1, {0, 0, 1, 0.5f});
  const auto back = decodePicture(encodePng(bitmap), "copy");
  ASSERT_TRUE(back);
  EXPECT_EQ(back->at(0, 0), red);
  EXPECT_EQ(back->at(1, 0), clear);
  EXPECT_TRUE(std::ranges::equal(back->pixels(), bitmap.pixels()));
}

TEST(Bitmap, SvgIsDrawnAtScale) {
  for (const float scale : {0.5f, 1.f, 3.f}) {
    const auto bitmap = decodePicture(redHalf, "half", scale);
    ASSERT_TRUE(bitmap);
    EXPECT_EQ(bitmap->width(), int(20 * scale));
    EXPECT_EQ(bitmap->at(int(5 * scale), int(5 * scale)), red);
    EXPECT_EQ(bitmap->at(int(15 * scale), int(5 * scale)), clear);
  }
}

TEST(Bitmap, UnsupportedSvgElementsAreLogged) {
  std::string told;
  const int id = addLogListener([&](std::string_view text, std::string_view, LogLevel) { told += text; });
  EXPECT_TRUE(decodePicture(redHalf, "half"));
  EXPECT_TRUE(decodePicture(R"(<svg width="9" height="9"><text>A</text></svg>)", "words"));
  EXPECT_EQ(told, "picture words is drawn without its <text>");
  removeLogListener(id);
}

TEST(Bitmap, InvalidBytesAreLogged) {
  int lines = 0;
  const int id = addLogListener([&](std::string_view text, std::string_view, LogLevel) {
    ++lines;
    EXPECT_NE(text.find("hero/oda"), text.npos) << text;
  });
  const std::string cut = encodePng(Bitmap(40, 40, red)).substr(0, 60);
  for (const std::string_view bytes : {std::string_view(), std::string_view("no picture"), std::string_view(cut)})
    EXPECT_FALSE(decodePicture(bytes, "hero/oda"));
  EXPECT_EQ(lines, 3);
  removeLogListener(id);
}

TEST(Bitmap, ScalingKeepsAreasAndPlainColoursExact) {
  const auto picture = decodePicture(redHalf, "half", 4);  // 80 × 40, the left half red
  for (const auto& [width, height] : {std::pair(20, 10), std::pair(31, 7), std::pair(160, 80)}) {
    const Bitmap scaled = picture->scaled(width, height);
    double sum = 0;
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x) sum += scaled.at(x, y).a;
    EXPECT_NEAR(sum / (width * height), 0.5, 0.01) << width;
    EXPECT_EQ(scaled.at(1, 1), red);
    EXPECT_EQ(scaled.at(width - 2, 1), clear);
  }
}

TEST(Bitmap, CropIsLimitedToPicture) {
  Bitmap bitmap(10, 10);
  bitmap.set(9, 9, red);
  const Bitmap corner = bitmap.cropped(8, 7, 50, 50);
  EXPECT_EQ(corner.width(), 2);
  EXPECT_EQ(corner.height(), 3);
  EXPECT_EQ(corner.at(1, 2), red);
  EXPECT_TRUE(bitmap.cropped(20, 0, 5, 5).empty());
}

TEST(Bitmap, DyeChangesOnlyClothes) {
  const Color coat = Color::rgb(0x3E7FD0), fold = Color::rgb(0x2C5FA3), skin = Color::rgb(0xF0C09A);
  Bitmap figure(10, 2, skin);
  for (int x = 0; x < 4; ++x) figure.set(x, 0, x == 0 ? fold : coat);
  figure.set(4, 0, red);
  const Bitmap green = dyed(figure, {0, 1, 0, 1});
  EXPECT_GT(green.at(1, 0).g, 0.95f);
  EXPECT_EQ(green.at(1, 0).b, 0);
  EXPECT_NEAR(green.at(0, 0).g, 0.8f, 0.05f);
  EXPECT_EQ(green.at(4, 0), red);
  EXPECT_EQ(green.at(9, 1), figure.at(9, 1));
}

TEST(Bitmap, CutoutEdgeFollowsTheFigure) {
  Bitmap figure(21, 21);
  for (int y = 8; y < 13; ++y)
    for (int x = 8; x < 13; ++x) figure.set(x, y, red);
  const Color cream = Color::rgb(0xFBF4E2);
  const Bitmap cut = withCutoutEdge(figure, 4, cream);
  ASSERT_EQ(cut.width(), 29);  // 4 more on each side
  EXPECT_EQ(cut.at(14, 14), red);
  for (const auto& [x, y] : {std::pair(8, 14), std::pair(20, 14), std::pair(14, 8), std::pair(14, 20)})
    EXPECT_EQ(cut.at(x, y), cream) << x << " " << y;
  EXPECT_EQ(cut.at(7, 14), clear);
  EXPECT_EQ(cut.at(8, 8), clear) << "corners are round";
}
