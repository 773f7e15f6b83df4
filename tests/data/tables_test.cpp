// Tests the tables of items, mods, sprays and stages: values that their rows compute, and faults that make a table fail
// to load.
#include "core/tables/lang.h"
#include "data/player/hero_data.h"
#include "data/player/ui_data_manager.h"
#include "data/tables/buff_string.h"
#include "data/tables/dialog_script.h"
#include "data/tables/item_kind_script.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/spray_script.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_event_script.h"
#include "game_test.h"

using namespace engine;

namespace {

// Loads all shipped tables; tests then replace single ones.
struct TablesTest : GameTest {
  TablesTest() { UIDataManager::Instance()->Init(); }

  template <class Script>
  bool load(const std::string& text) {
    content->add(Script::GET_SCRIPT_NAME(), text);
    return Script::INIT();
  }
  // Loads one item of each kind from 1 to 10, followed by `rows`.
  bool loadItems(const std::string& rows) {
    std::string text;
    for (int kind = 1; kind <= 10; ++kind) text += item(900 + kind, kind, "0,1");
    return load<ItemScript>(text + rows);
  }
  static std::string item(int id, int kind, const std::string& rankAndGrade, const std::string& drop = "0,0,0,0,0,0,0",
                          const std::string& stats = "0,0,0,0,0,0,0,0,0,0",
                          const std::string& increments = "0,0,0,0,0,0,0,0,0,0") {
    return std::to_string(id) + ",1,0," + std::to_string(kind) + "," + stats + "," + increments + "," + rankAndGrade +
           "," + drop + ",0\n";
  }
};

std::vector<int> idsOf(const StageEventScript::Events& events) {
  std::vector<int> ids;
  for (const TableRow<StageEventScript>& event : events) ids.push_back(event->ID);
  return ids;
}

}  // namespace

TEST_F(TablesTest, ItemAbilitiesGrowWithTech) {
  ASSERT_TRUE(
      loadItems(item(5, 57, "2,7", "0,0,0,0,0,0,0", "100,0,2.5,0,0,1234.5,0.5,0,0,0", "5,9,0.25,0,0,1,0.01,0,0,0")));
  const TableRow<ItemScript> thing = ItemScript::GET(5);
  EXPECT_EQ(thing->GetAbility(0).Hp, 100);
  EXPECT_EQ(thing->GetAbility(4).Hp, 120);
  EXPECT_EQ(thing->GetAbility(4).Atk, 36);
  EXPECT_EQ(thing->GetAbilityText(false),
            "HP +100 (5)\nDefence +2.5 (0.25)\nCritical rate +1,234.50% (1.00%)\nCritical damage +150% (1%)");
  EXPECT_TRUE(thing->GetAbilityText(true).starts_with("- HP +100 (5)\n- Defence"));
  EXPECT_EQ(thing->GetDivision(), 9);
  EXPECT_EQ(thing->GetItemEffectIndex(), 1);
  EXPECT_EQ(ItemScript::GET(901)->GetItemEffectIndex(), -1);
}

TEST_F(TablesTest, InventoryIsSortedByRank) {
  ASSERT_TRUE(loadItems(item(1, 9, "0,1") + item(2, 9, "2,1") + item(101, 9, "2,1")));
  EXPECT_EQ(ItemScript::GET_DIVISIONS(8, false), (std::vector{909, 1, 2, 101}));
  // By rank and name: Ash Bow, The Anvil's Twin; an item without a name, Smith's Hammer.
  EXPECT_EQ(ItemScript::GET_DIVISIONS(8, true), (std::vector{2, 101, 909, 1}));
  EXPECT_EQ(ItemScript::GET_DIVISIONS(8, false), (std::vector{2, 101, 909, 1}));
}

TEST_F(TablesTest, FaultyItemsAreRejected) {
  const std::pair<std::string, const char*> cases[] = {
      {item(5, 0, "0,1"), "an item without a kind"},
      {item(5, 1, "0,1", "0,3;99,0,0,0,0,0"), "DropData, not found stage: 99"},
      {item(5, 1, "0,1", "0,0,0,0,77777,0,0"), "DropData, not found unit: 77777"},
      {item(5, 1, "0,1", "0,0,0,0,x;E,0,0"), "\"x\" is no whole number"},
      {item(5, 1, "0,1", "1,2,1,10,9999;E,0,1"), "DropData, Too many dropCount: 6"},
  };
  for (const auto& [row, fault] : cases) {
    EXPECT_FALSE(loadItems(row)) << fault;
    EXPECT_FALSE(ItemScript::IS_INIT());
    EXPECT_EQ(log.count(fault), 1) << log.all();
  }
  EXPECT_TRUE(loadItems(item(5, 1, "0,1", "1,2,1,10,9999;E,0,0")));
  EXPECT_FALSE(load<ItemScript>(item(5, 1, "0,1")));
  EXPECT_EQ(log.count("no item for part 1 of the inventory"), 1);
}

TEST_F(TablesTest, ObtainPathListsSources) {
  ASSERT_TRUE(loadItems(item(1, 1, "0,1") + item(2, 1, "0,1", "2,1;2,1,10,9999;E;D,3;A,0") +
                        item(3, 1, "2,6", "0,9999,0,0,0,0,1")));
  const std::string title = "<color=green>Where to find it</color>\n";
  EXPECT_EQ(ItemScript::GET(1)->Drop.GetObtainPath(false), title + "Not available at the moment");
  EXPECT_EQ(ItemScript::GET(2)->Drop.GetObtainPath(false),
            title + "Super balls\nStory: The Torn Page\nStory: Dog-Ear Wood\nLeague boxes\nDefence\n" +
                "Summoning at a high grade");
  EXPECT_EQ(ItemScript::GET(3)->Drop.GetObtainPath(true), title + "Challenges in any story, Research");
  EXPECT_EQ(ItemScript::GET(2)->Drop.SummonRank, (std::vector<std::string>{"E", "D"}));
  EXPECT_EQ(ItemScript::GET(2)->Drop.ConquestID, 3);

  const auto dropsIn = [](int item, int stage) { return ItemScript::GET(item)->Drop.IsDropStage(stage); };
  EXPECT_TRUE(dropsIn(2, 1) && dropsIn(2, 2) && dropsIn(3, 7));
  EXPECT_FALSE(dropsIn(2, 3) || dropsIn(1, 0));
}

TEST_F(TablesTest, StagesListTheirDrops) {
  ASSERT_TRUE(StageDataScript::INIT());
  ASSERT_TRUE(loadItems(item(1, 1, "0,1", "0,2;3,0,0,0,0,0") + item(2, 1, "0,1", "0,3,0,0,0,0,0")));
  EXPECT_EQ(StageDataScript::GET(3)->GetDropItem(), (std::vector{1, 2}));
  EXPECT_TRUE(StageDataScript::GET(1)->GetDropItem().empty());

  EXPECT_EQ(StageDataScript::GET(3)->GetDropSprayColor(), Color());
  ASSERT_TRUE(load<SprayScript>("7,1,FF000080,0,0,3,0,0,0,0,0\n"));
  EXPECT_EQ(StageDataScript::GET(3)->GetDropSpray()->ID, 7);
  EXPECT_EQ(StageDataScript::GET(3)->GetDropSprayColor().toHexWithAlpha(), "FF000080");
  EXPECT_EQ(SprayScript::GET(7)->GetNameWithColor(), "<color=#FF0000>Spray</color>");
  EXPECT_FALSE(load<SprayScript>("8,1,00FF00,0,0,3,0,0,0,0,0\n"));
  EXPECT_EQ(log.count("a second spray drops in stage 3"), 1);
}

TEST_F(TablesTest, ModsAreGroupedByDivision) {
  EXPECT_EQ(ModScript::GET_DIVISIONS(BuffScript::NONE, true), (std::vector{315, 314, 301, 316, 201, 101}));
  EXPECT_EQ(ModScript::GET_SUPERS(true), (std::vector{401, 403, 406, 402, 405, 404}));
  EXPECT_EQ(ModScript::GET(302)->GetBuffStrings(), "Attack 14%\nSkill damage 8%\nAttack for each kill 1%");

  const std::string drop = ",0,0,0,0,0,0,0,0\n";
  std::string rows = "900,100,0,0,0,0,3" + drop;  // a super mod needs no buffs
  for (const int buff : {1101, 1102, 1104, 1106, 1108, 1110, 1112})
    rows += std::to_string(buff) + ",100,0," + std::to_string(buff) + ",0,1102,0" + drop;
  ASSERT_TRUE(load<ModScript>(rows)) << log.all();
  EXPECT_EQ(ModScript::GET(900)->GetDivision(), BuffScript::NONE);
  EXPECT_EQ(ModScript::GET(900)->GetBuffStrings(), "");
  // The third buff is ignored if there is no second one.
  EXPECT_EQ(ModScript::GET(1104)->GetBuffStrings(), "Defence 8%");
  EXPECT_FALSE(load<ModScript>(rows + "901,100,0,0,1101,0,2" + drop));
  EXPECT_FALSE(load<ModScript>(rows.substr(rows.find('\n') + 1)));
  EXPECT_EQ(log.count("no super mod"), 1);
}

TEST_F(TablesTest, SuperModsAreLimitedByTech) {
  const auto allowed = [](int tech, std::array<int, 5> mods) {
    HeroData hero({}, true);
    hero.Tech = tech;
    hero.ModID = mods;
    std::string slots;
    for (int slot = 0; slot < 5; ++slot)
      if (ModScript::IsEnableEquip(UIDefine::SUPER, hero, slot)) slots += std::to_string(slot);
    EXPECT_TRUE(ModScript::IsEnableEquip(UIDefine::LEGENDARY, hero, 0));
    return slots;
  };
  EXPECT_EQ(allowed(0, {101, 9999, 0, 0, 0}), "01234");
  EXPECT_EQ(allowed(69, {0, 0, 401, 0, 0}), "2");
  EXPECT_EQ(allowed(70, {0, 0, 401, 0, 0}), "01234");
  EXPECT_EQ(allowed(70, {0, 401, 101, 402, 0}), "13");
}

TEST_F(TablesTest, DialogLinesEndAtZero) {
  ASSERT_TRUE(load<DialogScript>("5,x,10,30,101,a,102,b,0,103\n6,x,1,2\n"));
  EXPECT_EQ(DialogScript::GET(5)->dialogs, (std::vector{101, 102}));
  EXPECT_EQ(DialogScript::GET(5)->rate, 30);
  EXPECT_TRUE(DialogScript::GET(6)->dialogs.empty());
}

TEST_F(TablesTest, StageEventsAreFoundByStage) {
  using Script = StageEventScript;
  // The arguments are: id; sort, defence kind and buff; stage and part; direction_kind; screen direction with its
  // actors.
  const auto event = [](int id, const char* sortKindBuff, const char* place, int does, const char* direction) {
    return std::to_string(id) + "," + sortKindBuff + "," + place + ",1,0," + std::to_string(does) +
           ",0,0,0,0,0,0,0,0,0,0,0,0,0,0,0," + direction + "\n";
  };
  ASSERT_TRUE(load<Script>(event(101, "1,2,0", "1,1", 1, "0,0,0,0") + event(2, "1,0,7", "1,2", 3, "1,0.5,3;5,0") +
                           event(3, "1,0,0", "1,2", 3, "1,0.5,5;3,0") + event(4, "1,0,0", "1,2", 3, "1,0.5,3;5;7,0") +
                           event(5, "1,0,0", "1,2", 3, "102,0.5,9,2") + event(6, "1,0,0", "1,2", 4, "1,0.5,8,0") +
                           event(7, "2,0,7", "0,0", 1, "0,0,0,0") + event(8, "2,1,7", "0,0", 1, "0,0,0,0")));
  Script::Events events{Script::GET(7)};
  Script::GetAllCurrentEvents(1, 1, events);
  EXPECT_EQ(idsOf(events), (std::vector{101}));
  EXPECT_EQ(Script::GET(101)->descriptions.size(), 1u);
  Script::GetAllCurrentEvents(3, 1, events);
  EXPECT_TRUE(events.empty());
  EXPECT_EQ(Script::FindHeros(1, 2), (std::vector<Script::Group>{{3, 5}, {3, 5, 7}, {2}}));
  EXPECT_EQ(Script::FindDefenceEvent(Script::DEFENCE_KIND::BUFF_SELECT_START, 7)->ID, 7);
  EXPECT_EQ(Script::FindDefenceWaveEvent(Script::DEFENCE_KIND::WAVE_EVENT, 8)->ID, 8);
  EXPECT_FALSE(Script::FindDefenceWaveEvent(Script::DEFENCE_KIND::WAVE_EVENT, 7));
  for (const auto& [one, other] : {std::pair(10, 11), {11, 10}, {12, 13}, {13, 12}, {9, 0}, {99, 0}})
    EXPECT_EQ(int(Script::GetSameTimeDirection(Script::SCREEN_DIRECTION(one))), other);
}
