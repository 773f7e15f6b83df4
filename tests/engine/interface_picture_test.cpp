#include <gtest/gtest.h>

#include "engine/app/app.h"
#include "engine/data/pictures.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer.h"
#include "engine/ui/scroll_view.h"
#include "engine/view/camera.h"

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

TEST_F(InterfacePictureTest, CanvasesLieInTheirOrderAndChildrenOnTheirParents) {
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

TEST_F(InterfacePictureTest, ScrollViewShowsOnlyItsPart) {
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
