#include <gtest/gtest.h>

#include "engine/app/app.h"
#include "engine/data/pictures.h"
#include "engine/device/input.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/showcase.h"
#include "engine/ui/spotlight.h"
#include "engine/ui/text.h"
#include "engine/view/camera.h"
#include "engine/view/particles.h"
#include "engine/view/things.h"

using namespace engine;

namespace {

constexpr Color red{1, 0, 0, 1}, blue{0, 0, 1, 1}, green{0, 1, 0, 1};

struct InterfacePictureTest : testing::Test {
  App app{{.mode = RunMode::Offscreen}};
  Ref<Sprite> white = makeSprite("white", Bitmap(4, 4, {1, 1, 1, 1}));

  Ref<Canvas> canvas(const char* name, int order = 0) {
    const Ref<Canvas> made = create(name)->add<Canvas>();
    made->setOrder(order);
    return made;
  }
  Ref<Image> square(const Ref<SceneObject>& parent, Rect area, Color color) {
    const Ref<Image> made = create("square", parent)->add<Image>();
    made->setSprite(white);
    made->setColor(color);
    made->rectangle().setAnchor(Anchor());
    made->rectangle().setSize({area.width, area.height});
    made->object().setPosition(Vec3(area.center(), 0));
    return made;
  }
  Color at(float x, float y) {
    app.frame();
    return screen().picture().at(int(x + 640), int(360 - y));
  }
};

}  // namespace

TEST_F(InterfacePictureTest, ButtonLightsUpOnHover) {
  const Ref<Button> button = create("Button", canvas("Canvas")->object())->add<Button>();
  button->rectangle().setAnchor(Anchor());
  button->rectangle().setSize({200, 100});
  const Color before = at(50, 0);
  input().feedPointerMove(canvasPixel({0, 0}));
  EXPECT_GT(at(50, 0).g, before.g);
  button->setInteractable(false);
  const Color off = at(50, 0);
  input().feedPointerMove(canvasPixel({300, 300}));
  EXPECT_EQ(at(50, 0), off);
}

TEST_F(InterfacePictureTest, CanvasAndChildOrder) {
  const Ref<Canvas> upper = canvas("Upper", 2), lower = canvas("Lower", 1);
  const Ref<Image> top = square(upper->object(), {0, 0, 50, 50}, red);
  const Ref<Image> bottom = square(lower->object(), {0, 0, 200, 200}, blue);
  square(bottom->object(), {100, 100, 50, 50}, green);
  EXPECT_EQ(at(25, 25), red);
  EXPECT_EQ(at(75, 75), blue);
  EXPECT_EQ(at(125, 125), green);
  const Ref<CanvasGroup> group = bottom->object().add<CanvasGroup>();
  group->alpha = 0.5f;
  EXPECT_NEAR(at(125, 125).g, 0.5f, 0.05f) << "a group fades all that it holds";
  bottom->fade(0, 1);
  app.runFor(1.1f);
  EXPECT_LT(at(75, 75).b, 0.2f);
  EXPECT_EQ(bottom->color(), blue);
  top->setEnabled(false);
  EXPECT_LT(at(25, 25).r, 0.2f);
}

TEST_F(InterfacePictureTest, ScrollViewClipsItsContent) {
  const Ref<Canvas> whole = canvas("Canvas");
  const Ref<SceneObject> view = create("View", Ref<SceneObject>(whole->object()));
  view->add<ScrollView>();
  view->rectangle()->setAnchor(Anchor());
  view->rectangle()->setSize({100, 100});
  square(view, {-50, -250, 300, 300}, red);
  EXPECT_EQ(at(0, 40), red);
  EXPECT_NE(at(0, -60), red);
  EXPECT_TRUE(elementAt({0, 40}));
  EXPECT_FALSE(elementAt({0, -60}));
}

TEST_F(InterfacePictureTest, ScrolledTextEndsWithWholeLine) {
  const Ref<Canvas> whole = canvas("Canvas");
  const Ref<SceneObject> view = create("View", Ref<SceneObject>(whole->object()));
  const Ref<ScrollView> window = view->add<ScrollView>();
  view->rectangle()->setAnchor(Anchor());
  const Ref<Text> text = create("Text", view)->add<Text>();
  text->setFontSize(40);  // lines are 50 units high
  text->setColor(red);
  text->setText("HHHH\nHHHH\nHHHH\nHHHH");
  const auto rowsWithLetters = [&] {
    app.frame();
    std::vector<int> rows;
    for (int y = 200; y > -200; --y)
      for (int x = -100; x < 100; ++x)
        if (screen().picture().at(x + 640, 360 - y).r > 0.9f) {
          rows.push_back(y);
          break;
        }
    return rows.size();
  };
  view->rectangle()->setSize({200, 100});
  const std::size_t twoLines = rowsWithLetters();
  EXPECT_GT(twoLines, 40u);
  view->rectangle()->setSize({200, 125});
  EXPECT_EQ(rowsWithLetters(), twoLines);
  window->setVertical(0);
  EXPECT_EQ(rowsWithLetters(), twoLines);
}

TEST_F(InterfacePictureTest, CamerasDrawTheirCanvasesBelowAllOverlays) {
  const Ref<Camera> camera = create("UICamera")->add<Camera>();
  camera->background = Background::Kind::plain;
  const Ref<Canvas> hud = canvas("Hud", 50);
  hud->setCamera(camera);
  square(hud->object(), {0, 0, 200, 200}, blue);
  const Ref<Image> marked = square(hud->object(), {0, 0, 100, 100}, green);
  marked->object().layer = 5;
  square(canvas("Overlay")->object(), {0, 0, 50, 50}, red);
  EXPECT_EQ(at(25, 25), red);
  EXPECT_EQ(at(75, 75), green);
  camera->setLayerVisible(5, false);
  EXPECT_EQ(at(75, 75), blue);
  camera->object().setActive(false);
  EXPECT_NE(at(75, 75), blue);
  EXPECT_FALSE(elementAt({75, 75}));
}

TEST_F(InterfacePictureTest, MarkedWordsStayReadable) {
  const Ref<SceneObject> whole = Ref<SceneObject>(canvas("Canvas")->object());
  const auto shows = [&](const std::string& box, const std::string& words, Color wanted) {
    const Ref<SceneObject> panel = create("Panel", whole);
    panel->add<Panel>()->setStyle(box);
    panel->rectangle()->setSize({400, 100});
    panel->add<Text>()->setText(words);
    app.frame();
    int found = 0;
    for (int y = 320; y < 400; ++y)
      for (int x = 450; x < 830; ++x) {
        const Color shown = screen().picture().at(x, y);
        found += std::abs(shown.r - wanted.r) + std::abs(shown.g - wanted.g) + std::abs(shown.b - wanted.b) < 0.02f;
      }
    destroy(panel);
    app.frame();
    return found > 20;
  };
  const Color ink = Color::rgb(0x1B2233), pureRed = Color::rgb(0xCA1818), pureGreen = Color::rgb(0x7DC325);
  const std::string redWord = "<color=#CA1818FF>Red</color>", greenWord = "<color=#7DC325FF>Green</color>";
  EXPECT_FALSE(shows("panel", redWord, pureRed));
  EXPECT_TRUE(shows("panel", redWord, Color::rgb(0xE07B74)));
  EXPECT_TRUE(shows("panel", "<color=#813DFFFF>Violet</color>", Color::rgb(0xB88FF3)));
  EXPECT_TRUE(shows("panel", greenWord, pureGreen));
  EXPECT_TRUE(shows("page", greenWord, ink));
  EXPECT_TRUE(shows("page", redWord, pureRed));
  EXPECT_FALSE(shows("page", redWord, ink));
}

TEST_F(InterfacePictureTest, ShowcaseIsCoveredClippedAndFaded) {
  const Ref<SceneObject> view = &canvas("view")->object();
  const Ref<Image> back = square(view, {100, -100, 400, 300}, blue);
  const Ref<Showcase> showcase = create("stage", back->object())->add<Showcase>();
  showcase->rectangle().setAnchor(Anchor());
  showcase->rectangle().setSize({100, 100});
  showcase->zoom = 200;
  showcase->pitch = 0;
  const Ref<FigureRenderer> figure = create("figure", showcase->object())->add<FigureRenderer>();
  figure->sprite = makeSprite("red", Bitmap(50, 50, red));  // half a unit high, its feet at (300, 50)
  square(view, {320, 60, 20, 20}, green);
  EXPECT_EQ(at(300, 140), red);
  EXPECT_EQ(at(300, 170), blue);
  EXPECT_EQ(at(330, 70), green);
  EXPECT_LT(distance(showcase->shownAt(figure->object().position() + axis::up), Vec2(300, 250)), 0.01f);
  Diorama byCameras;
  Renderer::showAll(byCameras, {}, everyLayer);
  EXPECT_TRUE(byCameras.empty());

  showcase->cut = true;
  EXPECT_EQ(at(300, 140), blue);
  EXPECT_EQ(at(300, 90), red);
  showcase->object().add<CanvasGroup>()->alpha = 0.5f;
  EXPECT_NEAR(at(300, 90).r, 0.5f, 0.02f);
  EXPECT_NEAR(at(300, 90).b, 0.5f, 0.02f);
}

TEST_F(InterfacePictureTest, ParticlesMoveWithTheirShowcase) {
  const Ref<Image> card = square(&canvas("view")->object(), {-50, -50, 100, 100}, blue);
  card->object().add<Showcase>();
  const Ref<ParticleSystem> sparks = create("sparks", card->object())->add<ParticleSystem>();
  sparks->sprite = white;
  sparks->color = sparks->colorAtEnd = red;
  sparks->speed = 0;
  sparks->sizeAtStart = sparks->sizeAtEnd = 0.4f;
  app.runFor(0.2f);
  sparks->pause();
  card->object().setPosition({-300, 200, 0});
  EXPECT_EQ(at(-300, 200), red);
  EXPECT_EQ(at(-260, 200), blue);
}

TEST_F(InterfacePictureTest, SpotlightLeavesOnlyItsHoleOpen) {
  const Ref<SceneObject> view = &canvas("view")->object();
  square(view, {-640, -360, 1280, 720}, red);
  const Ref<Image> target = square(view, {100, 100, 80, 80}, green);
  const Ref<Spotlight> dark = square(view, {-640, -360, 1280, 720}, {0, 0, 0, 0})->object().add<Spotlight>();
  dark->object().get<Image>()->setEnabled(false);
  dark->setColor(blue);
  dark->light(&target->object());
  target->object().setPosition({-200.3f, 33.6f, 0});
  for (const bool round : {false, true}) {
    dark->round = round;
    EXPECT_EQ(at(-200, 34), green);
    EXPECT_EQ(elementAt({-200, 34}).get(), &target->object());
    EXPECT_EQ(elementAt({-162, 72}).get(), round ? &dark->object() : &target->object());
    for (const int y : {276, 277, 278})  // where the dark meets the hole's soft edge
      for (int x = 380; x < 500; ++x) ASSERT_GT(screen().picture().at(x, y).b, 0.95f) << "a seam at " << x;
  }
  target->object().setActive(false);
  EXPECT_EQ(at(-200, 34), blue);
}
