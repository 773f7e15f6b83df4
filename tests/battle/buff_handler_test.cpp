#include "battle/buffs/condition_buff_manager.h"
#include "battle/commands/buff_commands.h"
#include "battle/commands/command_manager.h"
#include "battle/commands/life_commands.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/hud/hp_gauge_handler.h"
#include "battle/loading/battle_mode.h"
#include "battle/loading/placement_manager.h"
#include "battle/units/stage_unit_controller.h"
#include "buff_test.h"
#include "core/tables/lang.h"
#include "data/player/hero_data.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"

using namespace engine;

namespace {

using TARGET = HeroSkill::TARGET;
constexpr auto helpful = Unit::BUFF_SORT::BUFF, debuff = Unit::BUFF_SORT::DEBUFF, debuffSp = Unit::BUFF_SORT::DEBUFF_SP;
// Ids of rows in the buff table.
constexpr int stun = 101, asleep = 105, attackUp = 121, defenceUp = 122;

struct BuffHandlerTest : BuffTest {
  bool rises(const GameObject& unit) {
    kill(unit);
    const bool isRising = actions(unit).GetNowState() == ActorState::REVIVAL;
    app->runFor(5);
    return isRising && !status(unit).isDie();
  }
  // Places another Maren, whose passive skill has `passive` as its second buff.
  GameObject marenWith(const Row& passive) {
    const auto row = std::make_shared<StageUnitScript>(*status(maren).getUnit());
    row->skills[6].Buff2 = BuffScript::GET(write(passive));
    const auto hero = std::make_shared<HeroData>(marenId, 10, 0);
    hero->UNIT_SCRIPT = row;
    const GameObject twin = hub().placementmanager->InitHeroObject(hero, true, 1, {6, 0, 6}, noRotation);
    ai(twin).cancelAll();  // otherwise the unit would be hidden until its entrance
    app->frame();
    ai(twin).startAI();
    ai(twin).isPause = true;
    return twin;
  }
  static float percentLeft(const GameObject& unit) {
    return 100.f * float(status(unit).curHp) / float(status(unit).GetBaseHP());
  }
  static void hitDownTo(const GameObject& unit, int percent) {
    hit(unit, status(unit).curHp - status(unit).GetBaseHP() * percent / 100);
  }

  const GameObject maren = stand(marenId, BLUE), blot = stand(blotId, RED);
};

struct ConditionBuffTest : BuffHandlerTest {
  static float bonus(const GameObject& unit, ConditionBuffManager::Slot slot = ConditionBuffManager::ATK) {
    return actions(unit).conditionBuff->GetConditionValues(slot);
  }
};
using PassiveBuffTest = BuffHandlerTest;
using SpecialBuffTest = BuffHandlerTest;

}  // namespace

TEST_F(BuffHandlerTest, BuffsRunOutByTicks) {
  for (const auto& [timer, expected] : {std::pair(0.f, 1), {0.5f, 6}, {1.f, 10}, {2.f, 20}, {3.f, 31}}) {
    put(maren, {BUFF_RATE_ATK, 10, 0, timer});
    const BuffPtr buff = buffs(maren).getActiveBuffs().at(0);
    int ticks = 0;
    for (; buffs(maren).getBuffExist(BUFF_RATE_ATK); ++ticks) buff->DoProcess();
    EXPECT_EQ(ticks, expected) << timer;
  }

  actions(blot).isLinkSkill = true;
  put(maren, {BUFF_RATE_ATK, 10, 0, 1}, blot);
  controller().pauseBuffTimer();
  app->runFor(3);
  EXPECT_EQ(buffs(maren).getActiveBuffs().at(0)->GetRemainTime(), 2);
}

TEST_F(BuffHandlerTest, BuffBehindExpiredOneSkipsATick) {
  for (const float timer : {5.f, 0.f, 5.f, 5.f}) put(maren, {BUFF_RATE_ATK, 10, 0, timer});
  const Buffs& list = buffs(maren).getActiveBuffs();
  ASSERT_TRUE(playUntil([&] { return list.size() == 3; }, 1));
  EXPECT_EQ(list[0]->removeTime, 5 - 0.1f);
  EXPECT_EQ(list[1]->removeTime, 5);
  EXPECT_EQ(list[2]->removeTime, 5 - 0.1f);
}

TEST_F(BuffHandlerTest, BuffsAddUpExceptFromLoopingSkill) {
  std::pair<bool, bool> shown;
  buffs(maren).OnChangeBuffDebuffEvent.add([&](bool good, bool bad) { shown = {good, bad}; });
  const int weakness = write({BUFF_RATE_ATK, -4, 0, 60, debuff});
  give(maren, {BUFF_RATE_ATK, 100});
  for (int i = 0; i < 2; ++i) {
    buffs(maren).addActiveBuff(attackUp, blot);
    buffs(maren).addActiveBuff(weakness, blot, true);
  }
  buffs(maren).addActiveBuff(weakness, maren, true);
  EXPECT_EQ(buffs(maren).getBuffValue(BUFF_RATE_ATK), 100 + 15 + 15 - 4 - 4);

  buffs(maren).RemoveLoopSkillPassive(blot);
  EXPECT_EQ(buffs(maren).getBuffValue(BUFF_RATE_ATK), 126) << "that of the other attacker stays";
  EXPECT_EQ(shown, std::pair(true, true));
  buffs(maren).RemoveLoopSkillPassive(maren);
  EXPECT_EQ(shown, std::pair(true, false));

  EXPECT_EQ(buffs(maren).getBuffCount(), 2);
  for (const TableRow<BuffScript>& row : buffs(maren).getActiveBuffScripts()) EXPECT_EQ(row->ID, attackUp);
}

TEST_F(BuffHandlerTest, ImmunitiesAndResistancesBlockBuffs) {
  const struct {
    Unit::BUFF_KIND guard, kind;
    Unit::BUFF_SORT sort;
    const char* refusal;  // nullptr: the buff is added
  } cases[] = {
      {BUFF_BAD_BUFF_IMMUNE, BUFF_RATE_DEF, debuff, "BAD_BUFF_IMMUNE"},
      {BUFF_BAD_BUFF_IMMUNE, BUFF_RATE_DEF, debuffSp, nullptr},
      {BUFF_SUPER_DEF, BUFF_RATE_DEF, debuffSp, "SUPER_DEFENCE"},
      {BUFF_SUPER_DEF, BUFF_RATE_DEF, helpful, nullptr},
      {BUFF_GOOD_BUFF_IMMUNE, BUFF_RATE_DEF, helpful, "Reject"},
      {BUFF_GOOD_BUFF_IMMUNE, BUFF_RATE_DEF, debuff, nullptr},
      {BUFF_BAD_BUFF_IMMUNE_RESIST, BUFF_RATE_DEF, debuffSp, "Resistance"},
      {BUFF_STUN_RESIST, BUFF_STUN, debuff, "Resistance"},
      {BUFF_STUN_RESIST, BUFF_SLEEP, debuff, nullptr},
      {BUFF_PULLING_RESIST, BUFF_PULLING2, debuff, "Resistance"},
      {BUFF_RATE_ATK, BUFF_KNOCK_BACK, debuff, "Resistance"},  // Maren's own resistance
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(nameOf(c.guard) + " against " + nameOf(c.kind));
    give(maren, {c.guard, 100});
    const int id = write({c.kind, 1, 0, 60, c.sort});
    buffs(maren).addActiveBuff(id, blot);
    EXPECT_EQ(buffs(maren).getBuffExist(c.kind), !c.refusal);
    if (c.refusal) {
      EXPECT_EQ(floating(), std::vector{Lang::MSG(c.refusal)});
      buffs(maren).addActiveBuff(id, blot, false, true, true);
      EXPECT_TRUE(buffs(maren).getBuffExist(c.kind)) << "nobody withstands what an interaction gives";
    }
    hub().buffmanager->removeAllBuff(maren);
    app->runFor(3);
  }
}

TEST_F(BuffHandlerTest, ResistanceIsAChance) {
  give(maren, {BUFF_SILENCE_RESIST, 30});
  const int silence = write({BUFF_SILENCE, 1, 0, 60, debuff});
  for (int i = 0; i < 400; ++i) buffs(maren).addActiveBuff(silence, blot);
  EXPECT_NEAR(buffs(maren).getBuffValue(BUFF_SILENCE), 280, 30);
}

TEST_F(BuffHandlerTest, ObjectsAndDeadUnitsTakeNoBuffs) {
  const GameObject barrel = stand(barrelId, RED), fallen = stand(blotId, RED);
  kill(fallen);
  for (const GameObject& unit : {barrel, fallen}) buffs(unit).addActiveBuff(attackUp, maren);
  put(blot, {BUFF_HERO_OUT});
  buffs(blot).addActiveBuff(9998, maren);
  for (const GameObject& unit : {barrel, fallen, blot}) EXPECT_TRUE(buffs(unit).getActiveBuffs().empty());
}

TEST_F(BuffHandlerTest, InvalidCommandsAreIgnored) {
  buffs(maren).addActiveBuff(attackUp, blot);
  const std::size_t passives = buffs(maren).getPassiveBuffs().size();
  const Vec3 place = maren->position();
  const int hp = status(maren).curHp;

  for (const int position : {-1, 7}) {
    Command::send(maren, Command::commandRemoveActiveBuff, commands::BuffRemoval{position});
    Command::send(maren, Command::commandRemovePassiveBuff, commands::BuffRemoval{position});
  }
  const int active = int(IBuff::BUFF_ADD_TYPE::ACTIVE);
  Command::send(maren, commands::ActiveBuff{.attacker = blot, .id = 9998});
  Command::send(maren, commands::PassiveBuff{.attacker = blot, .id = 9998, .isFirstStart = true});
  Command::send(maren,
                commands::PassiveBuff{.attacker = blot, .id = attackUp, .isFirstStart = true, .addType = active});
  Command::send(maren, Command::commandChangePosition, {"77"});
  Command::send(maren, Command::commandChangePosition, {"heromanager"});
  Command::send(maren, commands::Stat{.which = StageUnitStatus::HEAL_POINT, .amount = -50});
  Command::send(maren, commands::Stat{.which = 12, .amount = 1});

  EXPECT_EQ(buffs(maren).getActiveBuffs().size(), 1u);
  EXPECT_EQ(buffs(maren).getPassiveBuffs().size(), passives);
  EXPECT_EQ(maren->position(), place);
  EXPECT_EQ(status(maren).curHp, hp);
  complaints = 7;
}

TEST_F(BuffHandlerTest, DamageEndsSleepAndStunsOverlap) {
  for (int i = 0; i < 2; ++i) buffs(maren).addActiveBuff(asleep, blot);
  hit(maren, 1, blot);
  EXPECT_FALSE(buffs(maren).getBuffExist(BUFF_SLEEP));

  put(maren, {BUFF_STUN, 0, 0, 1, debuff});
  put(maren, {BUFF_STUN, 0, 0, 2, debuff});
  app->runFor(1.5f);
  EXPECT_TRUE(actions(maren).isDebuffMove());
  app->runFor(1);
  EXPECT_FALSE(actions(maren).isDebuffMove());
}

TEST_F(BuffHandlerTest, TeleportShakesOffPursuers) {
  ai(blot).setTarget(maren);
  put(maren, {BUFF_TELEPORT, 2, 0, 1});
  ASSERT_TRUE(playUntil([&] { return !buffs(maren).getBuffExist(BUFF_TELEPORT); }, 2));
  EXPECT_FALSE(ai(blot).target);
  app->runFor(1.5f);
  ai(blot).findTarget(PatternScript::TARGET::ENEMY_CLOSEST);
  EXPECT_EQ(ai(blot).target, maren);
}

TEST_F(BuffHandlerTest, PullingTakesTargetsOfCurrentSkill) {
  const GameObject corvin = place(CORVIN, BLUE, {3, 0, 10}, NO_AI);  // his skill has a radius of 5
  const GameObject near = place(blotId, RED, {7, 0, 10}, NO_AI);
  const Vec3 farPlace = blot->position();
  ai(corvin).setTarget(near);
  actions(corvin).playFixSKill();
  put(corvin, {BUFF_PULLING}, corvin);
  app->runFor(0.3f);
  EXPECT_LT(near->position().x, 5);
  EXPECT_EQ(blot->position(), farPlace);
}

TEST_F(BuffHandlerTest, PullingAndChargeFindFarthestEnemy) {
  const GameObject corvin = place(CORVIN, BLUE, {3, 0, 10}, NO_AI), near = place(blotId, RED, {7, 0, 10}, NO_AI);
  for (const GameObject& farthest : {blot, near}) {
    put(corvin, {BUFF_PULLING2}, corvin);
    app->runFor(1);
    EXPECT_LT(distance(farthest->position(), corvin->position()), 3);
  }
  near->setPosition({9, 0, 10});
  blot->setPosition({3, 0, 3});
  for (const GameObject& farthest : {blot, near}) {
    corvin->setPosition({3, 0, 10});
    put(corvin, {BUFF_CHARGE3}, corvin);
    app->runFor(1);
    EXPECT_LT(distance(farthest->position(), corvin->position()), 3);
    kill(farthest);
  }
}

TEST_F(BuffHandlerTest, TargetResetDropsOnlyHiddenTargets) {
  const GameObject tobin = stand(tobinId, BLUE), hunter = stand(blotId, RED);
  put(tobin, {BUFF_DONT_TARGET});
  ai(blot).setTarget(maren);
  ai(hunter).setTarget(tobin);
  put(maren, {BUFF_TARGET_RESET});
  EXPECT_EQ(ai(blot).target, maren);
  EXPECT_NE(ai(hunter).target, tobin);
}

TEST_F(BuffHandlerTest, SkillCanBeReadyAtBattleStart) {
  const GameObject twin = marenWith({BUFF_GET_COUNT_FIRST_ENEMY});
  EXPECT_EQ(actions(maren).battlePoint3(), 0);
  EXPECT_EQ(actions(twin).battlePoint3(), actions(twin).maxBattlePoint3());
  put(twin, {BUFF_HISTORY_PASSIVE_DEL});
  EXPECT_EQ(actions(twin).battlePoint3(), 0);
}

TEST_F(BuffHandlerTest, SummonsThatDieEarlyReleaseTheirCarrier) {
  const auto summons = [&] {
    Units found;
    for (const Ref<StageAIHandler>& unit : findAll<StageAIHandler>())
      if (unit->summonOwner == blot && !unit->status->isDie()) found.push_back(unit->object());
    return found;
  };
  const Row cage{BUFF_SUMMON, blotId, 2, 3, helpful, Unit::BUFF_POSITION::TARGET};
  give(blot, {BUFF_SUMMON_COUNT, 1.5f});
  put(blot, cage, maren);
  app->frames(2);
  ASSERT_EQ(summons().size(), 3u);
  EXPECT_EQ(status(summons()[0]).herodata->Rank, 10) << "as their owner's";
  kill(summons()[0]);
  EXPECT_EQ(actions(blot).isCantMove, 2);
  for (const GameObject& summon : summons()) kill(summon);
  EXPECT_FALSE(actions(blot).isDebuffMove());
  EXPECT_FALSE(buffs(blot).getBuffExist(BUFF_SUMMON));

  // One summon is destroyed without dying; the others end with the buff.
  put(blot, cage, maren);
  destroy(summons().at(0));
  app->runFor(3.5f);
  EXPECT_TRUE(summons().empty());
  EXPECT_FALSE(actions(blot).isDebuffMove());
}

TEST_F(BuffHandlerTest, PooledBuffsAreReused) {
  buffs(maren).addActiveBuff(stun, blot);
  const IBuff* const first = buffs(maren).getActiveBuffs().at(0).get();
  buffs(maren).removeAllBuff();
  buffs(blot).addActiveBuff(stun, maren);
  EXPECT_EQ(buffs(blot).getActiveBuffs().at(0).get(), first);
  EXPECT_EQ(first->Target, blot);
}

TEST_F(PassiveBuffTest, AuraLastsAsLongAsItsGiver) {
  const GameObject tobin = stand(tobinId, BLUE);
  const GameObject oda = stand(odaId, BLUE);  // her passive skill quickens the team
  const auto pace = [](const GameObject& unit) { return buffs(unit).getBuffValue(BUFF_RATE_MOVE_SPEED); };
  buffs(oda).addUnitBuff(false, false);
  for (const GameObject& unit : {maren, tobin, oda}) EXPECT_EQ(pace(unit), 15);
  EXPECT_EQ(pace(blot), 0);
  put(blot, {BUFF_PROVOKE, 0, 0, 60, debuff}, oda);

  give(oda, {BUFF_REVIVAL, 50, 1});
  kill(oda);
  EXPECT_EQ(pace(maren), 0);
  EXPECT_FALSE(buffs(blot).getBuffExist(BUFF_PROVOKE));
  app->runFor(5);
  for (const GameObject& unit : {maren, tobin, oda}) EXPECT_EQ(pace(unit), 15);

  // An aura that another buff has taken from its giver doesn't come back if that buff ends with the giver's death.
  put(oda, {BUFF_HISTORY_PASSIVE_DEL});
  EXPECT_EQ(pace(oda), 0);
  kill(oda);
  EXPECT_EQ(pace(maren), 0);
}

TEST_F(PassiveBuffTest, AurasReturnAfterLossAndRevival) {
  const GameObject tobin = stand(tobinId, BLUE), oda = stand(odaId, BLUE);
  const auto pace = [](const GameObject& unit) { return buffs(unit).getBuffValue(BUFF_RATE_MOVE_SPEED); };
  const auto raise = [this](const GameObject& unit) {  // as a card of the defence does
    unit->setActive(true);
    Command::send(unit, Command::commandRevival, {GameObject(), false, 50.f});
    app->runFor(5);
  };
  buffs(oda).addUnitBuff(false, false);
  put(maren, {BUFF_HISTORY_PASSIVE_DEL, 0, 0, 1});
  EXPECT_EQ(pace(maren), 0);
  app->runFor(2);
  EXPECT_EQ(pace(maren), 15);

  kill(tobin);
  kill(oda);
  app->runFor(5);
  raise(oda);
  EXPECT_EQ(pace(tobin), 0);
  raise(tobin);
  EXPECT_EQ(pace(tobin), 15);
}

TEST_F(PassiveBuffTest, BuffForWeakestIsRemovedFromItsTarget) {
  const GameObject tobin = stand(tobinId, BLUE), corvin = stand(CORVIN, BLUE);
  hitDownTo(tobin, 50);
  give(corvin, {BUFF_RATE_ATK, 10}, TARGET::TEAM_LOW_HP);
  ASSERT_TRUE(buffs(tobin).getBuffExist(BUFF_RATE_ATK));
  hitDownTo(maren, 20);
  kill(corvin);
  EXPECT_FALSE(buffs(tobin).getBuffExist(BUFF_RATE_ATK));
}

TEST_F(PassiveBuffTest, AbsentHeroKeepsGivingMostBuffs) {
  const GameObject tobin = stand(tobinId, BLUE);
  give(tobin, {BUFF_GET_ATK_TEAM_MISSILE, 1}, TARGET::TEAM);
  give(tobin, {BUFF_GET_ATK_TEAM_MELEE, 1}, TARGET::TEAM);
  EXPECT_FALSE(buffs(tobin).getBuffExist(BUFF_GET_ATK_TEAM_MISSILE));
  for (int i = 0; i < 2; ++i) put(tobin, {BUFF_HERO_OUT, 0, 0, 5});
  EXPECT_EQ(buffs(tobin).getBuffCount(), 1) << "nobody sends away who isn't there";
  EXPECT_TRUE(buffs(maren).getBuffExist(BUFF_GET_ATK_TEAM_MISSILE));
  EXPECT_FALSE(buffs(maren).getBuffExist(BUFF_GET_ATK_TEAM_MELEE));
}

TEST_F(PassiveBuffTest, RaceLosesPassiveSkillsButNotMods) {
  status(maren).herodata->ModID[2] = 402;  // a mod with a revival, and with a buff for each dead enemy
  buffs(maren).addUnitBuff(true, false);
  give(maren, {BUFF_SUPPORT_REVIVAL, 50, 1});
  put(maren, {BUFF_MYTH_PASSIVE_DEL});
  EXPECT_TRUE(buffs(maren).getBuffExist(BUFF_RATE_MAX_HP));

  put(maren, {BUFF_HISTORY_PASSIVE_DEL, 0, 0, 1});
  give(maren, {BUFF_RATE_ATK, 10});
  EXPECT_EQ(buffs(maren).getPassiveBuffs().size(), 2u);  // those of the mod
  EXPECT_EQ(percentLeft(maren), 100);
  app->runFor(2);
  EXPECT_TRUE(buffs(maren).getBuffExist(BUFF_RATE_MAX_HP));
  EXPECT_TRUE(buffs(maren).IsPossibleRevival());
  EXPECT_FALSE(buffs(maren).IsPossibleSupportRevival());
}

TEST_F(PassiveBuffTest, PartyBuffsComeAndGoWithPassiveSkills) {
  const int earned = write({BUFF_RATE_MAX_HP, 10});
  setBattleMode({.partyBuffs = {earned, earned}});
  const GameObject twin = stand(marenId, BLUE);
  buffs(twin).addUnitBuff(true, false);
  const float withOwnSkill = buffs(twin).getBuffValue(BUFF_RATE_MAX_HP);
  ASSERT_GT(withOwnSkill, 20);

  put(twin, {BUFF_HISTORY_PASSIVE_DEL, 0, 0, 1});
  EXPECT_EQ(buffs(twin).getBuffValue(BUFF_RATE_MAX_HP), 0);
  EXPECT_EQ(percentLeft(twin), 100);
  app->runFor(2);
  EXPECT_EQ(buffs(twin).getBuffValue(BUFF_RATE_MAX_HP), withOwnSkill) << "with both of the equal ones";
}

TEST_F(SpecialBuffTest, RevivalKeepsItsUsesThroughDeath) {
  const GameObject twin = marenWith({BUFF_REVIVAL, 40, 2});
  const IBuff* const revival = buffs(twin).getPassiveBuffs().back().get();

  kill(twin);
  put(twin, {BUFF_HERO_OUT, 0, 0, 1});  // has no effect on a unit that is dead
  give(blot, {BUFF_REVIVAL, 10, 1});
  EXPECT_NE(buffs(blot).getPassiveBuffs().back().get(), revival);
  ASSERT_TRUE(playUntil([&] { return !status(twin).isDie(); }, 5));
  EXPECT_NEAR(percentLeft(twin), 40, 0.5f);
  EXPECT_EQ(buffs(twin).getPassiveBuffs().back().get(), revival);

  app->frames(5);
  EXPECT_TRUE(rises(twin));
  EXPECT_FALSE(buffs(twin).getBuffExist(BUFF_REVIVAL));
  EXPECT_FALSE(rises(twin));
}

TEST_F(SpecialBuffTest, SupportRevivalRevivesOnlyOthers) {
  const GameObject tobin = stand(tobinId, BLUE);
  give(tobin, {BUFF_SUPPORT_REVIVAL, 70, 0.3f});  // a number of uses below 1 counts as 1
  EXPECT_FALSE(buffs(tobin).GetSupporterBuffHandler());
  kill(maren);
  EXPECT_FALSE(buffs(tobin).getBuffExist(BUFF_SUPPORT_REVIVAL));
  EXPECT_EQ(floating(), (std::vector{Lang::MSG("TEAM_REVIVAL"), Lang::MSG("REVIVAL")}));
  ASSERT_TRUE(playUntil([&] { return !status(maren).isDie(); }, 5));
  EXPECT_NEAR(percentLeft(maren), 70, 0.5f);
  app->frames(5);
  EXPECT_FALSE(rises(maren));

  give(tobin, {BUFF_SUPPORT_REVIVAL, 70, 2});
  buffs(tobin).UseSupportRevival();
  EXPECT_TRUE(buffs(tobin).IsPossibleSupportRevival());
  buffs(tobin).UseSupportRevival();
  EXPECT_FALSE(buffs(tobin).IsPossibleSupportRevival());
}

TEST_F(SpecialBuffTest, HpThresholdGivesEachKindOncePerHit) {
  const int great = write({BUFF_RATE_ATK, 100});
  give(maren, {BUFF_HP_UNDER_GET, 30, 1, float(great)});
  give(maren, {BUFF_HP_UNDER_GET, 50, 1, attackUp});
  give(maren, {BUFF_HP_UNDER_GET, 40, 2, defenceUp});
  const auto given = [&] {
    return std::pair(buffs(maren).getBuffValue(BUFF_RATE_ATK), buffs(maren).getBuffValue(BUFF_RATE_DEF));
  };

  hitDownTo(maren, 60);
  EXPECT_EQ(given(), std::pair(0.f, 0.f));
  hitDownTo(maren, 20);
  EXPECT_EQ(given(), std::pair(15.f, 20.f));
  hitDownTo(maren, 10);
  EXPECT_EQ(given(), std::pair(15.f, 20.f));

  status(maren).SetHP(status(maren).GetBaseHP());
  hitDownTo(maren, 20);
  EXPECT_EQ(given(), std::pair(115.f, 40.f));
  EXPECT_FALSE(buffs(maren).getBuffExist(BUFF_HP_UNDER_GET));
}

TEST_F(SpecialBuffTest, BagOfCrumbsSummonsHelpersForAWhile) {
  const int bagOfCrumbs = 406, helpers = 2, stay = 20;
  status(maren).herodata->ModID[0] = bagOfCrumbs;
  buffs(maren).addUnitBuff(true, false);
  const auto come = [&] {
    Units team;
    hub().unitController->getAll(true, team);
    return std::ranges::count_if(team, [&](const GameObject& unit) {
      return ai(unit).IsBlueTeam() && ai(unit).summonOwner == maren && !status(unit).isDie();
    });
  };
  hitDownTo(maren, 60);
  EXPECT_EQ(come(), 0);
  hitDownTo(maren, 40);
  EXPECT_EQ(come(), helpers);
  app->runFor(stay - 1.5f);
  EXPECT_EQ(come(), helpers);
  int timers = 0;
  for (const Ref<HPGaugeHandler>& gauge : findAll<HPGaugeHandler>())
    timers += gauge->summonTimer->active() && gauge->summonTimer->getInChildren<Text>()->text() == "1";
  EXPECT_EQ(timers, helpers) << "seconds that are left";
  app->runFor(2);
  EXPECT_EQ(come(), 0);
}

TEST_F(ConditionBuffTest, TimeBuffGrowsInTenSteps) {
  give(maren, {BUFF_INCREASE_ATK, 3, 0, 1});
  hub().buffmanager->addPassiveOneTarget(maren, false, false);
  app->runFor(0.9f);
  EXPECT_EQ(bonus(maren), 0);
  stand(odaId, BLUE);  // a team mate's aura doesn't set it back
  app->runFor(0.3f);
  EXPECT_EQ(bonus(maren), 3);
  app->runFor(12);
  EXPECT_EQ(bonus(maren), 30);
}

TEST_F(ConditionBuffTest, TimeBuffGrowsOnceWhenItComesBack) {
  const GameObject twin = marenWith({BUFF_INCREASE_ATK, 3, 0, 0.2f});
  put(twin, {BUFF_HISTORY_PASSIVE_DEL, 0, 0, 0.5f});
  app->runFor(4);
  EXPECT_EQ(bonus(twin), 30);
}

TEST_F(BattleTest, TeamBonusesApplyFromBattleStart) {
  // The passive skills of Maren, Tobin, Corvin, and Oda's for the team.
  std::string table = Resources::Load<TextAsset>("buff")->text;
  for (const std::string row :
       {"141,0,503,0,2,0,0.5", "146,0,511,0,5,0,0", "143,0,517,0,7,0,0", "145,0,505,0,1,0,0.5"}) {
    const std::size_t start = table.find("\n" + row.substr(0, 4)) + 1;
    table.replace(start, table.find('\n', start) - start, row + ",0,0,0,0");
  }
  content->add("buff", table);
  ASSERT_TRUE(BuffScript::INIT() && StageUnitScript::INIT());
  setLineup({1, 2, 3, 4});

  startStage(1, 2);
  app->runFor(6);
  std::vector<std::array<float, ConditionBuffManager::slots>> bonuses;
  for (const GameObject& hero : factory().HeroManager->heros) {
    if (!hero) continue;
    bonuses.emplace_back();
    for (std::size_t slot = 0; slot < ConditionBuffManager::slots; ++slot)
      bonuses.back()[slot] = hero->get<ConditionBuffManager>()->GetConditionValues(int(slot));
  }
  EXPECT_EQ(bonuses, (decltype(bonuses){{20, 0, 0, 0, 10}, {0, 15, 0, 0, 10}, {0, 0, 0, 0, 10}, {0, 0, 7, 0, 10}}));
}

TEST_F(ConditionBuffTest, EnemiesAndTeamMatesAreCounted) {
  give(maren, {BUFF_GET_ATK_ENEMY, 2});
  give(maren, {BUFF_GET_DEF_TEAM_MELEE, 5});
  give(maren, {BUFF_GET_MOVE_SPEED_TEAM_MISSILE, 7});
  stand(blotId, RED);
  const GameObject corvin = stand(CORVIN, BLUE);
  for (const int who : {tobinId, vixId}) stand(who, BLUE);
  EXPECT_EQ(bonus(maren), 4);
  EXPECT_EQ(bonus(maren, ConditionBuffManager::DEF), 5);
  EXPECT_EQ(bonus(maren, ConditionBuffManager::MOVE_SPEED), 14);
  kill(blot);
  kill(corvin);
  EXPECT_EQ(bonus(maren), 2);
  EXPECT_EQ(bonus(maren, ConditionBuffManager::DEF), 0);
}

TEST_F(ConditionBuffTest, LostHitPointsAndHitsCount) {
  give(maren, {BUFF_GET_ATK_DOWN_HP, 50});
  hitDownTo(maren, 40);
  EXPECT_NEAR(bonus(maren), 30, 0.1f);

  for (const GameObject& attacker : {blot, stand(blotId, RED)}) {
    give(attacker, {BUFF_HIT_DOWN_DEF, 2});
    for (int i = 0; i < 12; ++i) hit(maren, 1, attacker);
  }
  EXPECT_EQ(bonus(maren, ConditionBuffManager::DEF), -2 * 9 * 2);
}

TEST_F(ConditionBuffTest, DeathsAndKillsCountUpToTen) {
  const GameObject tobin = stand(tobinId, BLUE);
  give(maren, {BUFF_KILL_GET_ATK, 5});
  put(maren, {BUFF_KILL_GET_ATK, 1});
  give(maren, {BUFF_KILL_GET_HP, 2});
  give(maren, {BUFF_TEAM_DEATH_GET_DEF, 8});
  give(tobin, {BUFF_DEATH_GET_HP, 3});
  hitDownTo(maren, 50);
  kill(blot, maren);
  EXPECT_NEAR(percentLeft(maren), 52, 0.2f);
  for (int i = 0; i < 11; ++i) kill(place(blotId, RED, {18, 0, 2 + float(i)}, NO_AI), maren);
  EXPECT_EQ(bonus(maren), 60);
  EXPECT_EQ(bonus(maren, ConditionBuffManager::HP), 0);
  EXPECT_EQ(bonus(tobin, ConditionBuffManager::HP), 30);

  buffs(maren).removeActiveBuff(*buffs(maren).getActiveBuffs().at(0));
  EXPECT_EQ(bonus(maren), 45);
  EXPECT_EQ(bonus(maren, ConditionBuffManager::DEF), 0);
  kill(tobin);
  EXPECT_EQ(bonus(maren, ConditionBuffManager::DEF), 8);
}

TEST_F(BuffHandlerTest, ShowRoomBuffsNeedNoCommandsOrChecks) {
  give(maren, {BUFF_SUPER_DEF});
  CommandManager::Instance()->close();
  buffs(maren).addActiveBuffShowRoom(stun, blot);
  EXPECT_TRUE(actions(maren).isDebuffMove());
  buffs(maren).removeActiveBuffShowRoom(stun);
  EXPECT_FALSE(actions(maren).isDebuffMove());
}
