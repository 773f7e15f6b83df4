#include "engine/ui/pointer.h"

#include <gtest/gtest.h>

#include "engine/app/app.h"
#include "engine/device/input.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/panel.h"
#include "engine/ui/press.h"

using namespace engine;

namespace {

std::vector<std::string> diary;

// Records the pointer events of its object.
struct Witness : Component {
  LOCAL_COMPONENT(Witness, Component)
  void note(const char* what, const PointerEvent& e) {
    diary.push_back(object().name + " " + what + (e.over ? " over " + e.over->name : ""));
  }
  void onPointerDown(const PointerEvent& e) override { note("down", e); }
  void onPointerUp(const PointerEvent& e) override { note("up", e); }
  void onPointerClick(const PointerEvent& e) override { note("click", e); }
};
struct Dragged : Component {
  LOCAL_COMPONENT(Dragged, Component)
  Vec2 moved{0};
  void onDragBegin(const PointerEvent&) override { diary.push_back("drag"); }
  void onDrag(const PointerEvent& e) override { moved += e.move; }
  void onDragEnd(const PointerEvent&) override { diary.push_back("dropped"); }
};
struct SettingsView : Component {
  LOCAL_COMPONENT(SettingsView, Component)
  void OnClick(int number) { diary.push_back("clicked " + std::to_string(number)); }
  OPERATIONS(OnClick)
};

struct PointerTest : testing::Test {
  App app;
  Ref<SceneObject> canvas = create("Canvas");
  PointerTest() {
    diary.clear();
    canvas->add<Canvas>();
  }
  Ref<SceneObject> panel(const char* name, Rect area, const Ref<SceneObject>& parent) {
    const Ref<SceneObject> made = create(name, parent);
    made->add<Panel>();
    made->rectangle()->setSize({area.width, area.height});
    made->setPosition(Vec3(area.center(), 0));
    return made;
  }
  void touch(Vec2 from, Vec2 to) {
    input().feedPointerDown(canvasPixel(from));
    input().feedPointerMove(canvasPixel(to));
    input().feedPointerUp(canvasPixel(to));
    app.frames(4);
  }
};

}  // namespace

TEST_F(PointerTest, PressGoesToTopmostElement) {
  const Ref<SceneObject> below = panel("below", {-100, -100, 200, 200}, canvas);
  below->add<Witness>();
  const Ref<SceneObject> handler = panel("handler", {-100, -100, 200, 200}, canvas);
  handler->add<Witness>();
  panel("part", {0, 0, 50, 50}, handler);
  touch({10, 10}, {10, 10});
  EXPECT_EQ(diary,
            (std::vector<std::string>{"handler down over part", "handler up over part", "handler click over part"}));
  diary.clear();
  touch({10, 10}, {300, 10});
  EXPECT_EQ(diary, (std::vector<std::string>{"handler down over part", "handler up"})) << "let go elsewhere";
  diary.clear();
  handler->add<CanvasGroup>()->touch = false;
  touch({10, 10}, {10, 10});
  EXPECT_EQ(diary.front(), "below down over below");
}

TEST_F(PointerTest, NestedCanvasIsPartOfItsParent) {
  const Ref<SceneObject> popup = create("Popup");
  popup->add<Canvas>()->setOrder(-1);
  panel("mask", {-100, -100, 200, 200}, popup);
  panel("below", {-100, -100, 200, 200}, canvas);
  const auto met = [] { return elementAt({0, 0})->name; };
  EXPECT_EQ(canvasesInOrder().size(), 2u);
  EXPECT_EQ(met(), "below");
  popup->setParent(canvas);
  EXPECT_EQ(canvasesInOrder().size(), 1u);
  EXPECT_EQ(met(), "mask");
  popup->get<Canvas>()->setEnabled(false);
  EXPECT_EQ(met(), "below");
}

TEST_F(PointerTest, DragCancelsClickOfChild) {
  const Ref<SceneObject> list = panel("list", {-100, -100, 200, 200}, canvas);
  const Ref<Dragged> dragged = list->add<Dragged>();
  const Ref<SceneObject> row = panel("row", {-100, 0, 200, 50}, list);
  row->add<Witness>();
  touch({0, 10}, {0, 13});
  EXPECT_EQ(diary, (std::vector<std::string>{"row down over row", "row up over row", "row click over row"}));
  diary.clear();
  touch({0, 10}, {0, 60});
  EXPECT_EQ(diary, (std::vector<std::string>{"row down over row", "row up over list", "drag", "dropped"}));
  EXPECT_EQ(dragged->moved, Vec2(0, 50));

  // An object that handles both drags and clicks still gets the click that ends a drag.
  diary.clear();
  row->add<Dragged>();
  touch({0, 10}, {0, 40});
  EXPECT_EQ(diary, (std::vector<std::string>{"row down over row", "drag", "row up over row", "row click over row",
                                             "dropped"}));
}

TEST_F(PointerTest, SmallControlsHaveLargerTouchAreas) {
  const Ref<SceneObject> ground = panel("ground", {-300, -200, 600, 400}, canvas);
  for (const auto& [name, x] : {std::pair("left", -20), {"right", 10}})
    panel(name, {float(x), 0, 20, 20}, ground)->add<Button>()->clicked.add([name] { diary.push_back(name); });
  panel("other", {-40, 30, 80, 10}, ground)->add<Witness>();
  for (const Vec2& at : {Vec2(-35, 25), {3, 10}, {7, 10}, {-10, -17}, {-10, -19}, {49, 10}}) touch(at, at);
  EXPECT_EQ(diary, (std::vector<std::string>{"left", "left", "right", "left"}));
  diary.clear();
  touch({-10, 35}, {-10, 35});
  EXPECT_EQ(diary.front(), "other down over other");
}

TEST_F(PointerTest, PressReportsWhyItFails) {
  const Ref<SettingsView> screen = panel("Settings", {-300, -200, 600, 400}, canvas)->add<SettingsView>();
  const Ref<Button> button = panel("Close", {-50, 100, 100, 60}, Ref<SceneObject>(screen->object()))->add<Button>();
  *static_cast<Bindings*>(button->info().field("click")->at(button->self())) = {{screen, "OnClick", 3}};
  int heard = 0;
  button->clicked.add([&heard] { ++heard; });
  EXPECT_EQ(press("Canvas/Settings/Close"), "");
  EXPECT_EQ(press("Close"), "");
  EXPECT_EQ(diary, (std::vector<std::string>{"clicked 3", "clicked 3"}));
  EXPECT_EQ(heard, 2);
  EXPECT_EQ(selectedControl(), button);
  EXPECT_EQ(press("Settings"), "Canvas/Settings doesn't react to a press");

  button->setInteractable(false);
  EXPECT_EQ(press("Settings/Close"), "Canvas/Settings/Close is switched off");
  button->setInteractable(true);
  const Ref<SceneObject> mask = panel("Mask", {-640, -360, 1280, 720}, canvas);
  EXPECT_EQ(press("Settings/Close"), "Canvas/Settings/Close is covered by Canvas/Mask");
  mask->setActive(false);
  button->object().setActive(false);
  EXPECT_EQ(press("Settings/Close"), "Canvas/Settings/Close is hidden");
  EXPECT_EQ(press("Settings/Open"), "there is no Settings/Open");
  button->object().setActive(true);
  button->object().setPosition({2000, 0, 0});
  EXPECT_EQ(press("Settings/Close"), "Canvas/Settings/Close is out of reach");
  EXPECT_EQ(heard, 2);

  touch({600, 300}, {600, 300});
  EXPECT_FALSE(selectedControl()) << "a press on nothing";
}
