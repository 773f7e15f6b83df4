/*
 * Loads small JSON tables and checks what the lookups return for absent fields, absent rows and
 * repeated keys.
 */
#include "battle/fx/item_transfrom_script.h"

#include "battle/fx/item_effect_transfrom_script.h"
#include "game_test.h"

namespace {
using ItemTransfromScriptTest = GameTest;
}

TEST_F(ItemTransfromScriptTest, MissingEntryUsesDefaults) {
  content->add("item_transfrom", R"([{"hero_id": 7, "part": 3, "postionY": 0.5, "scaleX": 2}])");
  ASSERT_TRUE(ItemTransfromScript::INIT());
  EXPECT_EQ(ItemTransfromScript::GET_PART(7), ItemTransfromScript::Bone);
  EXPECT_EQ(ItemTransfromScript::GET_POSITION(7), engine::Vec3(0, 0.5f, 0));
  EXPECT_EQ(ItemTransfromScript::GET_SCALE(7), engine::Vec3(2, 1, 1));
  // Hero 8 has no row and still gets a part and a scale of 1, whereas hero 7 only has its missing
  // axes filled in.
  EXPECT_EQ(ItemTransfromScript::GET_PART(8), ItemTransfromScript::Left);
  EXPECT_EQ(ItemTransfromScript::GET_SCALE(8), engine::Vec3(1));

  // A repeated hero makes loading fail, and the table then counts as not loaded, although the
  // first load succeeded.
  content->add("item_transfrom", R"([{"hero_id": 7}, {"hero_id": 7}])");
  EXPECT_FALSE(ItemTransfromScript::INIT());
  EXPECT_FALSE(ItemTransfromScript::IS_INIT());
}

TEST_F(ItemTransfromScriptTest, FirstSkinEntryIsUsed) {
  // Repeated skins are accepted here and the first wins. The row for skin 4 also names an item, so
  // the skin lookup passes over it.
  content->add("item_effect_transfrom",
               R"([{"skin_id": 3, "left_bone_name": "a"}, {"skin_id": 3}, {"item_id": 1, "skin_id": 4}])");
  ASSERT_TRUE(ItemEffectTransfromScript::INIT());
  EXPECT_EQ(ItemEffectTransfromScript::GET_SKIN(3)->left_bone_name, "a");
  EXPECT_EQ(ItemEffectTransfromScript::GET_SKIN(4), nullptr);
  EXPECT_EQ(ItemEffectTransfromScript::GET_SKIN(0), nullptr);
}
