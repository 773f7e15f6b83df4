// All expected values are calculated by hand.
#include <set>

#include "battle/terrain/environment_manager.h"
#include "data/player/user_record.h"
#include "data/tables/buff_kind.h"
#include "fight_test.h"
#include "rules/raid_bosses.h"

using namespace engine;
using enum Unit::BUFF_KIND;

namespace {

// Maren's attack of 1003 has a factor of 1 at an attack speed of 80, and her first skill adds 100: her hit is 1103
// against no defence.
struct BattleNumbersTest : FightTest {
  void SetUp() override {
    FightTest::SetUp();
    StageUnitScript& smith = row(marenId);
    smith.hero_atk_speed = 80;
    smith.skills[0].Damage = 100;
    smith.skills[3].Damage = smith.skills[5].Damage = 400;
    smith.skills[6] = {};
    maren = dummy({4, 0, 7}, BLUE, marenId);
    blot = dummy({6, 0, 7});
    static_cast<Ability&>(hero(maren)) = {.Hp = 1000, .Atk = 1003, .Def = 200, .MoveSpeed = 20};
    static_cast<Ability&>(hero(blot)) = {.Hp = 100000, .Atk = 100};
    status(maren).SetHP(1000);
  }

  // Returns the damage of a hit without a random spread.
  int usualHit(int skillIndex = 0) const {
    constexpr int evenDice = 3;
    seedRandom(evenDice);
    bool isCritical = false;
    return numbers(maren).GetLastDamage(blot, skillIndex, isCritical);
  }

  GameObject maren, blot;
};

}  // namespace

TEST_F(BattleNumbersTest, HitFromAttackSkillAndDefence) {
  EXPECT_EQ(usualHit(), 1103);
  hero(blot).Def = 80;
  EXPECT_EQ(usualHit(), 882);  // 20 % less
  hero(blot).Def = 0;

  row(marenId).hero_atk_speed = 30;
  EXPECT_EQ(usualHit(), 1519);  // 1003 × 1.415 + 100
  row(marenId).hero_atk_speed = 80;

  row(marenId).hero_atk_type = Unit::HERO_ATK_TYPE::MELEE_SEQUENCE;
  EXPECT_EQ(usualHit(0), 1053);
  EXPECT_EQ(usualHit(2), 1153);

  hero(maren).Rank = 25;
  EXPECT_EQ(usualHit(1), 1203);
  for (const int skill : {3, 5}) EXPECT_EQ(usualHit(skill), 2853);  // 1203 + 400 × 4.125
}

TEST_F(BattleNumbersTest, HitWithBuffsAndCriticals) {
  give(maren, BUFF_RATE_NORMAL_ATK, 50);
  give(maren, BUFF_RATE_SKILL_ATK, 100);
  EXPECT_EQ(usualHit(0), 1654);
  EXPECT_EQ(usualHit(3), 3006);
  give(blot, BUFF_RATE_GET_DAMAGE, -25);
  EXPECT_EQ(usualHit(3), 2254);
  row(marenId).skills[3].Sort = HeroSkill::SORT::ACTIVE_FIXED_DAMAGE;
  EXPECT_EQ(usualHit(3), 1503);

  hero(maren).CriticalRate = 100;
  hero(maren).CriticalDamage = 0.5f;
  EXPECT_EQ(usualHit(3), 2254);
  hero(maren).CriticalRate = 0;

  give(maren, BUFF_HATE_MAN, 100);
  give(maren, BUFF_CONDITION_ADD_DAMAGE, 50.9f);
  EXPECT_EQ(usualHit(3), 1503);
  row(blotId).sex = Unit::SEX::MAN;
  EXPECT_EQ(usualHit(3), 3006);
  give(blot, BUFF_SILENCE, 0);
  EXPECT_EQ(usualHit(3), 4509);
  row(marenId).focus = "blot";
  EXPECT_EQ(usualHit(3), 6763);
}

TEST_F(BattleNumbersTest, HitSpreadAndRandomSmallHits) {
  const auto hits = [this] {
    std::set<int> all;
    bool isCritical = false;
    for (int i = 0; i < 1000; ++i) all.insert(numbers(maren).GetLastDamage(blot, 0, isCritical));
    return all;
  };
  EXPECT_EQ(hits(), (std::set{1036, 1069, 1103, 1136, 1169}));
  hero(maren).Atk = -60;
  EXPECT_EQ(hits().size(), 50u);
}

TEST_F(BattleNumbersTest, DefenceHasDiminishingReturns) {
  for (const auto& [defence, percent] :
       {std::pair{-50, 0.f}, {80, 20}, {200, 29.996f}, {500, 37.496f}, {1000, 42.496f}, {7400, 85}}) {
    hero(blot).Def = float(defence);
    EXPECT_NEAR(numbers(blot).GetNormalDamageReduce(nullptr), percent, 0.001f);
  }
}

TEST_F(BattleNumbersTest, RandomDamageIsShareOfAttack) {
  hero(maren).RandomDamage = 20;
  float most = 0;
  for (int i = 0; i < 1000; ++i) most = std::max(most, numbers(maren).GetBaseRandomDamage());
  EXPECT_NEAR(most, 200, 10);
  EXPECT_GT(usualHit(), 1103);
}

TEST_F(BattleNumbersTest, PercentagesAddUpByKindAndKindsMultiply) {
  HeroBattleData& smith = numbers(maren);
  give(maren, BUFF_RATE_ATK, 20);
  give(maren, BUFF_RATE_ATK, 30);
  give(maren, BUFF_RATE_ALL_STAT, 25);
  give(maren, BUFF_HISTORY_ATK, 100);
  give(maren, BUFF_MYTH_ATK, 100);  // not her race
  EXPECT_EQ(smith.GetBaseATK(nullptr), 3761);
  EXPECT_EQ(smith.GetBaseDEF(nullptr), 250);
  EXPECT_EQ(smith.GetBaseMaxHP(), 1250);
  EXPECT_NEAR(smith.GetMovingSpeed(), 1.25f, 0.001f);

  row(blotId).race = Unit::RACE::LITERATURE;
  give(maren, BUFF_LITERATURE_TARGET_ATK, 100);
  give(maren, BUFF_LITERATURE_TARGET_DEF, 100);  // counts only against heroes
  EXPECT_EQ(smith.GetBaseATK(&numbers(blot)), 7522);
  EXPECT_EQ(smith.GetBaseDEF(&numbers(blot)), 250);

  give(maren, BUFF_STAT_CHANGE, 0);
  EXPECT_EQ(smith.GetBaseATK(nullptr), 250);
  EXPECT_EQ(smith.GetBaseDEF(nullptr), 3761);

  give(maren, BUFF_RATE_ALL_STAT, -200);
  EXPECT_EQ(smith.GetBaseMaxHP(), 1);
  EXPECT_EQ(smith.GetMovingSpeed(), 0.1f);
  EXPECT_EQ(smith.GetBaseATKSpeed(), 0.1f);
}

TEST_F(BattleNumbersTest, WeatherModeAndSummonerFactors) {
  hub().enviromentmanager->SetEnvValue(StageDataScript::RAIN, 0.5f);
  EXPECT_EQ(numbers(maren).GetBaseATK(nullptr), 501);
  EXPECT_EQ(numbers(maren).GetBaseDEF(nullptr), 200);
  EXPECT_EQ(numbers(blot).GetBaseATK(nullptr), 100);
  give(maren, BUFF_RAIN_IMMUNE, 0);
  EXPECT_EQ(numbers(maren).GetBaseATK(nullptr), 1003);

  give(maren, BUFF_SUMMON_ATK, 50);
  const Units pets = actions(maren).playSummon(102, 1, Unit::BUFF_POSITION::ATTACKER_RANDOM, maren);
  ASSERT_EQ(pets.size(), 1u);
  EXPECT_EQ(numbers(pets[0]).GetBaseATK(nullptr), int(1.5f * StageUnitScript::GET(102)->hero_atk));

  setMode(GameMaster::WARISLAND_DEFENCE);
  numbers(blot).Init();
  EXPECT_EQ(numbers(blot).GetBaseATK(nullptr), 40);

  row(blotId).kind = Unit::KIND::SUPERMONSTER_PARTS;
  for (const auto& [boss, hit] : {std::pair{raidBoss::overdue, 2206}, {raidBoss::rubout, 1103}}) {
    UserRecord::Instance()->SummonID = boss;
    setMode(GameMaster::WARISLAND_SUMMON);
    numbers(maren).Init();
    EXPECT_EQ(usualHit(), hit);
  }
}

TEST_F(BattleNumbersTest, RestingLeagueHeroHasHalfHitPoints) {
  LineupManager::Instance()->SetLeagueRest(std::to_string(marenId));
  for (const auto& [scene, hp] : {std::pair{GameMaster::FRIENDLY, 1000}, {GameMaster::LEAGUE, 500}}) {
    setMode(scene);
    numbers(maren).Init();
    EXPECT_EQ(numbers(maren).GetBaseMaxHP(), hp);
    EXPECT_EQ(usualHit(), 1103);
  }
}

TEST_F(BattleNumbersTest, HealingIsShareOfMaximum) {
  status(maren).SetHP(100);
  give(maren, BUFF_REGEN_HP_RATE, 50);
  give(maren, BUFF_REGEN_HP, 10);
  EXPECT_EQ(status(maren).curHp, 250);
  give(maren, BUFF_RATE_MAX_HP, 100);
  status(maren).SetHP(100);
  actions(maren).playRegenHPRate(12.5f);
  EXPECT_EQ(status(maren).curHp, 350);

  give(maren, BUFF_RATE_HP_DRAIN, 25);
  StageAnimationHandler::sendCommandDoDamageEvent(blot, {.attacker = maren, .damage = 402});
  EXPECT_EQ(status(blot).curHp, 99598);
  EXPECT_EQ(status(maren).curHp, 450);

  hero(maren).Regen = 2.5f;
  give(maren, BUFF_RATE_REGEN_HP, 100);
  ASSERT_TRUE(playUntil([&] { return status(maren).curHp != 450; }, 1.1f));
  EXPECT_NEAR(status(maren).curHp, 550, 1);

  actions(maren).playRegenHPRate(90);
  EXPECT_EQ(status(maren).curHp, 2000);
  give(maren, BUFF_CURSE_DAMAGE, 0);
  actions(maren).playRegenHP(300);
  EXPECT_EQ(status(maren).curHp, 1700);
}
