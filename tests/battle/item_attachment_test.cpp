/*
 * Puts an item built from JSON into the hands of a small JSON skeleton and checks the bone it
 * hangs on, its offset and the glow that is lit. The fixture loads the tables, copies one item row
 * and registers a prefab under that item's image number, which has to happen before anything is
 * equipped. The last test takes the other direction: values read from a placed object go into the
 * tables, to disk and back.
 */
#include "battle/fx/item_effect_transfrom_script.h"
#include "battle/fx/item_transfrom_script.h"
#include "core/assets/edited_content.h"
#include "core/assets/object_pool.h"
#include "data/player_test.h"
#include "data/tables/item_script.h"
#include "engine/data/template.h"
#include "engine/scene/world.h"

using namespace engine;

struct ItemAttachmentTest : PlayerTest {
  ItemAttachmentTest() {
    content->add("item_transfrom", R"([{"hero_id": 1, "part": 2, "postionY": 0.5, "scaleX": 2}])");
    loadTables();
    // A copy, so that rank and grade can be changed without touching the loaded table.
    item = *ItemScript::GET(1);
    item.Rank = UIDefine::LEGENDARY;
    ObjectPool::Instance()->loadingprefabs->prefabs["item_" + std::to_string(item.ImageID)] = build(
        R"({"name": "item_)" + std::to_string(item.ImageID) + R"(", "children": [{"name": "w001"}, {"name": "item_)" +
        std::to_string(item.ImageID) + R"(", "children": [
          {"name": "TagItemEffectR", "children": [{"name": "0"}, {"name": "1"}, {"name": "2"}]}]}]})");
  }
  static GameObject build(const std::string& json) { return buildObjects(json, "test", *create("holder")); }
  // The grade is written to the shared item and stays until the next call.
  GameObject equip(ItemTransfromScript::Part part, int grade, bool changes = true) {
    item.Grade = grade;
    return ItemTransfromScript::EQUIP_ITEM(hero, 1, &item, part, changes);
  }
  // Joins the names of the lit levels, so none gives "" and two at once would show as "02". An
  // item with the tag must already hang on the hero, because the search result is dereferenced.
  std::string glow() const {
    std::string shown;
    for (const auto& level : hero->findByName("TagItemEffectR")->children())
      shown += level->active() ? level->name : "";
    return shown;
  }

  ItemScript item;
  // Two left hands show which one is preferred, and the finger shows what must survive when an
  // item is replaced.
  const GameObject hero = build(R"({"name": "maren", "children": [{"name": "Bip001 L Hand"},
      {"name": "Bip002 L Hand"}, {"name": "Bip001 R Hand", "children": [{"name": "R Finger0"}]}]})");
};

TEST_F(ItemAttachmentTest, EquipReplacesItemAndSetsGlow) {
  // Auto takes the part from the hero's row. Fields absent there count as 0 for the position and 1
  // for the scale.
  const GameObject first = equip(ItemTransfromScript::Auto, 5);
  ASSERT_TRUE(first);
  EXPECT_EQ(first->parent()->name, "Bip001 R Hand");
  EXPECT_EQ(first->localPosition(), Vec3(0, 0.5f, 0));
  EXPECT_EQ(first->localScale(), Vec3(2, 1, 1));
  EXPECT_EQ(glow(), "0");

  // The old item is destroyed, which turns its handle false. The two children are the finger and
  // the new item; grade 3 lights nothing.
  const GameObject second = equip(ItemTransfromScript::Right, 3);
  EXPECT_FALSE(first);
  EXPECT_EQ(second->parent()->childCount(), 2) << "the finger stays";
  EXPECT_EQ(glow(), "");

  EXPECT_FALSE(equip(ItemTransfromScript::Right, 9, false)) << "a skin's own weapon only takes the glow";
  EXPECT_EQ(glow(), "2");
  EXPECT_EQ(equip(ItemTransfromScript::Left, 5)->parent()->name, "Bip002 L Hand");
  EXPECT_FALSE(equip(ItemTransfromScript::Bone, 5));
  EXPECT_FALSE(ItemTransfromScript::EQUIP_ITEM(hero, 1, nullptr, ItemTransfromScript::Auto, true));
}

TEST_F(ItemAttachmentTest, FindBoneSkipsHiddenParts) {
  // With Bip002 hidden the search falls back to Bip001. The hero is inactive as well, so a bone
  // must be judged by its own flag and not by its parents'.
  hero->find("Bip002 L Hand")->setActive(false);
  hero->setActive(false);
  EXPECT_EQ(equip(ItemTransfromScript::Left, 5)->parent()->name, "Bip001 L Hand");
}

TEST_F(ItemAttachmentTest, EditedTablesAreSavedAndReloaded) {
  const GameObject glow = create("spark(Clone)");
  glow->setLocalPosition({1, 2, 3});
  ItemTransfromScript::SET(*glow, 1, "maren", ItemTransfromScript::Bone);
  // The same item is set twice, first on the left and then on the right. The second call clears
  // the left side, so "Old" must be gone below, and "(Clone)" is cut from the name.
  ItemEffectTransfromScript::SET_ITEM_DATA(glow, nullptr, item.ID, "Old", "");
  ItemEffectTransfromScript::SET_ITEM_DATA(nullptr, glow, item.ID, "", "Bone001");

  // Saving goes to the test's folder while the path is exchanged, so the shipped tables stay as
  // they are.
  const Path shipped = std::exchange(folders().content, folder.path / "content");
  EXPECT_THROW(ItemTransfromScript::SAVE(), std::runtime_error) << "nobody has opened it for editing";
  editedContent = folders().content;
  ItemTransfromScript::SAVE();
  ItemEffectTransfromScript::SAVE();
  folders().content = shipped;
  editedContent.clear();
  // Hands the saved text back as content, so that INIT reads what was written and not what is
  // still in memory.
  for (const std::string name : {"item_transfrom", "item_effect_transfrom"})
    content->add(name, readFile(folder.path / "content/packages/tables" / (name + ".json")).value());

  ASSERT_TRUE(ItemTransfromScript::INIT() && ItemEffectTransfromScript::INIT());
  EXPECT_EQ(ItemTransfromScript::GET_POSITION(1), Vec3(1, 2, 3));
  EXPECT_EQ(ItemTransfromScript::GET_PART(1), ItemTransfromScript::Bone);
  const ItemEffectTransfromScript* const entry = ItemEffectTransfromScript::GET_ITEM(item.ID);
  ASSERT_TRUE(entry);
  EXPECT_EQ(entry->left_bone_name + entry->right_effect_name, "spark");
  EXPECT_EQ(entry->right_postion_z, 3);
}
