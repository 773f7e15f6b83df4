/*
 * Lets single units act in short simulated fights and checks whom they attack, when they use
 * skills, and how they enter and leave the field. The usual pattern is to place units, change one
 * condition, let game time run, and then read a state, a target or hit points. Several tests clear
 * isPause on a unit made by dummy when it is to fight on its own, while units made by place walk
 * and attack without that. Times and positions depend on each other: a wait often has to end
 * before a buff runs out or after an attack under way has finished.
 */
#include "battle/ai/battle_target_manager.h"
#include "battle/ai/skill_range_handler.h"
#include "battle/ai/skill_range_manager.h"
#include "battle/flow/mob_appear_direction.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/loading/map_json_manager.h"
#include "battle/loading/placement_manager.h"
#include "battle/units/skill_message.h"
#include "battle/units/stage_unit_controller.h"
#include "data/tables/buff_kind.h"
#include "engine/physics/nav_agent.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"
#include "engine/view/things.h"
#include "fight_test.h"

using namespace engine;
using enum Unit::BUFF_KIND;

namespace {

// The waits return a result instead of asserting, so a test can also require that something does
// not happen within the time, as in EXPECT_FALSE(isHit(far, 3)).
struct UnitAITest : FightTest {
  // Compares the state again and again while the game plays, and gives false if the wanted one has
  // not come within the limit.
  bool enters(const GameObject& unit, ActorState wanted, float within) {
    return playUntil([&] { return state(unit) == wanted; }, within);
  }
  bool isHit(const GameObject& unit, float within) {
    // The starting hit points are captured once, when the lambda is made, so damage from before
    // the call doesn't count and a wounded unit has to lose more.
    return playUntil([&, before = status(unit).curHp] { return status(unit).curHp < before; }, within);
  }
  // Returns which of its skills the unit may use now.
  static std::string permitted(const GameObject& unit) {
    // Filled in by isSkillPlayOK, and read only after that call has returned true.
    bool isFix = false;
    if (!SkillMessage::isSkillPlayOK(ai(unit), actions(unit), isFix)) return "none";
    return isFix ? "fixed" : "selected";
  }
  // Places a unit as a map does: hidden until its entrance.
  GameObject waiting(PlacementUnitData record) {
    // The record is a copy, so these two values replace whatever the caller gave and leave the
    // caller's own data alone.
    record.S = 1;
    record.RY = 270;
    return hub().placementmanager->InitMobObject(record, 0, nullptr);
  }
  // Searches anew at each call, so that calls before and after an indicator vanishes can give
  // different counts.
  static std::vector<Ref<SkillRangeHandler>> indicators() { return findAll<SkillRangeHandler>(); }
};

}  // namespace

TEST_F(UnitAITest, UnitWalksToItsTargets) {
  // From x = 4 the nearer dummy is 8 away and the other about 16.5, so maren has to walk in either
  // case, and near has to be hit first.
  const GameObject near = dummy({12, 0, 7}), far = dummy({20, 0, 3}), maren = place(marenId, BLUE, {4, 0, 7});
  ASSERT_TRUE(enters(maren, ActorState::MOVE, 0.2f));
  EXPECT_FLOAT_EQ(ai(maren).navAgnt->speed, actions(maren).getMovingDistance());
  ASSERT_TRUE(isHit(near, 5));
  // The distance is read at the moment of the first hit, when she should have stopped at her
  // attack range and not closer.
  EXPECT_NEAR(actions(maren).GetDistance(actions(near)), row(marenId).GetAttackRange(), 0.3f);

  give(maren, BUFF_RUSH, 0);
  EXPECT_EQ(ai(maren).getMovingSpeed(), numbers(maren).GetMovingSpeed()) << "it has reached its target";

  // With 1 hit point left the next hit kills near, and the 8 s have to cover the walk on to far as
  // well.
  status(near).SetHP(1);
  EXPECT_TRUE(isHit(far, 8));

  StageAIHandler::pauseHeroAI();
  // An attack already begun may still land after the pause, so 2 s pass before the check that no
  // more hits come.
  app->runFor(2);
  EXPECT_FALSE(isHit(far, 3));
  StageAIHandler::resumeHeroAI();
  EXPECT_TRUE(isHit(far, 2));

  // After setHeroEnd a call of startAI must not set the unit going again; the 2 s let the last
  // attack run out.
  ai(maren).setHeroEnd();
  ai(maren).startAI();
  app->runFor(2);
  EXPECT_FALSE(isHit(far, 3));
}

TEST_F(UnitAITest, WalkDestinationUpdatesEverySecond) {
  const GameObject far = dummy({20, 0, 3}), maren = place(marenId, BLUE, {4, 0, 7});
  ASSERT_TRUE(enters(maren, ActorState::MOVE, 0.2f));
  const auto aim = [&] { return ai(maren).navAgnt->destination().z; };
  far->setPosition({20, 0, 10});
  // The target moves from z = 3 to z = 10 just after the walk starts. After 0.6 s the agent must
  // still aim at about 3, and after 1.2 s at about 10, so the update has to fall between the two
  // checks.
  app->runFor(0.6f);
  EXPECT_NEAR(aim(), 3, 0.5f);
  app->runFor(0.6f);
  EXPECT_NEAR(aim(), 10, 0.5f);
}

// Shows the precedence: an order given by SetInteractionMode beats a provocation, and a
// provocation beats the target the unit chose itself.
TEST_F(UnitAITest, ProvocationAndOrdersOverrideTargetRule) {
  const GameObject near = dummy({6, 0, 7}), far = dummy({14, 0, 7}), barrel = dummy({4, 0, 12}, RED, barrelId);
  const GameObject maren = place(marenId, BLUE, {4, 0, 7});
  ASSERT_TRUE(isHit(near, 2));
  ai(maren).buffHandler->addActiveBuff(107, far);
  EXPECT_EQ(ai(maren).target, far);
  ai(maren).SetInteractionMode(barrel, true);
  EXPECT_EQ(ai(maren).target, barrel);
  // The limit is shorter than the 4 s a provocation lasts, so far's is still running when the
  // order is withdrawn below.
  EXPECT_TRUE(isHit(barrel, 3.5f));
  // A next target set during an order is used up without effect: the target stays the barrel, and
  // nextTarget is cleared so that it can't take over later.
  ai(maren).nextTarget = near;
  ai(maren).setTargetSkillEnd();
  EXPECT_EQ(ai(maren).target, barrel);
  EXPECT_FALSE(ai(maren).nextTarget);
  // Withdrawing the order brings back the provoker, not near, which was the unit's first choice.
  ai(maren).SetInteractionMode(barrel, false);
  EXPECT_EQ(ai(maren).target, far);

  // Without a provocation or an order nothing holds the target any longer, so the next target is
  // taken over when the skill ends.
  ai(maren).buffHandler->removeAllBuff();
  ai(maren).nextTarget = far;
  ai(maren).setTargetSkillEnd();
  EXPECT_EQ(ai(maren).target, far);
  ai(maren).setTargetSkillEnd();  // no next target is set
  EXPECT_EQ(ai(maren).target, far);
}

TEST_F(UnitAITest, LaterProvocationOutlastsEarlier) {
  const GameObject near = dummy({6, 0, 7}), far = dummy({10, 0, 7}), last = dummy({10, 0, 10});
  const GameObject maren = place(marenId, BLUE, {4, 0, 7});
  const auto provoke = [&](const GameObject& by) { ai(maren).buffHandler->addActiveBuff(107, by); };  // for 4 s
  // The provocations cover 0 to 4 s and 2 to 6 s. At 5 s the first has expired and must not take
  // the second with it; at 6.5 s both are over.
  provoke(far);
  app->runFor(2);
  provoke(last);
  app->runFor(3);
  EXPECT_EQ(ai(maren).target, last);
  app->runFor(1.5f);
  // She may have walked towards her provokers meanwhile, so she is put back within 2 of near. The
  // hit then shows that a target set by hand is kept again.
  maren->setPosition({4, 0, 7});
  ai(maren).setTarget(near);
  EXPECT_TRUE(isHit(near, 3));
}

TEST_F(UnitAITest, RenewedProvocationLastsFullTime) {
  const GameObject far = dummy({10, 0, 7});
  const GameObject maren = place(marenId, BLUE, {4, 0, 7});
  const auto provoke = [&] { ai(maren).buffHandler->addActiveBuff(107, far); };  // for 4 s
  // The same provoker acts at 0 s and at 2 s. The check at 5 s fails if the first end at 4 s still
  // counted, and the check at 6.5 s fails if the two times were added up to 8 s.
  provoke();
  app->runFor(2);
  provoke();
  app->runFor(3);
  EXPECT_TRUE(ai(maren).isProvoked());
  EXPECT_EQ(ai(maren).aniHandler->provokeTarget, far);
  app->runFor(1.5f);
  EXPECT_FALSE(ai(maren).isProvoked());
  EXPECT_FALSE(ai(maren).aniHandler->provokeTarget);
}

TEST_F(UnitAITest, OlderProvocationReturnsWhenProvokerDies) {
  const GameObject older = dummy({10, 0, 7}), newer = dummy({8, 0, 7});
  const GameObject maren = place(marenId, BLUE, {4, 0, 7});
  // older provokes from 0 to 4 s and newer from 1 to 5 s, and the later one leads while both last.
  for (const GameObject& by : {older, newer}) {
    ai(maren).buffHandler->addActiveBuff(107, by);  // for 4 s
    app->runFor(1);
  }
  EXPECT_EQ(ai(maren).aniHandler->provokeTarget, newer);
  // The damage is far beyond any hit points here, so the newer provoker dies at 2 s, while the
  // older still has 2 s left.
  actions(newer).playDamageEvent(maren, 10'000'000, true);
  app->runFor(0.2f);
  EXPECT_TRUE(ai(maren).isProvoked());
  EXPECT_EQ(ai(maren).target, older);
  // This is about 4.7 s after the start. The older provocation has ended at its own 4 s, so its
  // return did not restart its time, and the dead unit's time up to 5 s no longer counts.
  app->runFor(2.5f);
  EXPECT_FALSE(ai(maren).isProvoked());
}

TEST_F(UnitAITest, HitByAnotherRenewsTarget) {
  const GameObject near = dummy({6, 0, 7}), far = dummy({14, 0, 7}), maren = dummy({4, 0, 7}, BLUE, marenId);
  ai(maren).setTarget(far);
  // The first blow comes from the current target and must leave it in place; the second comes from
  // another unit and must move the target there.
  for (const GameObject& attacker : {far, near}) {
    actions(maren).playDamageEvent(attacker, 1, false);
    EXPECT_EQ(ai(maren).target, attacker);
  }
}

TEST_F(UnitAITest, AttackDurationMatchesClip) {
  const GameObject blot = dummy({6, 0, 7}), maren = dummy({4, 0, 7}, BLUE, marenId);
  // Without a target no attack starts, and the duration is 0.
  EXPECT_EQ(ai(maren).commonAttack(0), 0);
  ai(maren).target = blot;
  // Attack speed shortens the attack: a clip of 1 s at speed 2 would give 0.5 s.
  EXPECT_FLOAT_EQ(ai(maren).commonAttack(0), actions(maren).aniSkills[0]->length() / actions(maren).GetAttackSpeed());
  EXPECT_EQ(state(maren), ActorState::SKILL0);
}

TEST_F(UnitAITest, SkillUseConditions) {
  // The blot begins 12 away, out of reach of both skills, while the barrel stands only 2 away. The
  // moves below bring the blot to 4.5 and then to 2.
  const GameObject blot = dummy({16, 0, 7}), maren = dummy({4, 0, 7}, BLUE, marenId);
  dummy({4, 0, 9}, RED, barrelId);
  hero(maren).Rank = StageUnitScript::REQ_RANK_ADDITIONAL_SKILL1;
  ai(maren).isPause = false;
  // Comes before the first query so that the answers below depend on positions and hindrances
  // alone. The charge is spent by the end, when battlePoint3 is 0.
  actions(maren).playCountMax();
  EXPECT_EQ(permitted(maren), "none");  // no skill is used on a barrel alone
  blot->setPosition({8.5f, 0, 7});
  EXPECT_EQ(permitted(maren), "selected");  // in the selected skill's line, outside the fixed one's circle
  blot->setPosition({6, 0, 7});
  EXPECT_EQ(permitted(maren), "fixed");

  // Pointers let one loop set and clear flags of different objects. Each is cleared again before
  // the next is set; otherwise the first would hide whether the others block skills by themselves.
  for (bool* hindrance : {&actions(maren).isStun, &controller().isScroll, &controller().isOver}) {
    *hindrance = true;
    EXPECT_EQ(permitted(maren), "none");
    *hindrance = false;
  }
  give(maren, BUFF_SILENCE, 0);
  EXPECT_EQ(permitted(maren), "none");
  ai(maren).buffHandler->removeAllBuff();
  EXPECT_EQ(permitted(maren), "fixed");
  ai(maren).isPause = true;
  EXPECT_EQ(permitted(maren), "none");
  ai(maren).isPause = false;
  // Now the unit acts on its own: the fixed skill comes first, the selected one follows, and then
  // it returns to its battle idle.
  ASSERT_TRUE(enters(maren, ActorState::SKILL_FIX, 0.2f));
  ASSERT_TRUE(enters(maren, ActorState::SKILL_SELECT, 3));
  EXPECT_EQ(actions(maren).battlePoint3(), 0);
  ASSERT_TRUE(enters(maren, ActorState::IDLE_BATTLE, 3));
}

TEST_F(UnitAITest, JoinSkillNeedsMatchingRace) {
  // Makes oda's skill one that joins heroes of the HISTORY race, so that maren's race alone
  // decides between the two calls below.
  row(odaId).skills[4].Sort = HeroSkill::SORT::ACTIVE_JOIN_HISTORY_HERO;
  dummy({6, 0, 7});
  const GameObject maren = dummy({4, 0, 7}, BLUE, marenId), oda = dummy({4, 0, 9}, BLUE, odaId);
  // A paused unit may use no skill, so without this the second call would have nothing to show.
  ai(oda).isPause = false;
  row(marenId).race = Unit::RACE::MYTHOLOGY;
  SkillMessage::addJoinSkillToTeam(maren, true);
  EXPECT_FALSE(actions(oda).isJoinSkill);
  row(marenId).race = Unit::RACE::HISTORY;
  SkillMessage::addJoinSkillToTeam(maren, true);
  EXPECT_EQ(state(oda), ActorState::SKILL_SELECT);
}

TEST_F(UnitAITest, BurstDelaysSkillAndEndsWhenHidden) {
  const GameObject blot = dummy({6, 0, 7}), maren = dummy({4, 0, 7}, BLUE, marenId);
  give(maren, BUFF_CHANCE_NORMAL_ATK, 100, 3);
  actions(maren).playCountMax();
  ai(maren).isPause = false;
  // The skill is charged and its target stands 2 away, yet normal attacks in bursts keep it from
  // starting for 4 s.
  EXPECT_FALSE(enters(maren, ActorState::SKILL_FIX, 4));
  ASSERT_TRUE(isHit(blot, 2));

  // Hidden while it is attacking and shown again, the unit must be able to hit once more. A burst
  // that outlived the hiding would leave it waiting.
  maren->setActive(false);
  app->frames(3);
  maren->setActive(true);
  actions(maren).playIdle();
  EXPECT_TRUE(isHit(blot, 2));
}

TEST_F(UnitAITest, BurstAttacksTakeTimeOfOne) {
  const GameObject blot = dummy({6, 0, 7}), maren = dummy({4, 0, 7}, BLUE, marenId);
  // Time of one ordinary attack, the measure for the limits below.
  const float usual = actions(maren).aniSkills[0]->length() / actions(maren).GetAttackSpeed();
  give(maren, BUFF_CHANCE_NORMAL_ATK, 100, 3);
  ai(maren).isPause = false;
  ASSERT_TRUE(enters(maren, ActorState::SKILL0, 2) || actions(maren).CheckPlayingAttackAndSkill());
  // Changes the buff's table row, not the buff itself. It has to happen after the burst has begun,
  // because a chance of 0 would prevent that one too.
  const_cast<BuffScript&>(*BuffScript::GET(lastBuff)).Value = 0;  // no other burst follows
  const double begun = gameClock().gameTime;
  for (int hit = 0; hit < 3; ++hit) ASSERT_TRUE(isHit(blot, usual));
  // If an attack takes 1 s, three in sequence would need about 3 s; the burst has to stay below
  // 1.3 s.
  EXPECT_LT(gameClock().gameTime - begun, 1.3 * usual);
  EXPECT_FALSE(isHit(blot, 0.8f * usual)) << "three in a row, and no more";
}

TEST_F(UnitAITest, BurstEndsByStunOrDeath) {
  const GameObject blot = dummy({6, 0, 7}), maren = dummy({4, 0, 7}, BLUE, marenId);
  const GameObject oda = dummy({4, 0, 9}, BLUE, odaId);
  for (const GameObject& hero : {maren, oda}) {
    give(hero, BUFF_CHANCE_NORMAL_ATK, 100, 5);
    ai(hero).setTarget(blot);
    ai(hero).isPause = false;
    ASSERT_TRUE(isHit(blot, 3));
    // One hero's burst is ended by stun, the other's by death, each after its first hit. Nobody
    // may hit the blot afterwards, so the check for oda also relies on maren's stun still holding.
    hero == maren ? give(hero, BUFF_STUN, 0) : status(hero).SetHP(0);
    EXPECT_FALSE(isHit(blot, 3));
  }
}

TEST_F(UnitAITest, SkillShowsNameAndArea) {
  const GameObject blot = dummy({10, 0, 7}), maren = dummy({8, 0, 7}, BLUE, marenId);
  const GameObject tobin = dummy({4, 0, 4}, BLUE, tobinId), boss = dummy({17, 0, 9}, RED, ERRATUM);
  app->runFor(2);
  // Looks the text up at each call and gives null when no banner is shown, which the checks below
  // use.
  const auto banner = [] { return hub().getEffect2dSkillParent(true)->getInChildren<Text>(); };
  // Three skills start together. The banner has to name the first one, maren's, while each skill
  // gets its own indicator.
  actions(maren).playFixSKill();
  actions(tobin).playSelectSKill();
  actions(boss).playSelectSKill();
  app->runFor(0.35f);
  picture("skills");
  ASSERT_TRUE(banner());
  EXPECT_EQ(banner()->text(), hero(maren).GetFixedSkill().SkillName);
  EXPECT_EQ(indicators().size(), 3u);

  // Hiding one caster takes away its indicator alone; the other two go when their time is over.
  tobin->setActive(false);
  app->runFor(0.3f);
  EXPECT_EQ(indicators().size(), 2u);
  app->runFor(2);
  EXPECT_FALSE(banner());
  EXPECT_TRUE(indicators().empty());

  SkillRangeManager& ranges = *hub().skillrangemanager;
  // Three calls leave two indicators, since the second range for maren replaces her first. The 90
  // read below is therefore the angle of the fan.
  ranges.SetRange(maren, 90, HeroSkill::TYPE::LINE, 2, 6);
  ranges.SetRange(maren, 90, HeroSkill::TYPE::FAN, 90, 4);
  ranges.SetRangeBombType(blot);
  EXPECT_EQ(indicators().size(), 2u);
  // The remaining range has to follow its unit: after the move its z is 5 and no longer 7. The one
  // on blot has expired by then.
  maren->setPosition({5, 0, 5});
  app->runFor(0.6f);
  ASSERT_EQ(indicators().size(), 1u);
  EXPECT_EQ(indicators()[0]->disc->angle, 90);
  EXPECT_NEAR(indicators()[0]->object().position().z, 5, 0.01f);

  hub().skillmessage->makeMsgForChainSkill(row(marenId), "Hammer and Tongs");
  ai(maren).setTarget(blot);
  app->runFor(0.5f);
  picture("chain_name");
  ranges.RemoveAllRange();
  app->runFor(0.3f);
  EXPECT_TRUE(indicators().empty());
}

TEST_F(UnitAITest, SkillBannersDoNotOverlap) {
  // The first two heroes stand 0.5 apart, so their banners would cover each other; the third
  // stands 7.5 further on.
  const Units heroes{dummy({8, 0, 7}, BLUE, marenId), dummy({8.5f, 0, 7}, BLUE, odaId),
                     dummy({16, 0, 7}, BLUE, tobinId)};
  for (const GameObject& each : heroes) hub().skillmessage->makeMsg(each, "Hammer and Tongs");
  // Refers to the live list of children, in which the banners stand in the order they were made,
  // so index 2 belongs to the third hero throughout.
  const auto& banners = hub().getEffect2dSkillParent(true)->children();
  ASSERT_EQ(banners.size(), 3u);
  const auto level = [&](std::size_t index) { return banners[index]->position().y; };
  const float height = banners[0]->get<Rectangle>()->height();
  EXPECT_GT(level(1), level(0) + height);
  EXPECT_NEAR(level(2), level(0), 1);

  // Now the third hero joins the others, and its banner has to climb above the second, which
  // already stands above the first.
  heroes[2]->setPosition({7.5f, 0, 7});
  app->runFor(0.5f);
  EXPECT_GT(level(2), level(1) + height);
}

TEST_F(UnitAITest, WeakestFriendExcludesDead) {
  const GameObject thessa = dummy({4, 0, 7}, BLUE, thessaId), maren = dummy({6, 0, 7}, BLUE, marenId);
  const GameObject oda = dummy({8, 0, 7}, BLUE, odaId);
  // With 0 hit points maren would be the lowest, so a search that forgot to skip the dead would
  // return her.
  status(maren).SetHP(0);
  Units helped;
  hub().targetmanager->getTargetList(thessa, HeroSkill::TARGET::TEAM_LOW_HP, helped, false);
  EXPECT_EQ(helped, Units{oda});

  const GameObject slayer = dummy({10, 0, 7}), blot = dummy({12, 0, 7});
  // slayer aims at the dead maren and blot at oda, so blot threatens the weakest living friend.
  // The list is used again, and must hold only the new result.
  ai(slayer).target = maren;
  ai(blot).target = oda;
  hub().targetmanager->getHPLowestAttacker(thessa, {slayer, blot}, helped);
  EXPECT_EQ(helped, Units{blot});
}

TEST_F(UnitAITest, MissCountsForBothUnits) {
  const GameObject blot = dummy({6, 0, 7}), maren = place(marenId, BLUE, {4, 0, 7});
  ASSERT_TRUE(playUntil([&] { return actions(maren).CheckPlayingAttackAndSkill(); }, 1));
  // The attack begins with the target 2 away, and the target is moved to 12 away before the blow
  // lands. That counts as one miss for maren and one evasion for blot.
  blot->setPosition({16, 0, 7});
  ASSERT_TRUE(playUntil([&] { return status(maren).dmgStat->commonAttackNotAccuracyCount == 1; }, 1));
  EXPECT_EQ(status(blot).dmgStat->commonDamageEvadeCount, 1);
  app->frames(4);
  picture("miss");
  EXPECT_TRUE(findObject("FxNumberMiss(Clone)"));
  // The floating miss sign must vanish together with the unit it belongs to.
  maren->setActive(false);
  app->frames(2);
  EXPECT_FALSE(findObject("FxNumberMiss(Clone)"));
}

TEST_F(UnitAITest, AllEntranceKindsEndInFight) {
  using Way = MobAppearDirection;
  constexpr int inkfangId = 103, inkmothId = 104;  // their models have the clips for PARABOLIC and FALL
  row(barrelId).bomb_timer = 1;
  // The barrel and the last monster share FN = 1: that monster doesn't start while the barrel
  // stands, and the barrel is gone once the entrance is over.
  const GameObject fence = waiting({.ID = barrelId, .PX = 16, .PZ = 12, .DK = int(Way::FENCE), .FN = 1});
  const Units monsters{
      waiting({.ID = blotId, .PX = 18, .PZ = 2, .DK = int(Way::MOVE), .DD = 4, .T = 0.5f}),
      waiting({.ID = inkmothId, .PX = 18, .PZ = 4, .DK = int(Way::FALL), .DD = 5, .T = 2}),
      waiting({.ID = inkfangId, .PX = 18, .PZ = 6, .DK = int(Way::PARABOLIC), .DD = 4, .DT = 1, .DH = 3}),
      waiting({.ID = blotId, .PX = 18, .PZ = 8, .DK = int(Way::VINE)}),
      waiting({.ID = blotId, .PX = 18, .PZ = 12, .DK = int(Way::FENCE), .FN = 1}),
  };
  app->frames(2);
  StageAIHandler::MoveMobs();
  ASSERT_TRUE(playUntil([&] { return monsters[0]->active(); }, 1));
  EXPECT_GT(monsters[0]->get<FigureRenderer>()->lean, 45) << "it must not appear all at once";
  app->runFor(0.8f);
  // The monster with T = 2 is still hidden at this time, although the one with T = 0.5 has already
  // appeared.
  EXPECT_FALSE(monsters[1]->active());
  EXPECT_FALSE(ai(monsters[4]).isStart());

  // A repeated entrance would fill the hit points up again. The limit of 100 further down leaves
  // room for small changes but not for that.
  status(monsters[2]).SetHP(7);
  StageAIHandler::MoveMobs();  // doesn't start the entrances again
  app->runFor(3);
  EXPECT_FALSE(fence);
  EXPECT_LT(status(monsters[2]).curHp, 100);
  Units targets;
  hub().unitController->GetRedTeamTarget({}, true, true, targets);
  // The lists must agree in order too, and the barrel may no longer be among the targets.
  EXPECT_EQ(targets, monsters);
  for (const GameObject& monster : monsters) {
    // However a monster came in, it has to end at its PX of 18 and on the ground.
    EXPECT_NEAR(monster->position().x, 18, 0.3f);
    EXPECT_NEAR(monster->position().y, 0, 0.01f);
  }
}

TEST_F(UnitAITest, BossEntersWithWaveOnlyInDefence) {
  const GameObject boss = waiting({.ID = ERRATUM, .PX = 18, .PZ = 7});
  app->frames(2);
  StageAIHandler::MoveMobs();
  // Outside the defence mode a boss does not come in with the other monsters; after the mode
  // changes, the same call starts it.
  EXPECT_FALSE(ai(boss).isStartMobMove);

  setMode(GameMaster::WARISLAND_DEFENCE);
  StageAIHandler::MoveMobs();
  EXPECT_TRUE(controller().isPlayingBossDirection);
  EXPECT_TRUE(playUntil([&] { return ai(boss).isStart(); }, 10));
}

TEST_F(UnitAITest, AutoSkillAndExitTiming) {
  const GameObject patient = dummy({14, 0, 7}), healer = place(106, RED, {16, 0, 7});
  // Leaves the patient wounded, so the healer has a use for its skill and the gain can be measured
  // against 1000.
  status(patient).SetHP(1000);
  // Together these two waits place the automatic skill between 7.5 and 8.5 s.
  EXPECT_FALSE(enters(healer, ActorState::SKILL_FIX, 7.5f));
  EXPECT_TRUE(enters(healer, ActorState::SKILL_FIX, 1));
  app->runFor(2);
  EXPECT_GT(status(patient).curHp, 1000);

  // The way out is 10 long, from z = 7 to 17. At a speed of 4 it takes 2.5 s: after 2.3 s the unit
  // is at about 16.2, and 0.4 s later it is removed.
  const float walk = 10 / actions(patient).getMovingDistance();
  controller().start(ai(patient).PlayLineOutMobOut());
  app->runFor(walk - 0.2f);
  EXPECT_GT(patient->position().z, 15);
  app->runFor(0.4f);
  EXPECT_FALSE(patient);
}

TEST_F(UnitAITest, WallLimitsKnockbackDistance) {
  const GameObject blot = dummy({12, 0, 7});
  // The result is the free way in that direction, but never more than the distance asked for: with
  // room for 2 the answer is 2, and with 50 it is what the wall leaves.
  EXPECT_EQ(ai(blot).checkCollision(axis::forward, 2), 2);
  const float free = ai(blot).checkCollision(axis::forward, 50);
  EXPECT_GT(free, 2);
  EXPECT_LT(free, 12);
  // A place 0.2 beyond the free way must give 0, not a negative distance that would throw the unit
  // backwards.
  blot->setPosition({12, 0, 7 + free + 0.2f});
  EXPECT_EQ(ai(blot).checkCollision(axis::forward, 50), 0);
}
