#include <gtest/gtest.h>

#include "engine/app/app.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/panel.h"
#include "engine/view/things.h"

using namespace engine;

namespace {

std::vector<std::string> calls;

struct Actor : Component {
  LOCAL_COMPONENT(Actor, Component)
  std::function<void()> onHit;

  void hit(int n) {
    calls.push_back("hit " + std::to_string(n));
    if (onHit) onHit();
  }
  void step() { calls.push_back("step"); }
  OPERATIONS(hit, step)
};

struct MotionTest : testing::Test {
  App app;
  Clip attack, walk;
  Ref<SceneObject> unit = create("unit");
  Ref<Actor> actor = unit->add<Actor>();
  Ref<ClipPlayer> player = create("model", unit)->add<ClipPlayer>();

  MotionTest() {
    calls.clear();
    setTargetFrameRate(10);
    attack.name = "attack";
    attack.length = 1;
    attack.events = {{"hit", 0, 1}, {"unheard", 0.1f, 0}, {"hit", 0.55f, 2}, {"hit", 1, 3}};
    walk.name = "walk";
    walk.length = 0.4f;
    walk.wrap = Wrap::loop;
    walk.events = {{"step", 0.2f, 0}};
    player->add(&attack);
    player->add(&walk);
  }
  using Calls = std::vector<std::string>;
};

}  // namespace

TEST_F(MotionTest, EventsFireInOrderInTheAnimationStep) {
  player->play("attack");
  EXPECT_TRUE(calls.empty());
  app.frame();
  EXPECT_EQ(calls, Calls{"hit 1"});
  player->play("attack");  // already running, so it isn't restarted
  app.frames(8);
  EXPECT_EQ(calls, (Calls{"hit 1", "hit 2"}));
  app.frames(2);
  EXPECT_EQ(calls, (Calls{"hit 1", "hit 2", "hit 3"}));
  EXPECT_FALSE(player->isPlaying());
  EXPECT_EQ(player->state("attack")->time, 0);
}

TEST_F(MotionTest, WrapModes) {
  const Ref<ClipState> state = player->state("attack");
  state->wrap = Wrap::hold;
  player->play("attack");
  app.frames(20);
  EXPECT_EQ(state->time, 1);
  EXPECT_TRUE(player->isPlaying("attack"));
  EXPECT_EQ(calls, (Calls{"hit 1", "hit 2", "hit 3"}));

  calls.clear();
  player->play("walk");
  EXPECT_FALSE(player->isPlaying("attack"));
  app.frames(12);
  EXPECT_EQ(calls, (Calls{"step", "step", "step"}));
}

// As in a chain attack: the battle's time nearly stands still, but the clip keeps its speed. It may end within a frame.
TEST_F(MotionTest, ClipSpeedCompensatesTimeScale) {
  setTimeScale(0.001f);
  player->state("attack")->speed = 1000;
  player->play("attack");
  app.frames(7);
  EXPECT_NEAR(player->state("attack")->time, 0.7f, 1e-4f);
  player->state("attack")->speed = 1e6f;
  app.frame();
  EXPECT_EQ(calls, (Calls{"hit 1", "hit 2", "hit 3"}));
}

TEST_F(MotionTest, SettingTimeFiresNoEvents) {
  player->play("attack");
  player->state("attack")->time = 0.6f;
  app.frames(3);
  EXPECT_TRUE(calls.empty());
  player->state("attack")->time = 0.5f;
  app.frame();
  EXPECT_EQ(calls, Calls{"hit 2"});
}

TEST_F(MotionTest, EventHandlersMayStopRemoveAndDestroy) {
  player->state("attack")->speed = 100;
  actor->onHit = [this] { player->stop(); };
  player->play("attack");
  app.frame();
  EXPECT_EQ(calls, Calls{"hit 1"});

  actor->onHit = [this] { player->remove("attack"); };
  player->play("attack");
  app.frame();
  EXPECT_EQ(calls, (Calls{"hit 1", "hit 1"}));
  EXPECT_FALSE(player->state("attack"));

  player->add(&attack);
  player->state("attack")->speed = 100;
  actor->onHit = [this] { destroy(unit); };
  player->play("attack");
  app.frame();
  EXPECT_EQ(calls, (Calls{"hit 1", "hit 1", "hit 1"}));
}

TEST_F(MotionTest, LayersFadesAndQueue) {
  player->state("attack")->layer = 1;
  player->play("walk");
  player->play("attack");
  EXPECT_TRUE(player->isPlaying("walk"));
  player->play("attack", ClipPlayer::Stop::All);
  EXPECT_FALSE(player->isPlaying("walk"));

  player->state("attack")->layer = 0;
  player->crossFade("walk", 0.2f);
  app.frame();
  EXPECT_NEAR(player->state("walk")->weight, 0.5f, 1e-5f);
  EXPECT_NEAR(player->state("attack")->weight, 0.5f, 1e-5f);
  app.frame();
  EXPECT_FALSE(player->isPlaying("attack"));

  player->play("attack");
  player->queue("walk");
  app.frames(9);
  EXPECT_FALSE(player->isPlaying("walk"));
  app.frames(2);
  EXPECT_TRUE(player->isPlaying("walk"));
}

TEST_F(MotionTest, GesturesAddUpToAPose) {
  Motion down;
  down.length = 2;
  down.gestures = {{Gesture::Kind::lie, 0, 0.5f, 1}, {Gesture::Kind::lie, 1.5f, 0.5f, -1}};
  EXPECT_EQ(poseAt(down, 0).tilt, 0);
  EXPECT_EQ(poseAt(down, 1).tilt, -84);
  EXPECT_EQ(poseAt(down, 2).tilt, 0);
  attack.gestures = {{Gesture::Kind::fade, 0, 1, 1}};
  player->play("attack");
  app.frames(5);
  EXPECT_NEAR(player->pose().fade, 0.5f, 1e-5f);

  Sprite picture;
  picture.setBitmap(Bitmap(10, 15, Color{}));
  const Ref<FigureRenderer> figure = create("body", Ref<SceneObject>(&player->object()))->add<FigureRenderer>();
  figure->sprite = &picture;
  Diorama seen;
  figure->show(seen, {});
  EXPECT_NEAR(seen.figures.at(0).colors.tint.a, 0.5f, 1e-5f);

  Sprite small;
  small.setBitmap(Bitmap(4, 4, Color{}));
  const Ref<FigureRenderer> hat = create("hat", figure->object().parent())->add<FigureRenderer>();
  hat->sprite = &small;
  hat->carrierName = "body";
  hat->show(seen, {});
  const Figure &body = seen.figures.at(0), &piece = seen.figures.at(1);
  EXPECT_NEAR(piece.lift + piece.height, body.lift + body.height, 1e-5f);  // glued on at the top
  EXPECT_LT(piece.picture->height(), body.picture->height());
  EXPECT_EQ(seen.figures[1].colors.tint.a, seen.figures[0].colors.tint.a);
}

TEST_F(MotionTest, PoseOfCutOffClipFades) {
  attack.gestures = {{.kind = Gesture::Kind::lie}};
  player->state("attack")->layer = 1;
  for (const float pace : {1.f, 0.001f}) {  // the second as in a chain attack's cut-scene
    setTimeScale(pace);
    player->state("attack")->speed = player->state("walk")->speed = 1 / pace;
    player->play("walk");
    player->play("attack");
    app.frames(9);
    const float lying = player->pose().tilt;
    EXPECT_LT(lying, -70);
    player->play("walk", ClipPlayer::Stop::All);  // already running
    EXPECT_FLOAT_EQ(player->pose().tilt, lying);
    app.frame();
    EXPECT_GT(player->pose().tilt, lying / 2);
    EXPECT_LT(player->pose().tilt, 0);
    app.frame();
    EXPECT_EQ(player->pose().tilt, 0);
  }

  for (const bool isHidden : {true, false}) {
    player->play("attack");
    app.frames(9);
    player->play("walk", ClipPlayer::Stop::All);
    if (isHidden) {
      player->object().setActive(false);
      player->object().setActive(true);
    } else {
      player->stop();
    }
    EXPECT_EQ(player->pose().tilt, 0) << isHidden;
  }

  attack.gestures = {{.kind = Gesture::Kind::spin, .length = 1}};
  player->play("attack");
  app.frames(3);
  EXPECT_LT(player->pose().stretch.x, 0.3f);
  player->play("walk", ClipPlayer::Stop::All);
  EXPECT_EQ(player->pose().stretch.x, 1) << "it would stay edge-on in slow motion";
}

TEST_F(MotionTest, SmallTurnsDontMirrorFigure) {
  Sprite picture;
  picture.setBitmap(Bitmap(10, 15, Color{}));
  const Ref<FigureRenderer> renderer = create("body")->add<FigureRenderer>();
  renderer->sprite = &picture;
  for (const auto& [yaw, looksLeft] : {std::pair(-10, true), {10, true}, {90, false}, {-10, false}, {-90, true}}) {
    renderer->object().setRotation(fromEuler(0, float(yaw), 0));
    Diorama seen;
    renderer->show(seen, {});
    EXPECT_EQ(seen.figures.at(0).flipped, looksLeft) << yaw;
  }
}

TEST_F(MotionTest, LyingFigureRestsOnThePage) {
  attack.gestures = {{Gesture::Kind::lie, 0, 0.5f, 1}};
  player->play("attack");
  app.frames(7);
  for (const int width : {5, 40}) {
    Sprite picture;
    picture.setBitmap(Bitmap(width, 15, Color{}));
    const Ref<FigureRenderer> renderer = create("body", Ref<SceneObject>(&player->object()))->add<FigureRenderer>();
    renderer->sprite = &picture;
    Diorama seen;
    renderer->show(seen, {});
    const Figure& figure = seen.figures.at(0);
    const float broad = figure.picture->aspect() * figure.height;
    EXPECT_NEAR(figure.lift / broad, 0.5f, 0.1f) << width;
  }
}

TEST_F(MotionTest, AnimatorPlaysCurvesOfItsStates) {
  const Ref<SceneObject> arm = create("arm", unit);
  arm->setLocalPosition({5, 0, 0});
  const Ref<Animator> animator = unit->add<Animator>();
  const std::unique_ptr<AnimatorController> controller = AnimatorController::read(R"({"states": [{
    "name": "on", "clip": "Reach", "length": 0.5, "events": [{"name": "step", "time": 0.5}],
    "curves": [{"path": "arm", "property": "position", "keys": [
      {"time": 0, "value": [-10, 0, 0]}, {"time": 0.5, "value": [0], "ease": "linear"}]}]}]})",
                                                                                  "reach");
  ASSERT_TRUE(controller);
  animator->controller = controller.get();
  EXPECT_EQ(animator->clip("Reach")->length, 0.5f);
  EXPECT_FALSE(animator->clip("Grasp"));

  animator->play("on");
  EXPECT_EQ(animator->normalizedTime(), 0);
  app.frame();
  EXPECT_NEAR(arm->localPosition().x, -3, 1e-5f);
  app.frames(5);
  EXPECT_EQ(animator->normalizedTime(), 1);
  EXPECT_EQ(arm->localPosition(), Vec3(5, 0, 0));
  EXPECT_EQ(calls, Calls{"step"});

  arm->setLocalPosition({7, 0, 0});  // other code has moved the arm: this is where it rests from now on
  animator->play("on");
  app.frame();
  EXPECT_NEAR(arm->localPosition().x, -1, 1e-5f);
  unit->setActive(false);
  EXPECT_EQ(arm->localPosition(), Vec3(7, 0, 0));
}

TEST_F(MotionTest, AnimatorActivatedByEventShowsFirstFrame) {
  const std::unique_ptr<AnimatorController> controller = AnimatorController::read(R"({"initial": "grow", "states": [{
    "name": "grow", "length": 1, "curves": [{"property": "scale", "keys": [
      {"time": 0, "value": [0]}, {"time": 1, "value": [1], "ease": "linear"}]}]}]})",
                                                                                  "growing");
  ASSERT_TRUE(controller);
  const Ref<SceneObject> ring = create("ring");
  ring->setActive(false);
  ring->add<Animator>()->controller = controller.get();
  actor->onHit = [&] { ring->setActive(true); };
  player->play("attack");
  for (const float size : {0.1f, 0.2f}) {
    app.frame();
    EXPECT_NEAR(ring->localScale().x, size, 1e-5f);
  }
}

TEST_F(MotionTest, EveryAnimatorStateEnds) {
  const Ref<SceneObject> popup = create("popup", create("canvas")->add<Canvas>()->object());
  popup->add<Panel>();
  const Ref<Animator> animator = popup->add<Animator>();
  setTimeScale(0);
  animator->unscaled = true;
  animator->play("PopupOff");
  app.frame();
  EXPECT_LT(popup->get<CanvasGroup>()->alpha, 1);
  EXPECT_LT(animator->normalizedTime(), 1);
  app.frame();
  EXPECT_GE(animator->normalizedTime(), 1);
  EXPECT_EQ(popup->get<CanvasGroup>()->alpha, 0);
  popup->setActive(false);  // hiding the popup restores its alpha for the next time
  EXPECT_EQ(popup->get<CanvasGroup>()->alpha, 1);

  popup->setActive(true);
  animator->setTrigger("nobody has described this");
  EXPECT_EQ(animator->normalizedTime(), 0);
  app.frames(3);
  EXPECT_GE(animator->normalizedTime(), 1);
}
