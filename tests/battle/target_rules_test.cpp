/*
 * These tests pin down who is chosen as a target, by pattern rules, by skill target kinds, by the
 * shape of a skill and by the lists of each team. One fixture lays out a fixed cast whose health,
 * speed, attack and current targets differ enough to give each rule a known answer. Its helpers
 * run a selection and turn the result into a string of names, which the tests compare. Later tests
 * move, hide or kill members of that cast step by step, so the order of their lines matters. The
 * shape and team tests place their own units instead.
 */
#include "battle/ai/battle_target_manager.h"
#include "battle/ai/stage_ai_pattern.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/units/ground.h"
#include "battle/units/stage_unit_controller.h"
#include "data/tables/buff_kind.h"
#include "engine/physics/collider.h"
#include "engine/scene/world.h"
#include "fight_test.h"

using namespace engine;
using Rule = PatternScript::TARGET;

namespace {

// The names keep the order of the list, so a comparison also checks the order of selection. No
// units give an empty string.
std::string namesOf(const Units& units) {
  std::string names;
  for (const GameObject& unit : units) names += (names.empty() ? "" : " ") + unit->name;
  return names;
}

// Maren selects targets. Her friends, Tobin with a tenth of his hit points and Thessa with a fifth, both attack the
// third blot.
struct TargetRulesTest : FightTest {
  void SetUp() override {
    FightTest::SetUp();
    row(101).sex = row(301).sex = Unit::SEX::MAN;
    row(201).sex = Unit::SEX::WOMAN;
    row(201).hero_atk_type = Unit::HERO_ATK_TYPE::RANGE;
    row(301).hero_atk_type = Unit::HERO_ATK_TYPE::RANGE_SEQUENCE;
    row(201).bomb = Unit::BOMB::AVAILABLE;

    // Maren stands at x = 4, which puts first 2 away, second 5, third 8, the boss 12 and the
    // barrel 16. Many expected results below depend on these distances.
    maren = draw("maren", marenId, BLUE, 4, 1.f, {.Hp = 1000});
    tobin = draw("tobin", tobinId, BLUE, 2, 0.1f, {.Hp = 1000});
    thessa = draw("thessa", thessaId, BLUE, 1, 0.2f, {.Hp = 1000});
    first = draw("first", 101, RED, 6, 0.38f, {.Hp = 1000, .Atk = 50, .Def = 5, .AtkSpeed = 0, .MoveSpeed = 10});
    second = draw("second", 201, RED, 9, 0.35f, {.Hp = 2000, .Atk = 90, .Def = 40, .AtkSpeed = 20, .MoveSpeed = 30});
    third = draw("third", 301, RED, 12, 0.91f, {.Hp = 500, .Atk = 20, .Def = 80, .AtkSpeed = -10, .MoveSpeed = 20});
    boss = draw("boss", ERRATUM, RED, 16, 0.93f, {.Hp = 9000, .Atk = 70, .Def = 30, .AtkSpeed = 5, .MoveSpeed = 10});
    barrel = draw("barrel", barrelId, RED, 20, 1.f, {.Hp = 100});

    for (const GameObject& unit : {maren, boss, barrel}) ai(unit).target = nullptr;
    // Two friends on the same enemy make third the answer for ENEMY_TOGETER_ATTACK. Second attacks
    // Tobin, the friend with the least health, and so is the answer for ENEMY_HELP_TEAM.
    ai(tobin).target = ai(thessa).target = third;
    ai(first).target = ai(third).target = thessa;
    ai(second).target = tobin;
  }

  GameObject draw(const char* name, int id, Team team, float x, float health, Ability ability) {
    row(id).skills[6] = {};  // so that no passive skill changes the values
    const GameObject unit = place(id, team, {x, 0, 7}, NO_AI);
    unit->name = name;
    // Only the Ability part of the hero is replaced; the rest stays as place has set it up. It
    // must happen after place, and values that a caller leaves out get their defaults.
    static_cast<Ability&>(hero(unit)) = ability;
    // Health is a share of the full hit points, cut to a whole number: 500 at 0.91 gives 455.
    status(unit).SetHP(int(ability.Hp * health));
    return unit;
  }
  // Returns everything that the rule selects, before it is narrowed down to one unit.
  // getNormalTarget does that last step and is checked separately.
  std::string picks(Rule rule) const {
    Units candidates, result;
    targets().getAllNormalTargets(maren, candidates);
    StageAIPattern::findTargets(maren, candidates, rule, result);
    return namesOf(result);
  }
  // With withHidden, units under BUFF_DONT_TARGET are included too. Units whose AI hasn't started
  // stay out either way.
  std::string reaches(const GameObject& unit, HeroSkill::TARGET kind, bool withHidden = false) const {
    Units found;
    targets().getTargetList(unit, kind, found, withHidden);
    return namesOf(found);
  }
  static BattleTargetManager& targets() { return *hub().targetmanager; }

  GameObject maren, tobin, thessa, first, second, third, boss, barrel;
};

using SkillShapesTest = FightTest;
using TeamListsTest = FightTest;

}  // namespace

TEST_F(TargetRulesTest, TargetRulesSelectUnits) {
  using enum Rule;
  // Current health is compared as a share, not as a number. ENEMY_CURRENT_HP_HIGH picks the boss
  // at 0.93 and third at 0.91, and third is attacked because it is 8 away and the boss 12. First
  // and the boss share the lowest speed, 10, so both are picked. The barrel has full health but
  // appears only under ENEMY_HAS_ITEM.
  const struct {
    Rule rule;
    std::string picked, attacked;  // if several or no units are picked, the closest is attacked
  } cases[] = {
      {NONE, "", "first"},
      {SELF, "", "first"},
      {ENEMY_CLOSEST, "first", "first"},
      {ENEMY_MAX_HP_HIGH, "boss", "boss"},
      {ENEMY_CURRENT_HP_HIGH, "boss third", "third"},
      {ENEMY_MOVE_SPEED_HIGH, "second", "second"},
      {ENEMY_MOVE_SPEED_LOW, "first boss", "first"},
      {ENEMY_ATK_SPEED_HIGH, "second", "second"},
      {ENEMY_ATK_SPEED_LOW, "third", "third"},
      {ENEMY_ATK_DAMAGE_HIGH, "second", "second"},
      {ENEMY_ATK_DAMAGE_LOW, "third", "third"},
      {ENEMY_ATK_BASE_DEF_HIGH, "third", "third"},
      {ENEMY_ATK_BASE_DEF_LOW, "first", "first"},
      {ENEMY_MAN, "first third", "first"},
      {ENEMY_WOMAN, "second", "second"},
      {ENEMY_RANDOM_FOR_FIVE_DISTANCE, "first", "first"},
      {ENEMY_ATK_TYPE_MELEE, "first boss", "first"},
      {ENEMY_ATK_TYPE_RANGE, "second third", "second"},
      {ENEMY_CURRENT_HP_LOW, "second first", "first"},
      {ENEMY_BOSS, "boss", "boss"},
      {ENEMY_FIRST_ATTACK, "", "first"},
      {ENEMY_HAS_ITEM, "barrel", "barrel"},
      {BOMB, "second", "second"},
      {ENEMY_BASE_ATK_HIGH, "second", "second"},
      {ENEMY_HELP_TEAM, "second", "second"},
      {ENEMY_TOGETER_ATTACK, "third", "third"},
      {ENEMY_BASE_ATK_LOW, "third", "third"},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(int(each.rule));
    EXPECT_EQ(picks(each.rule), each.picked);
    // Living enemies are on the field, so even NONE and SELF end with a unit, and its name can be
    // read without a check.
    EXPECT_EQ(targets().getNormalTarget(maren, each.rule)->name, each.attacked);
  }
}

// Third counts as the weakest by hit points and defence although its defence of 80 is the highest,
// so its 500 hit points weigh more. The boss is the strongest with 9000 despite a defence of only
// 30.
TEST_F(TargetRulesTest, OrderByCombinedValues) {
  const Units enemies{first, second, third, boss};
  const struct {
    const StageAIPattern::Order &least, &most;
    GameObject weakest, strongest;
  } cases[] = {
      {StageAIPattern::baseatkAndAtkspeedAscending, StageAIPattern::baseatkAndAtkspeedDescending, third, second},
      {StageAIPattern::basemaxhpAndbasedefAscending, StageAIPattern::basemaxhpAndbasedefDescending, third, boss},
      {StageAIPattern::BaseCriticalRateAscending, StageAIPattern::BaseCriticalRateDescending, second, boss},
  };
  // All start equal, and the two exceptions are set afterwards, so exactly one enemy is lowest and
  // one highest.
  for (const GameObject& enemy : enemies) hero(enemy).CriticalRate = 5;
  hero(second).CriticalRate = 1;
  hero(boss).CriticalRate = 9;
  for (const auto& each : cases) {
    EXPECT_EQ(each.least.first(enemies), each.weakest);
    EXPECT_EQ(each.most.first(enemies), each.strongest);
  }
}

TEST(Angle, ContAngleIsClockwise) {
  // Angles run from 0 towards 360 and don't become negative: -x gives 270, not -90. The first
  // vector has length 2 because the length must not matter. It is also spelled out as a pair to
  // give the braced entries after it their type.
  for (const auto& [direction, degrees] :
       {std::pair(Vec3(0, 0, 2), 0.f), {{1, 0, 0}, 90}, {{0, 0, -1}, 180}, {{-1, 0, 0}, 270}, {{-1, 0, 1}, 315}})
    EXPECT_NEAR(BattleTargetManager::ContAngle(axis::forward, direction), degrees, 0.01f);
}

TEST_F(TargetRulesTest, TargetRulesFollowChanges) {
  ai(second).target = maren;  // a unit doesn't help itself
  // Nobody attacks Tobin any more, so the rule moves on to Thessa, the next weakest friend, and
  // finds both of her attackers.
  EXPECT_EQ(picks(Rule::ENEMY_HELP_TEAM), "first third");

  // Second is now 2 away from Maren, exactly as far as first, so the closest rule returns both.
  second->setPosition({4, 0, 9});
  EXPECT_EQ(picks(Rule::ENEMY_CLOSEST), "first second");
  std::set<std::string> drawn;
  // The random rule returns one unit per call. If both are equally likely, thirty calls miss one
  // of them about once in 500 million runs.
  for (int i = 0; i < 30; ++i) drawn.insert(picks(Rule::ENEMY_RANDOM_FOR_FIVE_DISTANCE));
  EXPECT_EQ(drawn, (std::set<std::string>{"first", "second"}));
  // Both enemies are now 3.5 away and no longer found, while 2 was near enough, so the reach of
  // this rule ends somewhere between.
  first->setPosition({7.5f, 0, 7});
  second->setPosition({4, 0, 10.5f});
  EXPECT_EQ(picks(Rule::ENEMY_RANDOM_FOR_FIVE_DISTANCE), "");
  row(201).bomb = Unit::BOMB{};
  EXPECT_EQ(picks(Rule::BOMB), "");

  // The barrel stands farther away, at 16, but isn't counted. Once the boss is hidden, third at 8
  // is the farthest.
  EXPECT_EQ(ai(maren).GetMostFarTarget(), boss);
  give(boss, Unit::BUFF_KIND::BUFF_DONT_TARGET, 0);
  EXPECT_EQ(ai(maren).GetMostFarTarget(), third);

  // Maren's rule, the closest, selects two units; a chain attack takes the weaker one.
  Units candidates{first, second, third};
  // Weaker again means the smaller share: second has 0.35 of its hit points and first 0.38,
  // although second's 700 are more than first's 380.
  EXPECT_EQ(targets().GetChainTarget(maren, candidates), second);
  // The row is shared, so the old rule is kept and put back below. The candidates are filled again
  // so that the second call starts from the same list.
  const int own = std::exchange(row(marenId).pattern_id, int(Rule::ENEMY_HAS_ITEM));
  candidates = {first, second, third};
  EXPECT_EQ(targets().GetChainTarget(maren, candidates), second) << "not the barrel";
  row(marenId).pattern_id = own;

  for (const GameObject& enemy : {first, second, third}) status(enemy).SetHP(0);
  // The boss is still alive but hidden by the buff given above, and the barrel is no answer to
  // this rule, so nothing is left to attack.
  EXPECT_FALSE(targets().getNormalTarget(maren, Rule::ENEMY_CLOSEST));
}

TEST_F(TargetRulesTest, SkillTargetKindsSelectSides) {
  using enum HeroSkill::TARGET;
  EXPECT_EQ(reaches(maren, SELF), "maren");
  EXPECT_EQ(reaches(maren, TEAM), "tobin thessa");
  // Tobin himself has less health than Thessa, but the unit that asks doesn't count.
  EXPECT_EQ(reaches(tobin, TEAM_LOW_HP), "thessa");
  // These two kinds return enemies, not friends: those that attack the weakest friend. First and
  // third attack Thessa, and the kind for one enemy keeps only first.
  EXPECT_EQ(reaches(tobin, TEAM_LOW_HP_ENEMY_ALL), "first third");
  EXPECT_EQ(reaches(tobin, TEAM_LOW_HP_ENEMY_ONE), "first");
  EXPECT_EQ(reaches(first, ENEMY), "maren tobin thessa");

  give(second, Unit::BUFF_KIND::BUFF_DONT_TARGET, 0);
  // Unlike the hidden second, third stays out of both lists below, since showing hidden units
  // doesn't help one whose AI is off.
  ai(third).isAIStart = false;
  EXPECT_EQ(reaches(maren, ENEMY), "first boss");
  EXPECT_EQ(reaches(maren, ENEMY, true), "first second boss");
  EXPECT_EQ(reaches(first, SELF_AND_TEAM, true), "first second boss");
}

TEST_F(SkillShapesTest, SkillAreaReachesTouchedColliders) {
  const Vec3 spot{8, 0, 7};
  const GameObject maren = dummy(spot, BLUE, marenId), blot = dummy({12, 0, 7});
  // The offsets add the collider's radius because a skill reaches a unit as soon as it touches the
  // edge of the collider. A line of length 6 therefore reaches a centre at 5.9 plus the radius,
  // but not at 6.1 plus the radius.
  const float body = blot->get<Collider>()->solid().radius;
  using enum HeroSkill::TYPE;
  // For LINE the values are width and length, so a width of 2 reaches 1 to each side, and nothing
  // behind the caster. For CIRCLE the first is the radius. For FAN they are the full angle and the
  // radius: 90 degrees means 45 to each side, so 43 is inside and 47 outside.
  const struct {
    HeroSkill::TYPE shape;
    float value1, value2;
    Vec3 offset;
    bool isReached;
  } cases[] = {
      {LINE, 2, 6, {5.9f + body, 0, 0}, true},
      {LINE, 2, 6, {6.1f + body, 0, 0}, false},
      {LINE, 2, 6, {3, 0, 0.9f + body}, true},
      {LINE, 2, 6, {3, 0, 1.1f + body}, false},
      {LINE, 2, 6, {-2, 0, 0}, false},
      {CIRCLE, 3, 0, {-2.9f - body, 0, 0}, true},
      {CIRCLE, 3, 0, {0, 0, 3.1f + body}, false},
      {CIRCLE, 3, 0, {0, 0, 0}, true},
      {FAN, 90, 6, turned({5, 0, 0}, 43), true},
      {FAN, 90, 6, turned({5, 0, 0}, -47), false},
      {FAN, 90, 6, {6.1f + body, 0, 0}, false},
      {NORMAL, 9, 9, {1, 0, 0}, false},
  };
  for (const auto& each : cases) {
    blot->setPosition(spot + each.offset);
    Units found;
    BattleTargetManager::getRangeList(maren, {blot}, axis::right, each.shape, each.value1, each.value2, found);
    EXPECT_EQ(!found.empty(), each.isReached) << "case " << &each - cases;
  }
  actions(blot).SetCollider(false);
  // The last case left the blot 1 away from Maren, well inside the circle of 5, so only the
  // missing collider keeps it out.
  EXPECT_FALSE(BattleTargetManager::isCircleRange(maren, blot, 5));
}

TEST_F(TeamListsTest, WaveEndIgnoresLaterWavesAndBystanders) {
  StageUnitController& units = *hub().unitController;
  const GameObject maren = dummy({4, 0, 7}, BLUE, marenId), blot = dummy({9, 0, 7}), later = dummy({12, 0, 7});
  const GameObject bystander = dummy({14, 0, 7});
  dummy({16, 0, 7}, RED, barrelId);
  // The later wave, the unit out of line and the barrel must all be ignored when the game asks
  // whether the current wave is beaten.
  units.FindBattleUnit(later)->waveNo = 2;
  units.FindBattleUnit(bystander)->IsLineOut = true;

  Units found;
  units.GetRedTeamTarget(maren, true, true, found);
  EXPECT_EQ(found, Units{blot});
  EXPECT_TRUE(units.getMobsExceptObjCount());

  // Units that were destroyed directly count as dead everywhere.
  destroy(blot);
  destroy(bystander);
  EXPECT_FALSE(units.getMobsExceptObjCount());
  units.GetLineOutMobs(found);
  // The list still held the blot from the earlier call, so an empty result also shows that the
  // function clears it first.
  EXPECT_TRUE(found.empty());
  // The unit of the later wave is alive, so the current wave is over but the team isn't dead.
  EXPECT_FALSE(units.IsRedTeamAllDeath());

  controller().setWave(1);
  // After setWave(1) the next units are those whose waveNo is 2.
  units.getNextMobs(found);
  EXPECT_EQ(found, Units{later});
  status(later).SetHP(0);
  // The barrel still stands, but it doesn't keep the red team alive.
  EXPECT_TRUE(units.IsRedTeamAllDeath());
  EXPECT_FALSE(units.IsBlueTeamAllDeath());
}
