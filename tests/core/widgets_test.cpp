/*
 * Checks interface components that depend on time, touch or layout, each on a canvas built in
 * code. The fixture makes the canvas, element adds panels of a given size to it, and the tests
 * attach the component, advance frames and read alpha, size, position or rotation. Some tests stop
 * the game time to show that a component runs on real time.
 */
#include "core/ui/fps_counter.h"
#include "core/ui/ignore_clicks.h"
#include "core/ui/variable_screen.h"
#include "core/ui/widgets/bg_for_text.h"
#include "core/ui/widgets/image_blink.h"
#include "core/ui/widgets/model_rotate.h"
#include "core/ui/widgets/progress_bar.h"
#include "engine/device/input.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/panel.h"
#include "engine/ui/press.h"
#include "engine/ui/spotlight.h"
#include "engine/ui/text.h"
#include "engine/view/camera.h"
#include "game_test.h"

using namespace engine;

namespace {

// The canvas object is a member initialiser, so it exists by the time the constructor adds its
// Canvas component.
struct WidgetTest : GameTest {
  const GameObject canvas = create("Canvas");
  WidgetTest() { canvas->add<Canvas>(); }

  GameObject element(const std::string& name, Vec2 size) {
    const GameObject made = create(name, canvas);
    made->add<Panel>();
    made->rectangle()->setAnchor(Anchor());
    made->rectangle()->setSize(size);
    return made;
  }
};

}  // namespace

TEST_F(WidgetTest, VariableScreenFadesOutWhenDone) {
  const GameObject screen = element("Screen", {100, 100});
  const Ref<VariableScreen> fading = screen->add<VariableScreen>();
  const auto alpha = [&screen] { return screen->get<CanvasGroup>()->alpha; };
  // With the game time stopped, the fades below can progress only by real time.
  setTimeScale(0);
  app->frames(30);
  EXPECT_EQ(alpha(), 1);
  fading->Done();
  app->frames(5);
  const float halfway = alpha();
  // A repeated call must not start the fade over, which would put the alpha back up.
  fading->Done();
  app->frame();
  EXPECT_LT(alpha(), halfway) << "the second time changes nothing";
  fading->Show();
  app->frame();
  EXPECT_NEAR(alpha(), halfway, 0.1f) << "it comes back from there";
  app->frames(30);
  EXPECT_EQ(alpha(), 1);
  fading->Done();
  app->frames(30);
  EXPECT_FALSE(screen->active());

  // The fade now ends at 0.5 instead of nothing, and then the screen has to stay active.
  fading->startAlpha = 0.5f;
  screen->setActive(true);
  fading->Done();
  app->frames(30);
  EXPECT_TRUE(screen->active());
  EXPECT_EQ(alpha(), 0.5f);
}

TEST_F(WidgetTest, VariableScreenClosesByTimeOrTouch) {
  const GameObject screen = element("Screen", {100, 100});
  const Ref<VariableScreen> fading = screen->add<VariableScreen>();
  fading->waitTime = 2;
  for (const bool touched : {false, true}) {
    // Switching the screen off and on starts the waiting time anew for the second round.
    screen->setActive(false);
    screen->setActive(true);
    app->runFor(1);
    if (touched) input().feedPointerDown({640, 360});
    // Makes 1.7 seconds in all, short of the waitTime of 2. An untouched screen is still there,
    // while the touched one has had 0.7 seconds to fade out. The last second takes both past the
    // limit.
    app->runFor(0.7f);
    EXPECT_EQ(screen->active(), !touched);
    app->runFor(1);
    EXPECT_FALSE(screen->active());
  }
}

TEST_F(WidgetTest, ImageBlinkAndProgressBar) {
  const GameObject lamp = element("Lamp", {10, 10});
  lamp->setActive(false);
  const Ref<ImageBlink> blinking = lamp->add<ImageBlink>();
  // Shorter than the tenth of a second that the widget keeps to, so about 20 changes would be seen
  // if this value were used as it is.
  blinking->Delay = 0.05f;
  blinking->StopBlinking();  // before it was shown for the first time
  lamp->setActive(true);
  blinking->StartBlinking();
  int changes = 0;
  // Counts the frames in which the alpha differs from the frame before, until the game time
  // reaches one second.
  for (float before = lamp->get<Panel>()->color().a; gameClock().gameTime < 1; before = lamp->get<Panel>()->color().a) {
    app->frame();
    changes += lamp->get<Panel>()->color().a != before;
  }
  EXPECT_LE(changes, 10) << "at most every tenth of a second";
  EXPECT_GE(changes, 7);
  // Stopping must restore the full alpha, whichever half of the blink was reached.
  blinking->StopBlinking();
  EXPECT_EQ(lamp->get<Panel>()->color().a, 1);

  const Ref<ProgressBar> bar = element("Bar", {10, 10})->add<ProgressBar>();
  bar->_bar = bar->object().add<Image>();
  bar->SetPercentage();
  // After one second the bar is partly filled, and the limits are wide since just the rough pace
  // matters. It has to stop at exactly 1.
  app->runFor(1);
  EXPECT_GT(bar->_bar->fill(), 0.2f);
  EXPECT_LT(bar->_bar->fill(), 0.5f);
  app->runFor(3);
  EXPECT_EQ(bar->_bar->fill(), 1);
}

TEST_F(WidgetTest, SpeechBubbleFitsItsText) {
  const GameObject bubble = element("Bubble", {10, 10}), words = create("Words", bubble);
  const Ref<BGforText> background = bubble->add<BGforText>();
  background->_text = words->add<Text>();
  words->rectangle()->setAnchor(Anchor());
  background->_width = 200;
  background->_padding = 20;
  background->_direction = BGforText::direction::right;
  background->SetText("A word");
  const float oneLine = bubble->rectangle()->height();
  // The text width of 200 plus the padding of 20. The width stays fixed, so longer text wraps and
  // makes the bubble higher.
  EXPECT_EQ(bubble->rectangle()->width(), 220);
  EXPECT_EQ(words->rectangle()->anchoredPosition(), Vec2(20, 0));
  background->SetText("Ink has spilled over the stories, and the heroes stand up to win them back.");
  EXPECT_GT(bubble->rectangle()->height(), 2 * oneLine);
}

TEST_F(WidgetTest, IgnoreClicksBlocksPressesTemporarily) {
  const GameObject view = element("View", {10, 10});
  const Component& owner = *view->add<Text>();
  IgnoreClicks::ON(owner, 1);  // ignored, as the scene has no IgnoreClicks object yet
  const GameObject popCanvas = create("PopCanvas", create("UI"));
  popCanvas->add<Canvas>()->setOrder(10);
  const GameObject shield = create("IgnoreClicks", popCanvas);
  shield->add<Panel>();
  shield->add<IgnoreClicks>()->Dark = create("Dark", shield)->add<Spotlight>();
  shield->rectangle()->setAnchor(Anchor{{0, 0}, {1, 1}});
  shield->setActive(false);
  element("Below", {100, 100})->add<Button>();
  // Lies on the same canvas as the shield and is created after it, yet its press has to be refused
  // too.
  create("Popup", popCanvas)->add<Button>();
  // The second round shows that the shield can be raised again after it has gone.
  for (int round = 0; round < 2; ++round) {
    for (const char* button : {"Below", "Popup"}) EXPECT_EQ(press(button), "");
    IgnoreClicks::ON(owner, 0.2f);  // the longer request counts
    IgnoreClicks::ON(owner, 0.5f);
    // At 0.3 seconds the request for 0.2 is over but the one for 0.5 is not. After another 0.3
    // both have ended, so the next round can press again.
    app->runFor(0.3f);
    for (const char* button : {"Below", "Popup"}) EXPECT_NE(press(button), "");
    app->runFor(0.3f);
  }

  // Asks for five seconds, but the view is switched off at once, and a frame later the shield must
  // be gone.
  IgnoreClicks::ON(owner, 5);
  view->setActive(false);
  app->frame();
  EXPECT_EQ(press("Below"), "") << "it goes with the view that asked for it";
}

TEST_F(WidgetTest, ModelRotateAndDragNDrop) {
  const GameObject eye = create("Camera"), stand = create("Stand"), model = create("Model", stand);
  const Ref<ModelRotate> turntable = element("Turntable", {600, 600})->add<ModelRotate>();
  turntable->cam = eye->add<Camera>();
  // The turntable gets the parent, not the model, so it has to cope with the parent being empty
  // once the model is destroyed.
  turntable->rect = stand;
  eye->setPosition({0, 5, -5});
  // Looks down at the origin from behind at 45 degrees.
  eye->setRotation(lookAlong({0, -5, 5}));
  EXPECT_EQ(drag("Turntable", {50, 0}), "");
  const float turned = model->euler().y;
  // Angles are read from 0 to 360, so a small turn in the negative direction shows up as a value
  // above 180.
  EXPECT_GT(turned, 180) << "to the left, seen from above";
  EXPECT_EQ(drag("Turntable", {-50, 0}), "");
  // remainder maps an angle just below 360 to a small negative one, so a tiny rounding error on
  // either side of 0 passes.
  EXPECT_NEAR(std::remainder(model->euler().y, 360.f), 0, 0.1f);
  destroy(model);
  EXPECT_EQ(drag("Turntable", {50, 0}), "");

  destroy(turntable->object());
  const GameObject loose = element("Loose", {50, 50});
  loose->add(*findClass("DragNDrop"));
  EXPECT_EQ(drag("Loose", {120, -80}), "");
  EXPECT_EQ(loose->rectangle()->anchoredPosition(), Vec2(120, -80));
}

TEST_F(WidgetTest, FpsCounterUsesRealTime) {
  const Ref<FPSCounter> counter = create("Counter")->add<FPSCounter>();
  EXPECT_EQ(counter->fps(), "0 FPS");
  setTimeScale(0);
  // Enough frames for about three seconds of real time, while the game time stands still.
  app->frames(3 * targetFrameRate());
  // stoi stops at the space, so "60 FPS" is read as 60.
  EXPECT_NEAR(std::stoi(counter->fps()), targetFrameRate(), 2);
  EXPECT_TRUE(counter->fps().ends_with(" FPS"));
}
