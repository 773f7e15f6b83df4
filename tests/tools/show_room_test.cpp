/*
 * Drives the show room scene by presses and direct calls and checks the model, the cameras, the
 * glow and the saved tables afterwards. SetUp opens the scene for each test, and room gives access
 * to what can't be reached by a press. The tests of the editing tabs go the whole way: fields are
 * filled, a button saves, and the result is read back, for the two transform tables from the JSON
 * file in the content folder.
 */
#include "battle/fx/item_effect_transfrom_script.h"
#include "battle/fx/item_transfrom_script.h"
#include "data/tables/buff_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/data/json.h"
#include "engine/device/input.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/clock.h"
#include "engine/ui/text.h"
#include "engine/view/camera.h"
#include "engine/view/renderer.h"
#include "tool_test.h"
#include "tools/showroom/scene_show_room.h"
#include "tools/showroom/scene_show_room_item.h"
#include "tools/showroom/show_room_models.h"
#include "tools/small_tools.h"

using namespace engine;

namespace {

struct ShowRoomTest : ToolTest {
  void SetUp() override {
    // Asked through the class before the scene is loaded: without an open show room, buffs have to
    // count as inactive.
    EXPECT_FALSE(SceneShowRoom::getBuffActive());
    open("ShowRoom");
    room = SceneShowRoom::Instance();
  }
  // Asks the manager on each call, since Models/Next exchanges the model in the middle of a test.
  GameObject model() const { return room->modelManager->GetModel(); }
  template <class Entry>
  static std::vector<Entry> savedTable(const std::string& name) {
    std::vector<Entry> entries;
    // A result of fromJson that counts as true is a failure here, so the table has to be read
    // without complaint.
    EXPECT_FALSE(fromJson(*readText(folders().content / "packages/tables" / name), entries));
    return entries;
  }

  Ref<SceneShowRoom> room;
};

TEST_F(ShowRoomTest, ModelsPlayAllClipsAndABuff) {
  const GameObject first = model();
  // The first model has to be tested before the comparison, which would otherwise end the round at
  // once; the loop ends when Next has come back to it.
  do {
    for (const auto& button : findShown("Moves")->children()) {
      const Ref<ClipState> clip = model()->get<ClipPlayer>()->state(button->name);
      // A button whose name is no clip of this model is passed over.
      if (!clip) continue;
      go("Moves/" + button->name);
      EXPECT_TRUE(model()->get<ClipPlayer>()->isPlaying(button->name)) << model()->name << " " << button->name;
      app->runFor(clip->length());
    }
    go("buffList/101");
    go("RemoveAll");
    // Checked for each model, as the check after the test couldn't tell which one had complained.
    ASSERT_EQ(log.all(), "") << model()->name;
    go("Models/Next");
  } while (model() != first);
}

TEST_F(ShowRoomTest, ListedBuffsWorkWithoutBattle) {
  for (const int id : BuffScript::GET_KEY_ALL()) {
    if (!room->buffList->find(std::to_string(id))) continue;
    room->modelManager->addBuff(id);
    app->runFor(1.1f);
    go("RemoveAll");
    ASSERT_EQ(log.all(), "") << id;
  }
}

TEST_F(ShowRoomTest, SkillCameraStopsUnlessLooped) {
  // The skill camera has to have taken the main camera's place; both active, or neither, doesn't
  // count as running.
  const auto runs = [this] { return room->skillCamera->object().active() && !room->mainCamera->object().active(); };
  go("ChainCamera");
  EXPECT_TRUE(runs());
  app->runFor(5);
  EXPECT_FALSE(runs());
  // Loop is a toggle. On, it keeps the camera running past the 5 seconds that ended it above; off
  // again, it ends the run within the few frames that go waits.
  go("Loop");
  go("ChainCamera");
  app->runFor(5);
  EXPECT_TRUE(runs());
  go("Loop");
  EXPECT_FALSE(runs());
}

TEST_F(ShowRoomTest, ItemTransformIsEditedAndSaved) {
  go("ItemTab");
  room->ItemSelect->setSelected(1);
  go("leftHand");
  room->inputs[0]->focus();
  // Tab leads from field 0 to 1, then to 2, and from the last back to 0.
  for (const int reached : {1, 2, 0}) {
    input().feedKeyDown(Key::Tab);
    input().feedKeyUp(Key::Tab);
    app->frames(2);
    EXPECT_TRUE(room->inputs[std::size_t(reached)]->isFocused()) << reached;
  }
  room->inputs[1]->setText("0.25");
  // This is no number. The valid fields have to be saved all the same, and nothing may be logged.
  room->inputs[2]->setText("far");
  // The same three fields now stand for the scale, so the 2 typed next goes to scaleX, while the
  // 0.25 typed before stays postionY.
  go("toggleScale");
  room->inputs[0]->setText("2");
  go("SaveItem");
  const auto entry = savedTable<ItemTransfromScript>("item_transfrom.json").front();
  EXPECT_EQ(std::tuple(entry.hero_id, entry.part, entry.postionY, entry.scaleX),
            std::tuple(1, ItemTransfromScript::Left, 0.25f, 2.f));

  room->ItemSelect->setSelected(2);  // uses the saved transform, as a battle does
  const GameObject grip = model()->get<SceneShowRoomItem>()->item.object;
  EXPECT_EQ(std::tuple(grip->parent()->name, grip->localPosition().y), std::tuple("Bip001 L Hand", 0.25f));
}

TEST_F(ShowRoomTest, GlowTransformIsEditedAndSaved) {
  while (StageUnitScript::ofFigure(model()->name) != StageUnitScript::GET(10)) go("Models/Next");
  go("GlowTab");
  for (const int item : {1, 2}) findShown("items")->get<Dropdown>()->setSelected(item);
  findShown("controls/Position/Y")->get<TextInput>()->setText("0.5");
  go("SaveGlow");
  const auto entries = savedTable<ItemEffectTransfromScript>("item_effect_transfrom.json");
  // Looked up by its key, so the order of the table doesn't matter.
  const auto entry = std::ranges::find(entries, 10, &ItemEffectTransfromScript::item_id);
  ASSERT_NE(entry, entries.end());
  EXPECT_EQ(std::tuple(entry->right_postion_y, entry->right_effect_name), std::tuple(0.5f, "item_glow"));
}

TEST_F(ShowRoomTest, DyesAreShownAndSaved) {
  go("DyeTab");
  const Ref<ShaderColorSelector> selector = findFirst<ShaderColorSelector>();
  // Text that is no colour gives transparent black; "00FF00" is read as 00, FF, 00, thus 0, 1, 0,
  // with full alpha.
  for (const auto& [text, color] : {std::pair("green!", Color{0, 0, 0, 0}), {"00FF00", Color{0, 1, 0, 1}}}) {
    findShown("typed")->get<TextInput>()->setText(text);
    EXPECT_EQ(selector->object().get<Renderer>()->material().colors["_MaskColor"], color);
  }
  go("Keep");
  // Emptied first, so that the colour can come back only from what Keep has saved.
  selector->colors.clear();
  selector->load();
  EXPECT_EQ(selector->colors.back(), "00FF00");
}

TEST_F(ShowRoomTest, FrameRateIsShown) {
  const GameObject label = create("Rate", findShown("Interface"));
  label->add<Text>();
  label->add<ShowFps>();
  app->runFor(0.7f);
  EXPECT_EQ(label->get<Text>()->text(), std::to_string(targetFrameRate()) + " fps");
}

}  // namespace
