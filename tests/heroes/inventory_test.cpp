#include "core/tables/lang.h"
#include "data/player/hero_data.h"
#include "data/records/record_manager.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "engine/ui/button.h"
#include "engine/ui/list.h"
#include "engine/view/camera.h"
#include "heroes/combine/popup_combination.h"
#include "heroes/hero_face.h"
#include "heroes/inventory/item_view.h"
#include "heroes/inventory/mod_detail.h"
#include "heroes/inventory/mod_recommend_popup.h"
#include "heroes/inventory/mod_view.h"
#include "lobby/ui_view_manager.h"
#include "rules/errors.h"
#include "screen_test.h"

using namespace engine;

struct InventoryTest : ScreenTest {
  static Preparation mods(std::vector<int> ids) { return prepared::owning(Goods().AddMod(ids)); }

  void openFor(View view, const std::string& data) {
    UIViewManager::Instance()->PushView(view, data);
    wait();
  }
  void pressTwice(const std::string& path) { go(path, 0.1f), go(path); }

  static int cellCount() { return findShown("Cells")->get<List>()->rowCount(); }
  static int chosenSlot() { return findFirst<ModDetail>()->GetEquipIndex(); }
  static bool canPress(const std::string& path) { return findShown(path)->get<Button>()->isUsable(); }
  static bool asks(const std::string& part) {
    return findFirst<PopupMessage>()->Desc->text().find(part) != std::string::npos;
  }
  static bool tells(const std::string& path, const std::string& part) { return textAt(path).find(part) != part.npos; }
};

TEST_F(InventoryTest, NewModsComeFirstAndLocksAreSaved) {
  enterLobby();
  UserData::Instance()->IncResouce(RecordTypes::Place::Combination, AddResourceData().AddMod({102, 102, 302}), "mod");
  go("Menu/Mods");
  EXPECT_EQ(textAt("DivisionButtonForNew/Text"), "New\n(2)");
  EXPECT_TRUE(tells("Tile 0/Ink/Cell/NameText", ModScript::GET(302)->name));
  go("Tile 1");
  EXPECT_EQ(textAt("Status"), ModScript::GET(102)->GetBuffStrings());
  EXPECT_FALSE(isShown("Tile 1/Ink/Cell/New") || isShown("Tile 1/Ink/Cell/Lock"));
  go("Tile 1");
  EXPECT_TRUE(isShown("Tile 1/Ink/Cell/Lock"));
  go("PathButton");
  EXPECT_EQ(textAt("Status"), ModScript::GET(102)->Drop.GetObtainPath(false));
  look("mods");
  go("DivisionButton2");
  EXPECT_TRUE(isShown("Nothing") && isShown("Detail/Empty"));
  back();

  RecordManager::Instance()->loginComplete();  // reads the files again
  EXPECT_EQ(RecordManager::Instance()->GetNewItemList(Piece::Kind::Mod), std::vector{302});
  EXPECT_TRUE(RecordManager::Instance()->IsLockItem(Piece::Kind::Mod, 102));
}

TEST_F(InventoryTest, SelectedModStaysOpenWhenMoreArrive) {
  const auto receive = [](int mod) {
    UserData::Instance()->IncResouce(RecordTypes::Place::Combination, AddResourceData().AddMod(mod), "mod");
  };
  enterLobby();
  receive(302);
  go("Menu/Mods");
  go("Tile 0");
  receive(102);
  EXPECT_EQ(textAt("DivisionButtonForNew/Text"), "New\n(1)");
  EXPECT_EQ(textAt("Status"), ModScript::GET(302)->GetBuffStrings());
}

TEST_F(InventoryTest, LobbyIsDrawnOnlyWhileVisible) {
  enterLobby();
  const Ref<Camera> camera = findObject("MainCamera")->get<Camera>();
  const auto isPainted = [&camera] { return std::ranges::count(Camera::inOrder(), camera) == 1; };
  go("Menu/Mods");
  EXPECT_FALSE(isPainted());
  back(0.1f);
  EXPECT_TRUE(isPainted());
}

TEST_F(InventoryTest, EquippingUsesModAndSelectsNextSlot) {
  enterLobby(prepared::heroesAt(25, 25) + mods({101, 101, 201}) +
             [](PlayerState& account) { account.findHero(1)->m2 = 102; });
  openFor(View::mod, ModView::BuildInitData(1, 1));
  EXPECT_TRUE(canPress("Slots/Slot2") && !canPress("Slots/Slot3") && !canPress("EquipButton"));
  go("PathButton");
  EXPECT_EQ(textAt("Status"), Lang::MSG("MOD_NOTICE_EQUIP"));
  pressTwice("Tile 0");
  EXPECT_TRUE(asks(Lang::MSG("INVENTORY_EQUIP_FOR_GOOD"))) << "the slot is empty";
  EXPECT_FALSE(RecordManager::Instance()->IsLockItem(Piece::Kind::Mod, 201));
  go("YesButton");
  EXPECT_EQ(stored().findHero(1)->m1, 201);
  EXPECT_EQ(cellCount(), 1);
  EXPECT_EQ(chosenSlot(), 0);

  go("Tile 0");
  look("mod-for-a-slot");
  go("EquipButton");
  go("YesButton");
  EXPECT_EQ(chosenSlot(), 0) << "no open slot is empty";
  EXPECT_EQ(textAt("Status"), Lang::MSG("MOD_NOTICE_EQUIP_SAME"));

  prepareAccount("Rowan", [](PlayerState& account) { account.mod_info.clear(); });
  go("Slots/Slot2");
  go("EquipButton");
  EXPECT_TRUE(asks(ModScript::GET(102)->GetNameWithColor() + " will be lost."));
  look("mod-to-be-lost");
  go("YesButton");
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(int(Error::NotOwned)));
  EXPECT_EQ(HeroData::GET(1)->ModID[2], 102);
  EXPECT_EQ(cellCount(), 1);

  PopupCombination::ResultActionMod();
  EXPECT_FALSE(isShown("EquipButton") || isShown("modRecommendButton"));
}

TEST_F(InventoryTest, SecondSuperModOnlyReplacesFirst) {
  enterLobby(prepared::rich() + prepared::heroesAt(60, 60) + mods({402}) +
             [](PlayerState& account) { account.findHero(1)->m0 = 401; });
  const int gold = stored().gold;
  openFor(View::mod, ModView::BuildInitData(1, 2));
  go("DivisionButtonForSuper");
  pressTwice("Tile 0");
  EXPECT_EQ(takeBoxText(), Lang::MSG("INVALID_SUPER_MOD"));
  go("Slots/Slot0");
  go("EquipButton");
  EXPECT_NE(findFirst<PopupMessage>()->Desc->text().find("20,000 gold and 200 chips"), std::string::npos);
  go("YesButton");
  EXPECT_EQ(stored().gold, gold - 20'000);
  EXPECT_EQ(cellCount(), 1);
}

TEST_F(InventoryTest, BestModIsByDivisionRankAndName) {
  const struct {
    std::vector<int> owned;
    int worn, best;
  } cases[] = {
      {{}, 0, 0},           {{102, 303}, 0, 102}, {{104, 303}, 0, 303},
      {{102, 103}, 0, 103}, {{302, 401}, 0, 401}, {{302, 401}, 402, 302},
  };
  for (int number = 0; const auto& [owned, worn, best] : cases) {
    logIn("Reader" + std::to_string(++number), mods(owned));
    HeroData hero(1, 20, 20);
    hero.ModID[0] = worn;
    const TableRow<ModScript> mod = bestModFor(hero, 1, BuffScript::ATTACK);
    EXPECT_EQ(mod ? mod->ID : 0, best) << number;
  }
}

TEST_F(InventoryTest, AdviceFillsSlotOrExplains) {
  enterLobby(mods({202, 102}));
  openFor(View::mod, ModView::BuildInitData(1, 0));
  go("DivisionButton1");
  const auto advice = [this](const std::string& wish) {
    go("modRecommendButton");
    go(wish);
    return textAt("luluSpeech");
  };
  go("Tile 1");
  EXPECT_EQ(advice("Wish1"), Lang::MSG("MOD_RECOMMEND_SPEECH_2"));
  go("Accept"), go("NoButton");
  EXPECT_TRUE(isShown("Tile 0/Border") && !isShown("Tile 1/Border"));
  go("EquipButton"), go("YesButton");  // the recommended mod is still selected
  EXPECT_EQ(HeroData::GET(1)->ModID[0], 202);
  EXPECT_EQ(cellCount(), 1) << "though no cell was pressed";

  EXPECT_EQ(advice("Wish1"), Lang::MSG("MOD_RECOMMEND_SPEECH_4"));
  go("OKButton");
  EXPECT_EQ(advice("Wish2"), Lang::MSG("MOD_RECOMMEND_SPEECH_4")) << "a worse mod that doesn't suit the wish either";
  go("OKButton");
  HeroData::GET(1)->ModID[0] = 0;
  EXPECT_EQ(advice("Wish2"), Lang::MSG("MOD_RECOMMEND_SPEECH_3"));
  back();
  UserData::Instance()->DecMod(102, 1);
  UserData::Instance()->IncMod(204, 1);
  HeroData::GET(1)->ModID[0] = 102;
  EXPECT_EQ(advice("Wish1"), Lang::MSG("MOD_RECOMMEND_SPEECH_4")) << "a better mod that doesn't suit the wish";
  go("OKButton");
  UserData::Instance()->DecMod(204, 1);
  EXPECT_EQ(advice("Wish2"), Lang::MSG("MOD_RECOMMEND_SPEECH_5"));
  look("no-mod");
}

TEST_F(InventoryTest, ModIsShownBeforeEquippingAfterAdvice) {
  enterLobby(mods({202, 102}));
  openFor(View::mod, ModView::BuildInitData(1, 0));
  go("DivisionButton1");
  go("Tile 1");
  for (const char* button : {"modRecommendButton", "Wish1", "Accept", "YesButton", "Tile 0"}) go(button);
  EXPECT_EQ(takeBoxText(), "");
  EXPECT_EQ(textAt("Choice/Chosen"), ModScript::GET(102)->GetNameWithColor());
}

TEST_F(InventoryTest, HeroItemsAreFilteredAndEquipped) {
  enterLobby(prepared::owning(Goods().AddItem(110)));
  go("Menu/Heroes", 2.5f);
  go("Content/" + HeroData::GET(10)->UNIT_SCRIPT->prefab);
  go("ItemSlot");
  EXPECT_FALSE(isShown("DivisionButtonTotal"));
  EXPECT_EQ(cellCount(), 2) << "not the legendary one, and not those of the other heroes";
  pressTwice("Tile 1");
  EXPECT_EQ(takeBoxText(), "") << "it carries that one";
  findFirst<ItemView>()->SelectFirstItemForTutorial();
  go("HeroButton");
  const Ref<HeroFace> carrier = findShown("HeroListGroup")->getInChildren<HeroFace>();
  EXPECT_EQ(carrier->heroData()->ID(), 10);
  EXPECT_NE(press(carrier->object()), "") << "it is only shown";
  look("item-for-a-hero");
  go("EquipButton");
  go("YesButton", 1.5f);
  EXPECT_EQ(stored().findHero(10)->i, 110);
  EXPECT_EQ(UIViewManager::Instance()->NowView(), View::hero);
  EXPECT_EQ(textAt("ItemName"), ItemScript::GET(110)->GetNameWithColor());

  HeroData::GET(10)->Item = nullptr;
  go("ItemSlot");
  pressTwice("Tile 0");
  EXPECT_EQ(takeBoxText(), "") << "the player has no other";
  EXPECT_EQ(textAt("WornStatus"), Lang::MSG("ITEM_NOTICE_EQUIP_EMPTY"));
}
