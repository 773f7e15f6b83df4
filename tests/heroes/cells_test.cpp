/*
 * Tests single cells of the hero and inventory views without opening a screen. Each cell is copied
 * from its shipped object, filled by `SetData` and then compared with the player's records. After
 * a test changes those records, it calls the cell's own update to make the change visible.
 */
#include "core/tables/lang.h"
#include "data/player_test.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/spray_script.h"
#include "engine/base/format.h"
#include "engine/data/packages.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "heroes/hero_face.h"
#include "heroes/inventory/item_panel.h"
#include "heroes/inventory/mod_panel.h"
#include "heroes/inventory/spray_panel.h"

using namespace engine;

struct HeroCellsTest : PlayerTest {
  using Kind = RecordManager::Kind;

  HeroCellsTest() {
    addContentFolders();
    Lang::Instance()->init();
    login();
  }
  // Any warning or error during a test fails it, even where the cell looks right.
  ~HeroCellsTest() override { EXPECT_EQ(log.all(), ""); }

  template <class Cell>
  static Ref<Cell> make(const char* name) {
    // Works on a copy, so changes to the cell don't reach the loaded object that other tests use.
    return copy(Resources::Load<SceneObject>(name))->get<Cell>();
  }
  template <class Cell>
  static std::string padlock(const Ref<Cell>& cell) {
    return std::string(cell->Unlock->active() ? "open" : "") + (cell->Lock->active() ? "closed" : "");
  }
};

TEST_F(HeroCellsTest, FaceShowsExplorationState) {
  const auto face = make<HeroFace>("HeroFace");
  face->SetData(HeroData::GET(1));
  EXPECT_EQ(face->Face->sprite(), Resources::Load<Sprite>("face/f_maren"));
  // Puts a hero into exploration slot 0 with an end relative to the current time, then returns
  // whether the face shows work and a waiting reward.
  const auto marks = [&](int hero, int secondsLeft) {
    HeroData::SET_EXPLORATION(0, hero, std::to_string(std::int64_t(Date::utcNow().toUnix()) + secondsLeft), 1);
    face->RefeshHeroData();
    return std::pair(face->Work->active(), face->WorkReward->active());
  };
  EXPECT_EQ(marks(1, 600), std::pair(true, false));
  EXPECT_EQ(marks(1, -600), std::pair(false, true));
  // The slot now belongs to hero 2, so the face of hero 1 shows neither mark.
  EXPECT_EQ(marks(2, -600), std::pair(false, false));
}

TEST_F(HeroCellsTest, ModCellShowsCountAndLockOnlyInInventory) {
  const auto cell = make<ModPanel>("ModPanel");
  const int mod = first<ModScript>(UIDefine::RARE);
  user.IncMod(mod, 3);
  cell->SetData(ModPanel::WITH_COUNT, mod, false);
  EXPECT_EQ(cell->NameText->text(), ModScript::GET(mod)->GetNameWithColor() + " x\u00A03");
  EXPECT_EQ(padlock(cell), "open");
  cell->ChangeLock();
  EXPECT_TRUE(records.IsLockItem(Kind::Mod, mod));
  EXPECT_EQ(padlock(cell), "closed");
  // The count stays at 3, but the padlock disappears although the mod is still locked.
  EXPECT_EQ(cell->UpdateCount(true), 3);
  EXPECT_EQ(padlock(cell), "");

  cell->SetData(ModPanel::NAME, 987654, false);
  // An unknown id leaves the previous mod in the cell, while 0 empties it.
  EXPECT_EQ(cell->ModID(), mod);
  cell->SetData(ModPanel::NAME, 0, false);
  EXPECT_EQ(cell->NameText->text(), "--");
  EXPECT_EQ(cell->UpdateCount(false), 0);
}

TEST_F(HeroCellsTest, UnavailableItemIsGrey) {
  const auto cell = make<ItemPanel>("ItemPanel");
  cell->SetData(ItemPanel::WITH_COUNT, 1, true);
  // A material on the image is what makes it grey. It has to go once a copy is owned.
  EXPECT_TRUE(cell->MainImage->material());
  user.IncItem(1, 1);
  cell->UpdateCount(true);
  EXPECT_FALSE(cell->MainImage->material());
}

TEST_F(HeroCellsTest, OnlyLowRankSpraysCanBeLocked) {
  const auto cell = make<SprayPanel>("SprayPanel");
  for (const auto rank : {UIDefine::RARE, UIDefine::LEGENDARY}) {
    cell->SetData(SprayScript::GET(first<SprayScript>(rank)), false);
    cell->ChangeLock();
    // For a legendary spray the request to lock is ignored, and no padlock is shown at all.
    EXPECT_EQ(records.IsLockItem(Kind::Spray, cell->ID()), rank == UIDefine::RARE);
    EXPECT_EQ(padlock(cell), rank == UIDefine::RARE ? "closed" : "");
    EXPECT_EQ(cell->Count->text(), " x 0");
  }
  cell->SetData(nullptr, true);
  EXPECT_EQ(cell->Count->text(), "--");
  // An empty cell stays usable, unlike one with a spray set with the same flag below.
  EXPECT_TRUE(cell->object().get<Button>()->isUsable());
  cell->SetData(SprayScript::GET(1), true);
  EXPECT_FALSE(cell->object().get<Button>()->isUsable());
  EXPECT_EQ(padlock(cell), "");
}
