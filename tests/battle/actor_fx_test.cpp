// Models, effects and projectiles on their own, outside a battle.
#include <set>

#include "app/script_manager.h"
#include "battle/fx/actor_fx_event.h"
#include "battle/fx/actor_fx_event_manager.h"
#include "battle/fx/fx_effect.h"
#include "battle/fx/fx_effect_util.h"
#include "battle/fx/run_dummy.h"
#include "battle/fx/tween/fx_throw_n_target.h"
#include "battle/hud/setting_panel.h"
#include "core/assets/object_pool.h"
#include "core/base/setting_manager.h"
#include "core/scene_test.h"
#include "data/tables/figures.h"
#include "data/tables/skin_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/data/template.h"
#include "engine/motion/clip_player.h"
#include "engine/view/camera.h"
#include "engine/view/particles.h"

using namespace engine;
using Layers = EffectLayerManager;

namespace {

// The constructor switches the effect manager on before a test makes its first model. The helpers
// then make models, build effect templates from JSON and give access to the material whose glow
// the tests read.
struct ActorFxTest : SceneTest {
  ActorFxTest() { ActorFxEventManager::setManager(true); }

  static GameObject model(const char* name, Vec3 position = Vec3(0)) {
    // Turned by 90 degrees, since the tests place their targets along the x axis.
    return copy(findTemplate(name), {position, fromEuler(0, 90, 0)});
  }
  // The settings are pasted between the braces of FxEffect, so pass JSON members without braces of
  // their own. An empty text keeps the defaults.
  static GameObject effectWith(const std::string& settings) {
    return buildObjects(R"({ "scale": 2, "FxEffect": {)" + settings + "} }", "test", *templateRoot());
  }
  static Material& looksOf(const GameObject& unit) { return unit->get<ActorFxEvent>()->actorrenderer->material(); }
};

// A move hurts either directly or by a projectile. The prefix also covers names such as
// ThrowAhead.
bool hurts(const ClipEvent& event) { return event.name == "DamageEvent" || event.name.starts_with("Throw"); }
bool givesBuffs(const ClipEvent& event) { return event.name.find("Buff") != std::string::npos; }

// Compares a clip's events with the skill's numbers and with the effects that the events name. A
// failed ASSERT ends just this check, and the caller goes on with the next skill.
void expectMoveFits(const Clip& move, const HeroSkill& skill, const ActorFxEvent& effects) {
  EXPECT_NE(skill.Target, HeroSkill::TARGET::NONE) << "a move for a skill that isn't there";
  // This holds in both directions: a skill with damage needs a hurting event, and one without
  // damage must not have any. Buffs are checked in one direction, so a buff event without a buff
  // in the table passes.
  EXPECT_EQ(std::ranges::any_of(move.events, hurts), skill.Damage > 0);
  if (skill.Buff1 || skill.Buff2 || skill.MyBuff) {
    EXPECT_TRUE(std::ranges::any_of(move.events, givesBuffs));
  }
  for (const ClipEvent& event : move.events) {
    // An event named exactly "Buff" needs no effect. The others must name an existing one in their
    // argument.
    if (event.name == "Buff") continue;
    const GameObject effect = effects.GetFxEffectPrefab(event.argument);
    ASSERT_TRUE(effect) << event.name;
    EXPECT_EQ(bool(effect->get<FxThrow>()), event.name.starts_with("Throw")) << event.name;
    // An effect for ThrowAhead must pass both lookups, because its event name also starts with
    // "Throw".
    EXPECT_EQ(bool(effect->get<FxThrowNTarget>()), event.name.starts_with("ThrowAhead")) << event.name;
  }
}

TEST_F(ActorFxTest, UnitModelsMatchTheirSkills) {
  ScriptManager::LoadAllScripts();
  for (const auto& unit : StageUnitScript::GET_LIST()) {
    // Parts are not figures of their own here; BossFlashKeepsPartTint finds one inside its boss's
    // model.
    if (unit->kind == Unit::KIND::SUPERMONSTER_PARTS) continue;
    const GameObject prefab = findTemplate(unit->prefab);
    ASSERT_TRUE(prefab) << unit->prefab;
    for (const auto& skin : SkinScript::GET_LIST_FROM_HERO(unit->id))
      EXPECT_TRUE(figureNamed(skin->GetFace()) && figureNamed(skin->GetModelForUI())) << skin->GetFace();
    const GameObject figure = copy(prefab);
    EXPECT_TRUE(figure->get<ActorFxEvent>()->actorrenderer) << unit->prefab;
    for (const int index : {0, 1, 2, 3, 4, 5, 7}) {
      SCOPED_TRACE(std::to_string(unit->id) + ", skill " + std::to_string(index));
      const HeroSkill& skill = unit->GetSkill(index);
      // Index 7 is the chain attack, whose clip has its own name. The others follow the pattern
      // "skill0" to "skill5".
      const auto move = figure->get<ClipPlayer>()->state(index == 7 ? "chain" : "skill" + std::to_string(index));
      // Skills 0 to 2 without targets must not have a clip either. From 3 on, a leftover clip is
      // accepted.
      if (skill.Target == HeroSkill::TARGET::NONE && index > 2) continue;  // a skill without targets is never cast
      ASSERT_EQ(bool(move), skill.Target != HeroSkill::TARGET::NONE);
      if (move) expectMoveFits(*move->clip, skill, *figure->get<ActorFxEvent>());
    }
  }
  EXPECT_EQ(log.all(), "");
}

// A server's tables can name templates that only a newer version has, or that are no figures or effects.
TEST_F(ActorFxTest, InvalidFigureAndEffectNames) {
  ScriptManager::LoadAllScripts();
  StageUnitScript monster;
  monster.kind = Unit::KIND::MOB;
  monster.id = StageUnitScript::GET("smudge")->id;
  for (const char* const name : {"newcomer", "MainView"}) {
    monster.prefab = name;
    // Asked twice, because the replacement must work each time but be logged once per name.
    for (int i = 0; i < 2; ++i) EXPECT_EQ(unitFigure(monster)->name, "smudge");
    EXPECT_EQ(log.count(name + std::string(": smudge stands in for it")), 1);
  }
  for (const char* const name : {"0", "newcomer", "newcomer", "MainView"})
    EXPECT_FALSE(FxEffectUtil::effectNamed(name)) << name;
  EXPECT_TRUE(FxEffectUtil::effectNamed("buffed_fear"));
  // Four lookups failed above, but two messages are expected, so repeated or harmless names don't
  // fill the log.
  EXPECT_EQ(log.count("there is no effect"), 2);
}

TEST_F(ActorFxTest, EffectPlacementOnModel) {
  // The model has scale 3 and moves to x = 5 after the effect was made. An effect attached to a
  // node moves and grows with it: 2 * 3 = 6. A dummy follows at size 3, on the ground unless
  // getYPos is set. With isNotFollow the effect stays at x = 0.
  const struct {
    const char* settings;
    Vec3 afterTheStep;
    float size;  // in the world
  } cases[] = {
      {R"("_node": "ModelChest")", {5, 2.25f, 0}, 6},
      {R"("_node": "kerberosTail")", {5, 4.2f, 0}, 6},  // the model lacks this node: the head is used
      {R"("_node": "ModelChest", "SetAsDummy": true)", {5, 0, 0}, 3},
      {R"("_node": "ModelChest", "SetAsDummy": true, "getYPos": true)", {5, 2.25f, 0}, 3},
      {R"("_node": "ModelChest", "isNotFollow": true)", {0, 2.25f, 0}, 3},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.settings);
    const GameObject giant = model("maren");
    giant->setLocalScale(Vec3(3));
    const auto effect =
        FxEffectUtil::MakeFxEffectAtActorNode(effectWith(c.settings), giant, Layers::death_effect, 1.5f);
    giant->setPosition({5, 0, 0});
    app->frames(2);
    EXPECT_LT(distance(effect->position(), c.afterTheStep), 1e-4f);
    EXPECT_NEAR(effect->scale().x, c.size, 1e-4f);
    EXPECT_EQ(layerName(effect->layer), "death_effect");
    app->runFor(2.1f);
    // The effect has ended but still exists: it is switched off, not destroyed.
    EXPECT_FALSE(effect->active());
  }
  // Without a template, or on an object without a model, the result is null rather than a crash.
  EXPECT_FALSE(FxEffectUtil::MakeFxEffectAtActorNode(nullptr, model("maren")));
  EXPECT_FALSE(FxEffectUtil::MakeFxEffectAtActorNode(effectWith(""), create("No model")));
}

TEST_F(ActorFxTest, RunDummyFollowsAtIntervals) {
  const GameObject node = create("Node"), follower = create("Follower");
  const Ref<RunDummy> dummy = follower->add<RunDummy>();
  dummy->Init(node);
  // With the component disabled, the follower is moved just by the routine that is started by hand
  // below.
  dummy->setEnabled(false);
  node->setPosition({1, 2, 3});
  dummy->start(dummy->SetPos(0.5f));
  // The first step happens at once and takes over x and z, but not the height. The next comes
  // after 0.5 seconds, so the move to x = 7 is missing at 0.4 and visible at 0.6.
  EXPECT_EQ(follower->position(), Vec3(1, 0, 3));
  node->setPosition({7, 2, 3});
  app->runFor(0.4f);
  EXPECT_EQ(follower->position(), Vec3(1, 0, 3));
  app->runFor(0.2f);
  EXPECT_EQ(follower->position(), Vec3(7, 0, 3));
}

TEST_F(ActorFxTest, EffectCopiesSpreadAndPooledOnesRestart) {
  const GameObject blot = model("blot");
  FxEffectUtil::MakeFxEffectAtActorNodeCount(effectWith(""), blot, 4);
  std::multiset<long> yaws;
  for (const Ref<FxEffect>& effect : blot->getAllInChildren<FxEffect>())
    yaws.insert(std::lround(effect->object().localEuler().y));
  // The four copies are turned to both sides, symmetrically about zero: 315 and 270 are -45 and
  // -90. A multiset would also reveal two copies with the same angle.
  EXPECT_EQ(yaws, std::multiset<long>({45, 90, 270, 315}));

  const GameObject first = FxEffectUtil::MakeFxEffectAtActorNode(findTemplate("hit_blow"), blot);
  app->frame();
  // Returns the effect to the pool, so the next request gets the same object. Its old particle
  // must be gone at once, and a new one appears a frame later.
  ObjectPool::Instance()->doDestroy(first);
  ASSERT_EQ(FxEffectUtil::MakeFxEffectAtActorNode(findTemplate("hit_blow"), blot), first);
  const Ref<ParticleSystem> mark = first->getInChildren<ParticleSystem>();
  EXPECT_EQ(mark->count(), 0);
  app->frame();
  EXPECT_EQ(mark->count(), 1);
}

TEST_F(ActorFxTest, EffectLayersCanBeHidden) {
  const Ref<Camera> camera = create("Camera")->add<Camera>();
  Layers::getInstance().toggleLayer(Layers::buff_debuff_effect, false);
  EXPECT_FALSE(isIn(camera->mask, layerNamed("buff_debuff_effect")));
  EXPECT_TRUE(isIn(camera->mask, layerNamed("death_effect")));

  const GameObject maren = model("maren");
  const auto sign = FxEffectUtil::MakeFxEffectAtActorNode(effectWith(""), maren, Layers::buff_debuff_effect);
  // The model changes its layer for the chain attack, but the sign keeps its own. Otherwise,
  // hiding the sign's layer would no longer hide it.
  Layers::getInstance().setLayerChainAttack(maren, Layers::chain_attack);
  EXPECT_EQ(layerName(maren->layer), "chain_attack");
  EXPECT_EQ(layerName(sign->layer), "buff_debuff_effect");
}

TEST_F(ActorFxTest, DamageFlashEndsAfterOverlappingHits) {
  const GameObject blot = model("blot");
  blot->get<ActorFxEvent>()->SetDamageShader(false);
  app->runFor(0.05f);
  // The second hit comes 0.05 seconds into the first flash. Its red must be visible 0.1 seconds
  // later, and afterwards both the glow and the shader must be back to normal, whichever flash
  // ends last.
  blot->get<ActorFxEvent>()->SetDamageShader(true);
  app->runFor(0.1f);
  const Color glow = looksOf(blot).coloring().glow;
  EXPECT_GT(glow.r, 0.15f);
  EXPECT_LT(glow.g, 0.05f);
  app->runFor(0.2f);
  EXPECT_EQ(looksOf(blot).coloring().glow.r, 0);
  EXPECT_EQ(looksOf(blot).shader, "");
}

TEST_F(ActorFxTest, PartTintFollowsHitPoints) {
  const GameObject part = model("blot");
  // The values lie at the limits, out of 100: no tint at 71, orange from 70, blinking at 50,
  // steady red at 30, blinking red at 5, and nothing at 0.
  const struct {
    int left;
    float green;
    bool tinted, blinks;
  } cases[] = {{71, 0, false, false}, {70, 0.6f, true, false}, {50, 0.6f, true, true},
               {30, 0, true, false},  {5, 0, true, true},      {0, 0, false, false}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.left);
    part->get<ActorFxEvent>()->SetHPShader(c.left, 100);
    // Two samples 0.2 seconds apart tell blinking from a steady tint. Green is compared relative
    // to red because blinking changes the brightness.
    app->runFor(0.1f);
    const Color before = looksOf(part).coloring().glow;
    app->runFor(0.2f);
    const Color glow = looksOf(part).coloring().glow;
    EXPECT_EQ(glow.r > 0, c.tinted);
    EXPECT_NEAR(glow.g, glow.r * c.green, 1e-5f);
    EXPECT_EQ(glow.r != before.r, c.blinks);
  }
}

TEST_F(ActorFxTest, BossFlashKeepsPartTint) {
  const GameObject boss = model("summon_bookworm"), part = boss->findByName("p_bookworm0");
  // At 30 of 100 the tint is steady, so it can be compared exactly. The boss's flash is visible
  // after 0.15 seconds and over after 0.3, and must not touch the part's material in either state.
  part->get<ActorFxEvent>()->SetHPShader(30, 100);
  const Color tint = looksOf(part).coloring().glow;
  EXPECT_GT(tint.r, 0);
  boss->get<ActorFxEvent>()->SetDamageShader(true);
  for (const bool flashes : {true, false}) {
    app->runFor(0.15f);
    EXPECT_EQ(looksOf(boss).coloring().glow.r > 0, flashes);
    EXPECT_EQ(looksOf(part).coloring().glow, tint);
  }
}

TEST_F(ActorFxTest, ShowRoomMovesHitSetTargets) {
  const GameObject maren = model("maren"), blot = model("blot", {2, 0, 0});
  // The empty target stands for one that is gone; the move must skip it without an error.
  maren->get<ActorFxEvent>()->setTargets({blot, nullptr});
  // Hiding effects must not take away the hit itself: the target plays its damage clip in both
  // passes.
  for (const bool shown : {false, true}) {
    SettingManager::Instance()->settingData.battleSettings[SettingPanel::EFFECT_EFFECT] = shown;
    maren->get<ClipPlayer>()->play("skill0");
    app->runFor(0.5f);
    EXPECT_TRUE(blot->get<ClipPlayer>()->isPlaying("damage"));
    EXPECT_EQ(bool(findFirst<FxEffect>()), shown);
    // Lets the move and its effect end, so that the next pass starts without them.
    app->runFor(1);
  }
  EXPECT_EQ(log.all(), "");
}

TEST_F(ActorFxTest, ProjectileLandsAtTargetsOldPlace) {
  const GameObject tobin = model("tobin"), blot = model("blot", {12, 0, 0});
  GameObject arrow = FxEffectUtil::MakeThrowFxEffect(findTemplate("shot_arrow"), tobin, blot, true);
  // The target steps aside after the shot. The arrow keeps to the old line at z = 0 and covers the
  // 12 units in about half a second, so it is near x = 6 after 0.25.
  blot->setPosition({12, 0, 9});
  app->runFor(0.25f);
  EXPECT_NEAR(arrow->position().x, 6, 0.8f);
  EXPECT_EQ(arrow->position().z, 0);
  app->runFor(0.3f);
  EXPECT_FALSE(arrow->active());
  EXPECT_TRUE(findObject("hit_cut(Clone)"));

  app->runFor(1);
  arrow = FxEffectUtil::MakeThrowFxEffect(findTemplate("shot_arrow"), tobin, blot, true);
  // The target disappears during the flight. The arrow must still come to its end and leave no
  // effect behind.
  destroy(blot);
  app->runFor(0.7f);
  EXPECT_FALSE(findFirst<FxEffect>());
  EXPECT_EQ(log.all(), "");
}

TEST_F(ActorFxTest, MissedProjectileFadesAndArrowArcs) {
  const GameObject tobin = model("tobin"), blot = model("blot", {10, 0, 0});
  const auto thrown = [&](const std::string& tween) {
    const std::string json = R"({ "FxEffect": { "_node": "ModelBottom" }, "ShapeRenderer": {}, )" + tween + "}";
    return FxEffectUtil::MakeThrowFxEffect(buildObjects(json, "test", *templateRoot()), tobin, blot, false);
  };
  const GameObject miss = thrown(R"("FxThrow": { "_owner": "." })");
  const GameObject arrow =
      thrown(R"("FxArrow": { "_owner": ".", "_force": 4, "_dampingValue": 0, "_endRotate": [0, 0, 80] })");
  const Ref<Renderer> body = miss->get<Renderer>();
  Material paint;
  // Starts opaque, so that the fading can be read directly from the alpha value.
  paint.colors["_Color"] = {1, 1, 1, 1};
  body->setMaterial(&paint);
  app->runFor(1);
  // Halfway after one second: x is 5 of 10, the arc has its height of about 3, and the turn is 40
  // of 80 degrees.
  EXPECT_LT(distance(arrow->position(), Vec3(5, 3, 0)), 0.2f);
  EXPECT_NEAR(arrow->localEuler().z, 40, 2);
  EXPECT_EQ(body->material().coloring().tint.a, 1);
  app->runFor(0.8f);
  // The miss is still opaque after 1 second and about half faded after 1.8, so it fades towards
  // the end of its flight.
  EXPECT_NEAR(body->material().coloring().tint.a, 0.5f, 0.1f);
  app->runFor(0.3f);
  EXPECT_EQ(arrow->position(), blot->position());
}

TEST_F(ActorFxTest, SkillMarkerStaysOnGround) {
  const GameObject model =
      copy(buildObjects(R"({ "SkillEffect": {}, "children": [{ "name": "Bip001 Spine1", "position": [1, 2, 3] }] })",
                        "test", *templateRoot()));
  app->frames(2);
  const GameObject marker = model->findByName("maker_skill(Clone)");
  ASSERT_TRUE(marker);
  // The marker takes x and z from the spine node but lies just above the ground, whatever the
  // node's height.
  EXPECT_EQ(marker->position(), Vec3(1, 0.05f, 3));
  destroy(model);
  app->frames(1);
  EXPECT_FALSE(findObject("maker_skill(Clone)"));
}

TEST_F(ActorFxTest, PickOffItemDetachesAndRestores) {
  const GameObject hero = copy(buildObjects(R"({ "ActorFxEvent": {}, "children": [{ "name": "main", "children": [
    { "name": "Hand", "position": [1, 0, 0], "children": [{ "name": "w001", "ShapeRenderer": {} }] } ] }] })",
                                            "test", *templateRoot()));
  const GameObject item = hero->findByName("w001");
  hero->get<ActorFxEvent>()->PickOffItem(1);
  EXPECT_EQ(item->parent()->name, "main");
  // The item changes its parent but keeps its place in the world.
  EXPECT_EQ(item->position(), Vec3(1, 0, 0));
  item->setPosition({5, 5, 5});
  // Zero puts the item back under its old parent and at its old place there, even though it was
  // moved in between.
  hero->get<ActorFxEvent>()->PickOffItem(0);
  EXPECT_EQ(item->parent()->name, "Hand");
  EXPECT_EQ(item->position(), Vec3(1, 0, 0));
}

}  // namespace
