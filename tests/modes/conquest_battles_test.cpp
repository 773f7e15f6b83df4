// Battles of the conquest, played in full.
#include "app/game_master.h"
#include "battle/boss/super_monster_controller.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/game_time_manager.h"
#include "battle/hud/battery_saving_manager.h"
#include "battle/loading/battle_mode.h"
#include "battle/numbers/hero_battle_data.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/terrain/environment_manager.h"
#include "battle/units/stage_unit_controller.h"
#include "data/player/hero_data.h"
#include "engine/base/random.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "modes/war_island/defence/defence_manager.h"
#include "modes/war_island/defence/defence_wave_script.h"
#include "rewards/result/result_ui_data.h"
#include "rules/conquest.h"
#include "screen_test.h"

using namespace engine;
using namespace battle;

namespace {

struct ConquestBattlesTest : ScreenTest {
  ~ConquestBattlesTest() override {
    app.reset();
    FactoryManager::SetFactorMananger(nullptr);
  }

  void setOut(int grade) {
    enterLobby();
    ConquestPartyManager::Instance()->rank = grade;
    ConquestGameManager::Instance()->ConquestStart();
    ConquestGameManager::Instance()->StageData[0].progress = 5;
  }
  void fightAt(int stage) {
    GameMaster& master = *GameMaster::Instance();
    ConquestGameManager::Instance()->SelectStageId = stage;
    master.SceneToConquest();
    ASSERT_TRUE(app->runUntil([&] { return !master.isLoadingComplete; }));
    ASSERT_TRUE(app->runUntil([&] { return master.isLoadingComplete && hub()->gameTimeManager->IsBattleStart(); }, 60));
  }
  // Returns the ids of the first wave's enemies, by rank.
  static std::map<int, std::multiset<int>> enemies() {
    Units all;
    hub()->unitController->GetRedTeamWaveStart(all);
    std::map<int, std::multiset<int>> found;
    for (const GameObject& unit : all) {
      const StageUnitStatus& status = *unit->get<StageUnitStatus>();
      found[status.GetHeroData()->Rank].insert(status.getUnit()->id);
    }
    return found;
  }
  // Expects that each hero has the buff of stage 1, which is conquered, exactly once.
  static void expectOneBuff() {
    const int promised = ConquestGameManager::Instance()->GetStageData(1)->buff;
    ASSERT_TRUE(BuffScript::GET(promised));
    Units heroes;
    hub()->unitController->GetBlueTeam(false, heroes);
    EXPECT_FALSE(heroes.empty());
    for (const GameObject& hero : heroes)
      EXPECT_EQ(std::ranges::count(hero->get<StageBuffHandler>()->getPassiveBuffs(), promised,
                                   [](const BuffPtr& buff) { return buff->Script->ID; }),
                1);
  }
  void expectADefeatThatIsOnlyShown() {
    const std::string before = storedText();
    ASSERT_TRUE(app->runUntil([] { return isShown("startButton"); }, 400));
    awaitReplies();
    const ResultUIData& result = *BatterySavingManager::Instance()->GetResultData().back();
    EXPECT_EQ(std::tuple(result.isWin, result.exp, result.gold, result.ball), std::tuple(false, 1, 2, 3));
    EXPECT_EQ(storedText(), before);
  }
};

}  // namespace

TEST_F(ConquestBattlesTest, StagesHaveWeatherAndEnemyRank) {
  setOut(3);
  for (const TableRow<ConquestScript>& stage : ConquestScript::GET_LIST()) {
    if (stage->stage_kind == ConquestScript::CONTROL || stage->stage_kind == ConquestScript::NAMED) continue;
    SCOPED_TRACE(stage->name);
    fightAt(stage->id);
    EXPECT_EQ(hub()->enviromentmanager->GetEnvKind(), stage->env_kind);
    EXPECT_EQ(enemies().size(), 1u);
    EXPECT_TRUE(enemies().contains(40));
    EXPECT_EQ(battleMode().enemyDamageFactor,
              conquest::battleDamageFactors[3] * conquest::stageDamageFactors.at(std::size_t(stage->id - 1)));
    expectOneBuff();
  }
  expectADefeatThatIsOnlyShown();
}

// Compares the damage of each of the king's bodies, using the same random seed.
TEST_F(ConquestBattlesTest, KingDamageRisesWithFury) {
  setOut(0);
  const auto blows = [this](int fury) {
    ConquestGameManager& conquest = *ConquestGameManager::Instance();
    conquest.Update({.time = 1000, .fury = fury, .stages = conquest.StageData});
    fightAt(17);
    const GameObject king = hub()->unitController->GetSuperMonster();
    Units bodies = king->get<SuperMonsterController>()->subParts, heroes;
    bodies.push_back(king);
    hub()->unitController->GetBlueTeam(false, heroes);
    std::vector<float> all;
    for (const GameObject& body : bodies)
      for (const int skill : {0, 3}) {
        seedRandom(7);
        bool isCritical = false;
        all.push_back(float(body->get<HeroBattleData>()->GetLastDamage(heroes.at(0), skill, isCritical)));
      }
    return all;
  };
  const std::vector<float> calm = blows(0);
  for (const int fury : {9, 20, 57, 100}) {
    const std::vector<float> angry = blows(fury);
    for (std::size_t i = 0; i < calm.size(); ++i)
      EXPECT_NEAR(angry[i], calm[i] * (1 + float(fury) / 100), 2) << fury << " %, blow " << i;
  }
}

TEST_F(ConquestBattlesTest, ControlPointStartsAtRoundSix) {
  setOut(5);
  fightAt(4);
  const std::vector<int> ids = DefenceWaveScript::GET_ROUND(6, DefenceWaveScript::WAVE1);
  EXPECT_EQ(enemies(), (std::map<int, std::multiset<int>>{{70, {ids.begin(), ids.end()}}}));
  EXPECT_EQ(DefenceManager::Instance()->WAVE_MAX, 13);
  expectOneBuff();
  expectADefeatThatIsOnlyShown();
}
