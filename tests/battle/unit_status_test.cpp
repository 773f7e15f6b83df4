#include "battle/flow/stage_play_controller.h"
#include "battle/story/event_scene_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "buff_test.h"
#include "data/player/hero_data.h"
#include "engine/ui/image.h"

using namespace engine;

namespace {

struct UnitStatusTest : BuffTest {
  const GameObject maren = stand(marenId, BLUE), blot = stand(blotId, RED);
};
using BossStatusTest = BattleTest;

}  // namespace

TEST_F(UnitStatusTest, HitPointsRegenerateToMaximum) {
  StageUnitStatus& own = status(maren);
  own.herodata->Regen = 2;
  const int maximum = own.GetBaseHP();
  const int step = maximum / 50;
  app->runFor(2);
  *own.dmgStat = {};
  hit(maren, step + 3);
  ASSERT_TRUE(playUntil([&] { return own.curHp == maximum - 3; }, 1.1f));
  app->runFor(3);
  EXPECT_EQ(own.curHp, maximum);
  EXPECT_EQ(own.dmgStat->healPoint, float(step + 3));

  put(maren, {BUFF_DONT_REGEN});
  hit(maren, 20);
  app->runFor(3);
  EXPECT_EQ(own.curHp, maximum - 20);
  own.UpdateStat(StageUnitStatus::HEAL_POINT, 50);
  EXPECT_EQ(own.curHp, maximum);
  EXPECT_EQ(own.dmgStat->healPoint, float(step + 53));

  kill(maren);
  own.UpdateStat(StageUnitStatus::HEAL_POINT, 50);
  EXPECT_EQ(own.curHp, 0);
  EXPECT_EQ(own.dmgStat->dieCount, 1);
}

TEST_F(UnitStatusTest, AbsentHeroRegeneratesAtOwnRate) {
  StageUnitStatus& own = status(maren);
  own.herodata->Regen = 0;
  own.herodata->BreakRegen = 10;
  own.SetHP(own.GetBaseHP() / 2);
  maren->setActive(false);
  app->runFor(2.1f);
  EXPECT_NEAR(own.curHp, own.GetBaseHP() * 7 / 10, 2);
}

TEST_F(UnitStatusTest, HitPointColorFollowsPercentage) {
  const GameObject bar = copy(hub().BuffText);
  const Ref<Image> image = bar->add<Image>();
  for (const auto& [percent, color] :
       {std::pair(71, 0xFFFFFFu), {69, 0xFFCE63u}, {29, 0xDD8C36u}, {0, 0xFFFFFFu}, {50, 0xFFCE63u}}) {
    status(maren).SetHP(status(maren).GetBaseHP() * percent / 100);
    status(maren).UpdateUIHPColor(hub().grayscaleMat, image);
    EXPECT_EQ(image->color(), Color::rgb(color)) << percent;
    EXPECT_EQ(bar->child(0)->active(), percent == 0);
  }
}

TEST_F(UnitStatusTest, RatesAreTruncatedToOneDecimal) {
  StageUnitStatus& own = status(maren);
  own.UpdateStat(StageUnitStatus::COMMON_NOT_ACCURACY_COUNT, 1);
  EXPECT_EQ(own.GetAccuracyRate(), 0);
  own.UpdateStat(StageUnitStatus::COMMON_ATTACK_COUNT, 2);
  EXPECT_FLOAT_EQ(own.GetAccuracyRate(), 66.6f);
  own.UpdateStat(StageUnitStatus::COMMON_DAMAGE_EVADE_COUNT, 1);
  own.UpdateStat(StageUnitStatus::COMMON_DAMAGE_COUNT, 7);
  EXPECT_FLOAT_EQ(own.GetEvadeRate(), 12.5f);
}

TEST_F(UnitStatusTest, NormalAttacksCountInRates) {
  const GameObject summon = stand(blotId, BLUE);
  ai(summon).summonOwner = maren;
  give(maren, {BUFF_REVERSE_DAMAGE, 50});
  for (const GameObject& unit : {maren, blot}) {
    status(unit).UpdateStat(StageUnitStatus::COMMON_NOT_ACCURACY_COUNT, 1);
    status(unit).UpdateStat(StageUnitStatus::COMMON_DAMAGE_EVADE_COUNT, 1);
  }
  hit(blot, 10, summon);
  hit(maren, 10, blot);  // part of this is reflected to the blot
  EXPECT_EQ(status(maren).GetAccuracyRate(), 0);
  EXPECT_EQ(status(maren).GetEvadeRate(), 50);
  EXPECT_EQ(status(blot).GetAccuracyRate(), 50);
  EXPECT_EQ(status(blot).GetEvadeRate(), 50);
  EXPECT_EQ(status(maren).dmgStat->skillGiveDamage, 15);

  hit(blot, 10, maren);
  EXPECT_EQ(status(maren).GetAccuracyRate(), 50);
}

TEST_F(UnitStatusTest, DamageStatCanBeShared) {
  const auto sum = std::make_shared<StageUnitStatus::DamageStat>();
  for (const GameObject& unit : {maren, blot}) status(unit).SetDmgStat(sum).UpdateKillCount();
  EXPECT_EQ(sum->killCount, 2);

  hit(maren, 5);
  bool isTold = false;
  status(maren).UpdateCurrentHPEvent.add([&isTold] { isTold = true; });
  status(maren).setCurHp();
  EXPECT_EQ(status(maren).curHp, status(maren).GetBaseHP());
  EXPECT_FALSE(isTold);
}

TEST_F(BossStatusTest, BossStoryPlaysAtLowHitPoints) {
  startStage(15, 5);
  controller().setWave(1);
  const GameObject boss = hub().unitController->boss;
  boss->setActive(true);
  app->frame();
  StageUnitStatus& status = *boss->get<StageUnitStatus>();
  const auto isUntold = [] { return hub().stageEvent->isEventExist(1, StageEventScript::SECTION_KIND::LOW_HP_BOSS); };

  status.SetHP(status.GetBaseHP() * 31 / 100);
  EXPECT_TRUE(isUntold());
  status.SetHP(status.GetBaseHP() * 29 / 100);
  EXPECT_FALSE(isUntold());
}
