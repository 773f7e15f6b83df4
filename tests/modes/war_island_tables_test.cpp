// Tables of the war island: raid bosses, conquest stages, waves and cards of the defence.
#include "data/player/ui_data_manager.h"
#include "data/tables/defence_buff_script.h"
#include "data/tables/summon_script.h"
#include "game_test.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "modes/war_island/defence/defence_wave_script.h"

using namespace engine;

namespace {

struct WarIslandTablesTest : GameTest {
  WarIslandTablesTest() { UIDataManager::Instance()->Init(); }

  template <class Script>
  bool load(const std::string& text) {
    content->add(Script::GET_SCRIPT_NAME(), text);
    return Script::INIT();
  }
};

std::string boss(const std::string& id, const std::string& patterns, const std::string& parts) {
  return id + ",1,2," + patterns + "," + parts + ",4,0.35,1\n";
}
constexpr char noPart[] = ",0,0,0,0,0,0";

}  // namespace

TEST_F(WarIslandTablesTest, BossesHavePatternsAndParts) {
  const std::string parts = std::string("7,3,1,1,1,smoke,8,4,0,0,0,0") + noPart + noPart + noPart;
  ASSERT_TRUE(load<SummonScript>(boss("6", "MOVE;R90;100;0;r90; 1", parts) + boss("5", "0", parts)));
  const TableRow<SummonScript> script = SummonScript::GET(6);
  using Script = SummonScript;
  EXPECT_EQ(script->patterns, (std::vector{Script::MOVE, Script::RIGHT_90, Script::SKILL_RANDOM, Script::SKILL_0,
                                           Script::ERROR, Script::ERROR}));
  ASSERT_EQ(script->partsInfos.size(), 5u);
  EXPECT_EQ(script->partsInfos[0].deathEffectTemplate, "smoke");
  EXPECT_EQ(script->partsInfos[1].partId, 8);
  EXPECT_EQ(script->partsInfos[1].skillIndex, 4);
  EXPECT_EQ(script->kind, Script::STATUE_TYPE);
  EXPECT_EQ(script->envKind, StageDataScript::FOG);
  EXPECT_EQ(script->envValue, 0.35f);
  EXPECT_EQ(Script::GET_KEY_ALL(), (std::vector{6, 5}));
  EXPECT_TRUE(Script::IsPartID(8));
  EXPECT_FALSE(Script::IsPartID(6));

  EXPECT_FALSE(load<SummonScript>(boss("6", "0", parts) + boss("6", "0", parts)));
  EXPECT_EQ(Script::GET(6), nullptr);
  EXPECT_EQ(Script::GET_KEY_ALL().size(), 0u);
}

TEST_F(WarIslandTablesTest, ConquestStageKindSetsEnemyRank) {
  std::string text;
  for (int kind = 0; kind <= 6; ++kind)
    text += std::to_string(kind + 1) + "," + std::to_string(kind) + ",name,4,3;7,0,1;2,2,0.9,0.8,0.7,0.6,0.5,0.4\n";
  ASSERT_TRUE(load<ConquestScript>(text));
  EXPECT_EQ(ConquestScript::CONQUEST_STAGE_MAX(), 7);
  EXPECT_EQ(ConquestScript::GET(2)->map_face, (std::vector{3, 7}));
  EXPECT_EQ(ConquestScript::GET(2)->env_value, (std::array{0.9f, 0.8f, 0.7f, 0.6f, 0.5f, 0.4f, 0.0f}));
  EXPECT_EQ(ConquestScript::GET_RANK(1, 5), 0);
  for (int id = 2; id <= 7; ++id) {
    EXPECT_EQ(ConquestScript::GET_RANK(id, 0), 10);
    EXPECT_EQ(ConquestScript::GET_RANK(id, 5), 70);
  }
  for (const auto& [id, rank] : {std::pair(8, 0), std::pair(2, 6), std::pair(2, -1)})
    EXPECT_EQ(ConquestScript::GET_RANK(id, rank), 0);
  EXPECT_FALSE(load<ConquestScript>("1,1,name,4,3,0,,2,1,1,1,1,1,1\n"));
}

TEST_F(WarIslandTablesTest, WavesAreFoundByRoundAndKind) {
  ASSERT_TRUE(
      load<DefenceWaveScript>("1,30,name,1,0,305,0,0,306,0,0,0\n"
                              "2,30,0,99,0,0,0,0,0,0,0,52\n"
                              "2,30,0,99,0,0,0,0,0,0,0,51\n"
                              "3,4,name,1,7,0,0,0,0,0,0,0\n"));
  EXPECT_EQ(DefenceWaveScript::GET_ROUND(30, 1), (std::vector{305, 306}));
  EXPECT_EQ(DefenceWaveScript::GET_ROUND(30, 2), std::vector<int>());
  EXPECT_EQ(DefenceWaveScript::GET_STAGE_EVENT_LIST(30, DefenceWaveScript::WAVE_AFTER), (std::vector{52, 51}));
  EXPECT_TRUE(DefenceWaveScript::EXIST_STAGE_EVENT(30, DefenceWaveScript::WAVE_AFTER));
  EXPECT_FALSE(DefenceWaveScript::EXIST_STAGE_EVENT(4, DefenceWaveScript::WAVE_AFTER));
  EXPECT_EQ(DefenceWaveScript::GET_LAST_ROUND(), 30);
  EXPECT_FALSE(load<DefenceWaveScript>("1,30,name,1,0,305,0,0,306,0,x\n"));
  EXPECT_EQ(DefenceWaveScript::GET_LAST_ROUND(), 0);
}

TEST_F(WarIslandTablesTest, CardsAreDrawnBySort) {
  ASSERT_TRUE(
      load<DefenceBuffScript>("0,name,desc,9,0,0,0,0,0,0\n"
                              "4,name,desc,0,2,0,1,101,0,102\n"
                              "5,name,desc,0,2,13,0,103,0,0\n"
                              "6,name,desc,1,2,3,0,-1,0,0\n"));
  EXPECT_EQ(DefenceBuffScript::GET(0)->buff1, nullptr);
  EXPECT_EQ(DefenceBuffScript::GET_DEFENCE_BUFF(102), DefenceBuffScript::GET(4));
  EXPECT_TRUE(DefenceBuffScript::IS_DEFENCE_BUFF(103));
  EXPECT_FALSE(DefenceBuffScript::IS_DEFENCE_BUFF(104));
  EXPECT_FALSE(DefenceBuffScript::IS_DEFENCE_BUFF(0));

  // Card 5 revives a hero, so it is drawn only if one has fallen.
  const auto drawn = [](bool hasSomebodyFallen) {
    std::set<int> ids;
    for (int i = 0; i < 60; ++i)
      ids.insert(DefenceBuffScript::GET_SORT_RANDOM(DefenceBuffScript::RECOVERY, hasSomebodyFallen)->id);
    return ids;
  };
  EXPECT_EQ(drawn(false), (std::set{4}));
  EXPECT_EQ(drawn(true), (std::set{4, 5}));
  EXPECT_EQ(DefenceBuffScript::GET_SORT_RANDOM(DefenceBuffScript::SPECIAL), nullptr);
}
