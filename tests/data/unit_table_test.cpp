#include "app/game_master.h"
#include "app/script_manager.h"
#include "core/tables/lang.h"
#include "data/tables/buff_script.h"
#include "data/tables/item_kind_script.h"
#include "data/tables/item_script.h"
#include "data/tables/stage_unit_script.h"
#include "game_test.h"
#include "unit_cells.h"

using namespace engine;

namespace {

// Numbers of the columns that the tests use.
enum { FOCUS = 5, KIND = 6, RACE = 7, ATK_TYPE = 8, PATTERN = 10, MODEL = 13, ITEM = 14, SIZE = 15, HP = 18 };
enum { SORT = 41, LINK = 42, TARGET = 45, TYPE = 46, REACH = 48, BUFF1 = 52, BUFF2 = 53, MYBUFF = 54 };  // of skill 0
enum { DROP_BUFF = 150, SPECIAL_DROP = 156 };

struct UnitTableTest : GameTest {
  UnitTableTest() {
    content->add("pattern", "2,1,2,1\n");
    content->add("buff_string", "");
    content->add("buff",
                 "1,1,104,6,0,0,2,0,0,0,0\n"     // stun
                 "2,0,120,4,0,0,1,0,0,0,0\n"     // charge
                 "512,0,2,1,10,0,0,0,0,0,0\n");  // attack
    ScriptManager::LoadUnitScripts();
  }
  ~UnitTableTest() override { ScriptManager::isFiling = false; }

  bool load(const std::string& text) {
    content->add("unit", text);
    return StageUnitScript::INIT();
  }
  TableRow<StageUnitScript> unit(UnitCells cells) {
    cells[0] = "7";
    EXPECT_TRUE(load(unitLine(cells))) << log.all();
    return StageUnitScript::GET(7);
  }
};

}  // namespace

TEST_F(UnitTableTest, ColumnsAreReadInOrder) {
  content->add("desc",
               "\"unit_name_7\",\"마렌\",\"Maren\",\"Maren\",\"玛伦\"\n"
               "\"unit_skill3_name_7\",\"모루\",\"Anvil\",\"Yunque\",\"铁砧\"\n"
               "\"unit_skill6_name_7\",\"강철\",\"Steel\",\"Acero\",\"钢\"\n");
  Lang::Instance()->init();
  // Each cell contains the number of its column, except those that need valid ids of buffs.
  UnitCells cells;
  for (int column = 0; column < 157; ++column) cells[column] = std::to_string(column);
  for (const int buff :
       {52, 53, 54, 67, 68, 69, 82, 83, 84, 97, 98, 99, 112, 113, 114, 127, 128, 129, 136, 137, 138, 147, 148, 149})
    cells[buff] = "0";
  cells[149] = "512";
  const TableRow<StageUnitScript> row = unit(cells);
  ASSERT_TRUE(row);
  EXPECT_EQ(row->name, "Maren");
  EXPECT_EQ(row->prefab, "13");
  EXPECT_EQ(row->hero_dec_group, 17);
  EXPECT_EQ(row->hero_hp, 18);
  EXPECT_EQ(row->hero_break_regen_hp, 27);
  EXPECT_EQ(row->hero_level, 28);
  EXPECT_EQ(row->hero_atk_value, 30);
  EXPECT_EQ(row->hero_move_range_value, 39);
  EXPECT_EQ(row->special_drop, 156);

  const HeroSkill &attack = row->GetSkill(1), &fixed = row->GetSkill(3), &passive = row->GetSkill(6),
                  &chain = row->GetSkill(7);
  EXPECT_EQ(attack.SkillName, "55");
  EXPECT_EQ(attack.LinkUnits, std::vector<std::string>{"57"});
  EXPECT_EQ(attack.Loop, 59);
  EXPECT_EQ(attack.BattlePoint, 64);
  EXPECT_EQ(attack.HitKind, 66);
  EXPECT_EQ(fixed.SkillName, "Anvil");
  EXPECT_EQ(fixed.Damage, 95);
  EXPECT_EQ(passive.SkillName, "Steel");
  EXPECT_EQ(passive.Value2, 135);
  EXPECT_EQ(passive.Damage, 0);
  EXPECT_EQ(passive.LinkUnits, std::vector<std::string>{"0"});
  EXPECT_EQ(chain.SkillName, "139");
  EXPECT_EQ(chain.HitKind, 146);
  EXPECT_EQ(chain.MyBuff, BuffScript::GET(512));
  EXPECT_EQ(&row->GetSkill(-1), &row->GetSkill(0));
}

TEST_F(UnitTableTest, BadRowRejectsTheTable) {
  const std::string good = unitLine({{0, "1"}, {MODEL, "blot"}});
  const std::string cases[] = {
      unitLine({{0, "1"}}),                    // repeats an id
      unitLine({{0, "2"}, {KIND, "1"}}),       // a hero without an item
      unitLine({{0, "2"}, {KIND, "10"}}),      // an NPC without an item
      unitLine({{0, "2"}, {HP, "much"}}),      // not a number
      good.substr(0, good.rfind(',')) + "\n",  // too few columns
  };
  for (const std::string& bad : cases) {
    ASSERT_TRUE(load(good));
    EXPECT_TRUE(StageUnitScript::GET("blot"));
    EXPECT_FALSE(load(good + bad)) << bad;
    EXPECT_FALSE(StageUnitScript::IS_INIT());
    EXPECT_FALSE(StageUnitScript::GET(1));
    EXPECT_FALSE(StageUnitScript::GET("blot"));
  }
}

TEST_F(UnitTableTest, GetByModelReturnsFirstRow) {
  ASSERT_TRUE(load(unitLine({{0, "5"}, {MODEL, "blot"}}) + unitLine({{0, "3"}, {MODEL, "blot"}})));
  EXPECT_EQ(StageUnitScript::GET("blot")->id, 5);
  EXPECT_EQ(StageUnitScript::GET(3)->prefab, "blot");
  EXPECT_FALSE(StageUnitScript::GET("maren"));
}

TEST_F(UnitTableTest, DoubtfulRowsAreReportedButLoaded) {
  const std::tuple<const char*, UnitCells, const char*> cases[] = {
      {"melee as far as it may", {{REACH, "5"}}, ""},
      {"melee too far", {{REACH, "5.1"}}, "HERO_ATK_TYPE: MELEE SKILL0_DISTANCE: 5.1,NOT ALLOWED"},
      {"a summon boss may", {{REACH, "8"}, {KIND, "8"}}, ""},
      {"ranged", {{ATK_TYPE, "3"}, {REACH, "5"}}, ""},
      {"ranged too near", {{ATK_TYPE, "1"}, {REACH, "4.9"}}, "HERO_ATK_TYPE: RANGE SKILL0_DISTANCE: 4.9,NOT ALLOWED"},
      {"another shape", {{TYPE, "1"}, {REACH, "9"}}, ""},
      {"an unknown pattern", {{PATTERN, "3"}}, "PATTERN_ID: 3,WRONG PATTERN"},
      {"a known pattern", {{PATTERN, "2"}}, ""},
      {"links without a joint skill", {{LINK, "1201;1202"}}, "SORT: ACTIVE,HAVE LINKUNIT: 1201"},
      {"an empty link", {{LINK, ""}}, "SORT: ACTIVE,HAVE LINKUNIT: "},
      {"links of a joint skill", {{LINK, "1201;1202"}, {SORT, "5"}}, ""},
      {"stunning enemies", {{BUFF1, "1"}}, ""},
      {"stunning oneself", {{BUFF1, "1"}, {TARGET, "1"}}, "BUFF KIND: BUFF_STUN,BUFF12 TARGET: SELF"},
      {"stunned by one's own skill", {{MYBUFF, "1"}}, "BUFF KIND: BUFF_STUN,MYBUFF TARGET: ENEMY"},
      {"charging at enemies", {{MYBUFF, "2"}}, ""},
      {"making enemies charge", {{BUFF1, "2"}}, "BUFF KIND: BUFF_CHARGE,BUFF12 TARGET: ENEMY"},
      {"a second buff alone", {{BUFF2, "512"}}, "BUFF2: 512,BUFF1 == NULL"},
  };
  ScriptManager::isFiling = true;
  const std::string header = ScriptManager::errorLog;
  for (const auto& [what, cells, report] : cases) {
    ScriptManager::errorLog.clear();
    ASSERT_TRUE(unit(cells)) << what;
    if (*report)
      EXPECT_NE(ScriptManager::errorLog.find(report), std::string::npos) << what << ": " << ScriptManager::errorLog;
    else
      EXPECT_EQ(ScriptManager::errorLog, "") << what;
  }
  ScriptManager::errorLog = header;
}

TEST_F(UnitTableTest, BossGrowsWithRaidRank) {
  const TableRow<StageUnitScript> boss = unit({{KIND, "8"}, {SIZE, "2"}, {HP, "1000"}, {29, "10"}});
  EXPECT_EQ(boss->GetSuperMonsterHP(0), 1000);
  EXPECT_EQ(boss->GetSuperMonsterHP(6), 3800);
  EXPECT_EQ(boss->GetSuperMonsterHP(7), 3800);  // a rank of a newer version
  EXPECT_EQ(boss->GetSize(), 2);
  EXPECT_EQ(boss->GetSize(6), 3.2f);
  EXPECT_EQ(unit({{KIND, "4"}, {SIZE, "2"}})->GetSize(6), 2);

  GameMaster::Instance()->SelectedStageNow = 9;
  EXPECT_EQ(StageUnitScript::GetChallengeRank(), 350);
}

TEST_F(UnitTableTest, FocusIncreasesDamage) {
  const StageUnitScript maren = *unit({{MODEL, "maren"}, {RACE, "1"}}), vix = *unit({{MODEL, "vix"}, {RACE, "2"}});
  const std::tuple<const char*, float, float> cases[] = {
      {"", 1, 1}, {"maren", 1.5f, 1}, {"HISTORY", 1.1f, 1}, {"MITHOLOGY", 1, 1.1f}, {"MYTHOLOGY", 1, 1},
  };
  for (const auto& [focus, onMaren, onVix] : cases) {
    const TableRow<StageUnitScript> attacker = unit({{FOCUS, focus}});
    EXPECT_EQ(attacker->GetFocusTargetValue(maren), onMaren) << focus;
    EXPECT_EQ(attacker->GetFocusTargetValue(vix), onVix) << focus;
  }
}

TEST_F(UnitTableTest, DropBuffExcludesSupplyBox) {
  const std::tuple<const char*, bool> cases[] = {{"0", false}, {"512", true}, {"9999", false}};
  for (const auto& [buff, dropped] : cases) EXPECT_EQ(unit({{DROP_BUFF, buff}})->IsHaveDropBuff(), dropped) << buff;
}

TEST_F(UnitTableTest, SkillDescriptions) {
  content->add("skill_tip", "1,0,2,desc\n2,0,3,desc\n");
  content->add("desc",
               "\"skill_tip_desc_1\",\"\",\"{0} degrees, {1} far\",\"\",\"\"\n"
               "\"skill_tip_desc_2\",\"\",\"within {0}\",\"\",\"\"\n");
  Lang::Instance()->init();
  ScriptManager::LoadAllScripts();

  HeroSkill skill;
  skill.SkillName = "Splash";
  skill.Target = HeroSkill::TARGET::ENEMY;
  skill.Type = HeroSkill::TYPE::CIRCLE;
  skill.Value1 = 6;
  skill.Value2 = 2.5f;
  EXPECT_EQ(skill.GetSkillRangeDistance(), 6);
  EXPECT_EQ(skill.GetSkillDesc(20), "within 6");
  EXPECT_EQ(skill.GetSkillNameWithBattlePoint(), "Splash (P)");
  skill.Type = HeroSkill::TYPE::FAN;
  skill.Damage = 100;
  skill.BattlePoint = 3;
  EXPECT_EQ(skill.GetSkillRangeDistance(), 2.5f);
  EXPECT_EQ(skill.GetSkillDesc(20), "6 degrees, 2.5 far, +350 damage");
  EXPECT_EQ(skill.GetSkillDesc(7), "6 degrees, 2.5 far, +187 damage");
  EXPECT_EQ(skill.GetSkillNameWithBattlePoint(), "Splash (3)");
  skill.Target = HeroSkill::TARGET::TEAM;
  EXPECT_EQ(skill.GetSkillDesc(7), "[Not found Desc.]");
}
