#include "engine/data/pictures.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <map>

#include "engine/base/files.h"
#include "engine/data/json_value.h"

using namespace engine;

TEST(PicturesTest, CropShowsPartOfAnotherPicture) {
  const Ref<Sprite> whole = loadBuiltin<Sprite>("patch_2");
  ASSERT_TRUE(whole);
  const auto part =
      Sprite::read(R"({"picture": "patch_2", "x": 182, "y": 34, "width": 20, "height": 30})", "face/f_book");
  ASSERT_TRUE(part);
  EXPECT_EQ(part->name, "f_book");
  EXPECT_EQ(part->size(), Vec2(20, 30));
  EXPECT_EQ(part->bitmap().unpacked().at(30, 30),
            whole->bitmap().unpacked().at(int(182 * pixelsPerUnit) + 30, int(34 * pixelsPerUnit) + 30));
  EXPECT_FALSE(Sprite::read(R"({"picture": "hero/nobody"})", "face/f_nobody"));
  const auto armed = Sprite::read(R"({"picture": "patch_2", "without": "sword"})", "unarmed/patch_2");
  ASSERT_TRUE(armed) << "of a server that has drawn it otherwise";
  EXPECT_EQ(armed->size(), whole->size());
}

TEST(PicturesTest, SvgSizeIsKnownBeforeDrawing) {
  const std::string block = R"(<svg width="30" height="21"><rect width="30" height="21"/></svg>)";
  const auto sprite = Sprite::read(block, "drawing");
  ASSERT_TRUE(sprite);
  const Vec2 size = sprite->size(), withEdge = sprite->cutoutSize();
  EXPECT_GT(withEdge.x, size.x);
  EXPECT_EQ(size * sprite->scale, Vec2(sprite->bitmap().width(), sprite->bitmap().height()));
  EXPECT_EQ(withEdge * sprite->scale, Vec2(sprite->cutout().width(), sprite->cutout().height()));
}

// Every drawing in the packages can be read, has a name of its own, and contains the parts that crop files show.
TEST(Content, Pictures) {
  std::map<std::string, Bitmap> drawings;
  std::vector<Path> windows;
  for (const auto& file : std::filesystem::recursive_directory_iterator(folders().content / "packages")) {
    const Path& path = file.path();
    if (path.extension() == ".crop") windows.push_back(path);
    if (path.extension() != ".svg") continue;
    SCOPED_TRACE(path);
    const std::optional<Bitmap> drawing = decodePicture(*readFile(path), path.string());
    ASSERT_TRUE(drawing);
    EXPECT_TRUE(std::ranges::any_of(drawing->pixels(), [](Pixel pixel) { return pixel != 0; })) << "empty";
    EXPECT_TRUE(drawings.emplace(path.stem().string(), *drawing).second) << "a second one of this name";
  }
  EXPECT_FALSE(drawings.empty());
  for (const Path& path : windows) {
    SCOPED_TRACE(path);
    const JsonValue window = parseJson(*readFile(path));
    // Without a width, the file shows a whole figure without the item in its hand. The figure may be in
    // content/builtin, which isn't read here.
    if (!window.contains("width")) continue;
    const auto figure = drawings.find(Path(window["picture"].get<std::string>()).stem().string());
    ASSERT_NE(figure, drawings.end());
    EXPECT_LE(window["x"].get<int>() + window["width"].get<int>(), figure->second.width());
    EXPECT_LE(window["y"].get<int>() + window["height"].get<int>(), figure->second.height());
  }
}
