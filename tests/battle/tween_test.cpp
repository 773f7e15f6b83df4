/*
 * Tweens and texture effects are checked by letting a known time pass and reading the value that
 * they change. Objects are built from JSON as in the game's own data, with the tween as a
 * component and its owner given as a relative path. The tests then advance the clock in whole
 * frames and compare position, scale, colour or texture window with a value worked out for that
 * moment. Further tests cover running tweens in turn, hiding their object midway and overlapping
 * two shakes. The last one tests the digit helpers and needs no clock.
 */
#include "battle/fx/tween/fx_controls.h"
#include "battle/fx/tween/fx_executors.h"
#include "battle/fx/tween/fx_extensions.h"
#include "battle/fx/tween/fx_shakes.h"
#include "battle/fx/tween/general_extensions.h"
#include "core/ui/tween/fx_move.h"
#include "engine/data/template.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/view/camera.h"
#include "engine/view/things.h"
#include "game_test.h"

using namespace engine;
using namespace Vask;

namespace {

struct TweenTest : GameTest {
  // Creates an object with these members, given as JSON.
  GameObject make(const std::string& members, const GameObject& parent = {}) {
    // The members come without outer braces, which are added here. Whatever is logged during
    // building fails the test, so a mistake in the JSON doesn't pass unnoticed.
    const GameObject made = copy(buildObjects("{" + members + "}", "test", *templateRoot()), parent);
    EXPECT_EQ(log.all(), "");
    return made;
  }
  // Time advances in whole frames, so a duration is rounded to the nearest one. The checks
  // therefore allow a tolerance or stay clear of the exact end.
  void secondsPass(float seconds) { app->frames(int(std::lround(seconds * float(targetFrameRate())))); }
};

TEST_F(TweenTest, TweensReachHalfwayAndEndValues) {
  using Reading = float (*)(SceneObject&);
  const Reading x = [](SceneObject& o) { return o.position().x; };
  const Reading anchoredY = [](SceneObject& o) { return o.rectangle()->anchoredPosition().y; };
  const std::string element = R"("Rectangle": { "anchor": "center" },)";
  const struct {
    // The first string is pasted in front of the tween and must end with a comma unless it is
    // empty. The fields come last and must not end with one.
    std::string others, tween, fields;
    Reading read;
    // Each tween lasts 2 seconds and is read after 1. FxMove is then at 5 of 10, but FxAccMove at
    // 2.5, which is 10 times 0.5 squared. FxRotate goes from 350 to 10 through 180, by plain
    // interpolation and not by the short way across 0.
    float halfway, end;
  } cases[] = {
      {"", "FxMove", R"("_endPos": [10, 0, 0])", x, 5, 10},
      {R"("position": [3, 0, 0],)", "FxMove", R"("_startPos": [3, 0, 0], "_endPos": [3, 0, 0])", x, 3, 3},
      {"", "FxAccMove", R"("_endPos": [10, 0, 0])", x, 2.5f, 10},
      {element, "FxMove", R"("_endPos": [0, 80, 0], "_is2D": true)", anchoredY, 40, 80},
      {"", "FxMove", R"("_endPos": [10, 0, 0], "_is2D": true)", x, 0, 0},  // the object isn't part of the interface
      {R"("children": [{ "name": "A" }, { "name": "B", "position": [4, 0, 0] }],)", "FxMoveWithTransform",
       R"("_startMarker": "A", "_endMarker": "B")", x, 2, 4},
      {"", "FxScale", R"("_startScale": [1, 1, 1], "_endScale": [2, 2, 2])",
       [](SceneObject& o) { return o.localScale().y; }, 1.5f, 2},
      {"", "FxRotate", R"("_startRotate": [0, 350, 0], "_endRotate": [0, 10, 0])",
       [](SceneObject& o) { return o.localEuler().y; }, 180, 10},
      {R"("CanvasGroup": {},)", "FxGlow", R"("_endAlpha": 1)",
       [](SceneObject& o) { return o.get<CanvasGroup>()->alpha; }, 0.5f, 1},
      {R"("Camera": { "fieldOfView": 40 },)", "FxZoom", R"("_targetFov": 20)",
       [](SceneObject& o) { return o.get<Camera>()->fieldOfView; }, 30, 20},
      {R"("Image": {},)", "FxFadeIn", "", [](SceneObject& o) { return o.get<Image>()->color().g; }, 0.5f, 1},
      {R"("Image": {},)", "FxFadeOut", "", [](SceneObject& o) { return o.get<Image>()->alpha(); }, 0.5f, 0},
      {element, "FxSSUpFade", "", anchoredY, 25, 50},
      {element, "FxBound", R"("_frequency": 2)", anchoredY, -5.93f, -8.35f},
      {element, "FxSSDropBounce", "", [](SceneObject& o) { return o.localScale().x * o.localScale().y; }, 1, 1},
      {"", "FxDampingShake", R"("_force": [10, 0, 0], "_frequency": 3)", x, 7.67f, 0},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.tween + " " + c.fields);
    const std::string fields = R"("_owner": ".", "_totalTime": 2)" + (c.fields.empty() ? "" : ", " + c.fields);
    const GameObject object = make(c.others + '"' + c.tween + "\": {" + fields + "}");
    const SequenceHandle run = object->get<FxBase>()->Execute();
    secondsPass(1);
    EXPECT_NEAR(c.read(*object), c.halfway, 0.02f);
    // With the first second this makes 2.1, just past the end, so a rounded frame can't leave the
    // tween unfinished.
    secondsPass(1.1f);
    EXPECT_NEAR(c.read(*object), c.end, 0.01f);
    EXPECT_FALSE(run.running());
  }
}

TEST_F(TweenTest, QueueRunsInTurnAndMultiExecutorAtOnce) {
  // Each step sits two levels below the built object, so "../../" makes that object the one that
  // is moved and scaled.
  const std::string steps = R"("children": [{ "name": "Steps", "children": [
    { "FxMove": { "_owner": "../../", "_totalTime": 1, "_endPos": [4, 0, 0] } },
    { "FxScale": { "_owner": "../../", "_totalTime": 1, "_startScale": [1, 1, 1], "_endScale": [3, 3, 3] } } ] }])";
  const GameObject inTurn = make(R"("FxQueue": { "_fxList": "Steps/*", "_executeAtStart": true },)" + steps);
  const GameObject atOnce = make(R"("FxMultiExecutor": { "_fxList": "Steps/*", "_executeAtStart": true },)" + steps);
  secondsPass(0.9f);
  EXPECT_GT(inTurn->position().x, 3);
  // In the queue the scale must not have begun after 0.9 seconds, because the move takes 1. Run at
  // once, the scale is already near 1 + 2 * 0.9 = 2.8.
  EXPECT_EQ(inTurn->localScale().x, 1);
  EXPECT_GT(atOnce->localScale().x, 2.5f);
  // The total is now 2.2 seconds, enough for both steps of one second in turn.
  secondsPass(1.3f);
  EXPECT_EQ(inTurn->localScale().x, 3);
}

TEST_F(TweenTest, HidingStopsTweenAndShowingRestartsIt) {
  const GameObject object = make(R"("FxMove": { "_owner": ".", "_totalTime": 2, "_endPos": [10, 0, 0] },
                                          "FxExecutor": { "_fx": ".", "_executeAtEnable": true })");
  secondsPass(1);
  object->setActive(false);
  secondsPass(2);
  // Half of the tween had run when the object was hidden. The two hidden seconds must not move it
  // any further.
  EXPECT_NEAR(object->position().x, 5, 0.01f);
  object->setActive(true);
  secondsPass(0.2f);
  // A tenth of the 2 seconds gives 1 of 10, so the tween began again. Had it continued from where
  // it stopped, x would be 6.
  EXPECT_NEAR(object->position().x, 1, 0.01f);
}

TEST_F(TweenTest, TweensFromCodeRemoveThemselves) {
  const GameObject object = create("Thing");
  // At half speed, 3.8 seconds count as only 1.9 for the tweens: the move of 1 is over, the hiding
  // after 2 is not. The next 0.4 add 0.2 and reach 2.1.
  setTimeScale(0.5f);
  FxExtensions::MoveAToB(object, 1, {0, 0, 0}, {0, 6, 0});
  FxExtensions::Deactive(object, 2);
  secondsPass(3.8f);
  EXPECT_EQ(object->position(), Vec3(0, 6, 0));
  EXPECT_TRUE(object->active());
  secondsPass(0.4f);
  EXPECT_FALSE(object->active());
  // Both calls worked through components on the object, and none may be left behind once they are
  // done.
  EXPECT_TRUE(object->components().empty());
}

TEST_F(TweenTest, FlightHoversUntilLoopEnds) {
  const GameObject bird = make(R"("position": [2, 0, 0], "FxFlight": { "_owner": ".", "_force": [0, 0.5, 0] })");
  const Ref<FxFlight> flight = bird->get<FxFlight>();
  flight->Execute();
  // Execute doesn't start the flight at once: the flag is still false directly after the call.
  EXPECT_FALSE(flight->IsExecute());
  secondsPass(5);
  EXPECT_TRUE(flight->IsExecute());
  EXPECT_NEAR(bird->position().y, 1, 0.45f);
  // Clearing the flag lets the flight end by itself, and it has to bring the bird back exactly to
  // where it started.
  flight->_loop = false;
  secondsPass(0.7f);
  EXPECT_EQ(bird->position(), Vec3(2, 0, 0));
}

TEST_F(TweenTest, OverlappingCameraShakesRestorePosition) {
  const GameObject camera = make(R"("position": [1, 2, 3], "Camera": {})");
  const std::string shake = R"("FxShakeCamera": { "_owner": ".", "_force": [0, 1, 0] })";
  const GameObject first = make(shake);
  secondsPass(0.15f);
  EXPECT_GT(camera->position().y, 2.8f);
  // The second shake begins while the first still holds the camera away from its place. If it took
  // that height for the resting one, the camera wouldn't return to 2.
  make(shake);
  secondsPass(0.3f);
  // Hiding the first shake partway must not leave its displacement in the camera either.
  first->setActive(false);
  secondsPass(1);
  EXPECT_NEAR(camera->position().y, 2, 1e-4f);
}

TEST_F(TweenTest, TexturesAnimateOrScroll) {
  const auto tiling = [](const GameObject& o, const char* name) {
    return o->get<Renderer>()->material().tilings.at(name);
  };
  const GameObject sheet = make(R"("ShapeRenderer": {}, "TextureAnimation": { "isDestroy": true })");
  const GameObject water = make(R"("ShapeRenderer": {}, "TextruePanner": { "x_SpeedM1": 2 })");
  // The entry needs only to exist, even without a texture. The size check below shows that the
  // panner set a tiling for this name and no other.
  water->get<Renderer>()->material().textures["_Mask1"] = nullptr;
  secondsPass(0.55f);
  EXPECT_NEAR(tiling(sheet, "_MainTex").x, 1 / 3.f, 1e-5f);  // the middle cell
  EXPECT_NEAR(tiling(sheet, "_MainTex").y, 1 / 3.f, 1e-5f);
  // Speed 2 for 0.55 seconds moves the texture by 1.1, in the negative direction.
  EXPECT_NEAR(tiling(water, "_Mask1").x, -1.1f, 0.05f);
  EXPECT_EQ(water->get<Renderer>()->material().tilings.size(), 1u);
  secondsPass(0.6f);
  // With isDestroy the animation removes its object at the end, and the handle then tests false.
  EXPECT_FALSE(sheet);
}

TEST_F(TweenTest, CardRendererShowsAnimatedTexture) {
  const Ref<Sprite> sprite = makeSprite("sheet", Bitmap(8, 8));
  // The last two cases depend on their place in the list, because earlier cases advance the clock.
  // The last one is read after about four seconds: 4 * 0.6 = 2.4 means tile 2, counted from 0, and
  // with four tiles that starts at 0.5. Adding or moving a case changes these values.
  const struct {
    const char* component;
    float x, width;
  } cases[] = {{R"("TextureAnimation": { "lifeTime": 2 })", 1 / 3.f, 1 / 3.f},
               {R"("TextPannerOne": { "offset_x": 1 })", 0.75f, 1},
               {R"("TexturePanner": {})", -0.75f, 1},  // depends on the clock, which advances a second per case
               {R"("NewBehaviourScript": { "uvAnimationTileX": 4, "framesPerSecond": 0.6 })", 0.5f, 0.25f}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.component);
    const Ref<CardRenderer> card = make(std::string(R"("CardRenderer": {}, )") + c.component)->get<CardRenderer>();
    card->sprite = sprite;
    secondsPass(1);
    Diorama diorama;
    // The card is drawn into a new diorama for each case, so index 0 is the card just shown.
    card->show(diorama, {});
    EXPECT_NEAR(diorama.cards.at(0).window.x, c.x, 0.03f);
    EXPECT_FLOAT_EQ(diorama.cards.at(0).window.width, c.width);
  }
  destroy(sprite);
}

TEST(DigitsTest, GetDigitReturnsSingleDigits) {
  using Lib::GeneralExtensions;
  for (const auto& [number, count] : {std::pair{1, 1}, {9, 1}, {10, 2}, {999, 3}, {1000, 4}})
    EXPECT_EQ(GeneralExtensions::GetDigitCount(number), count) << number;
  // Places count from the right, starting at 0, and the sign is ignored. A place beyond the number
  // gives 0, while a negative place throws.
  EXPECT_EQ(GeneralExtensions::GetDigit(-472, 0), 2);
  EXPECT_EQ(GeneralExtensions::GetDigit(472, 2), 4);
  EXPECT_EQ(GeneralExtensions::GetDigit(472, 3), 0);
  EXPECT_THROW(GeneralExtensions::GetDigit(472, -1), std::invalid_argument);
}

}  // namespace
