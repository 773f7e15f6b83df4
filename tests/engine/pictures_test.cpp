#include "engine/data/pictures.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(PicturesTest, ACropShowsAPartOfAnotherPicture) {
  const Ref<Sprite> whole = loadBuiltin<Sprite>("patch_2");
  ASSERT_TRUE(whole);
  const auto part =
      Sprite::read(R"({"picture": "patch_2", "x": 182, "y": 34, "width": 20, "height": 30})", "face/f_book");
  ASSERT_TRUE(part);
  EXPECT_EQ(part->name, "f_book");
  EXPECT_EQ(part->size(), Vec2(20, 30));
  EXPECT_EQ(part->bitmap.at(30, 30), whole->bitmap.at(int(182 * pixelsPerUnit) + 30, int(34 * pixelsPerUnit) + 30));
  EXPECT_FALSE(Sprite::read(R"({"picture": "hero/nobody"})", "face/f_nobody"));
}
