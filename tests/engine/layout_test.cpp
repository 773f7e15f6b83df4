#include <gtest/gtest.h>

#include "engine/app/app.h"
#include "engine/data/template.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"

using namespace engine;

namespace {

// An element that wants a given size, like a text or a picture.
struct Block : Element {
  LOCAL_COMPONENT(Block, Element)
  Vec2 wanted{100, 40};
  FIELDS(wanted)
  float wantedWidth() const override { return wanted.x; }
  float wantedHeight(float) const override { return wanted.y; }
  void resize(Vec2 size) {
    wanted = size;
    contentChanged();
  }
};

struct LayoutTest : testing::Test {
  App app;
  Ref<SceneObject> canvas = create("Canvas");
  LayoutTest() { canvas->add<Canvas>(); }

  Ref<Block> block(const Ref<SceneObject>& parent, Vec2 size = {100, 40}) {
    const Ref<Block> made = create("block", parent)->add<Block>();
    made->resize(size);
    return made;
  }
  template <class T>
  Ref<SceneObject> holder(Vec2 size, const char* anchor = "center") {
    const Ref<SceneObject> made = create("holder", canvas);
    made->add<T>();
    Anchor place;
    readText(anchor, place);
    made->rectangle()->setAnchor(place);
    made->rectangle()->setSize(size);
    return made;
  }
};

Vec2 lowerLeft(const Ref<Block>& block) { return Vec2(block->rectangle().corners()[0]); }

}  // namespace

TEST(PlaceTest, AnchorsAndSidesAsText) {
  const std::pair<const char*, Anchor> anchors[] = {
      {"top left", {{0, 1}, {0, 1}}},           {"bottom", {{0.5f, 0}, {0.5f, 0}}},   {"center", {}},
      {"left center", {{0, 0.5f}, {0, 0.5f}}},  {"stretch", {{0, 0}, {1, 1}}},        {"top stretch", {{0, 1}, {1, 1}}},
      {"stretch middle", {{0, .5f}, {1, .5f}}}, {"0 0 0.25 1", {{0, 0}, {0.25f, 1}}},
  };
  for (const auto& [text, expected] : anchors) {
    Anchor read{{9, 9}, {9, 9}};
    EXPECT_TRUE(readText(text, read)) << text;
    EXPECT_EQ(read, expected) << text;
    EXPECT_TRUE(readText(writeText(expected), read));
    EXPECT_EQ(read, expected) << text;
  }
  Anchor kept;
  for (const char* text : {"", "upper", "left right", "top top", "1 2 3", "center center center"})
    EXPECT_FALSE(readText(text, kept)) << text;

  Sides sides;
  EXPECT_TRUE(readText("8 16", sides));
  EXPECT_EQ(sides, (Sides{8, 16, 8, 16}));
  EXPECT_TRUE(readText("1 2 3 4", sides));
  EXPECT_EQ(sides, (Sides{1, 2, 3, 4}));
  EXPECT_FALSE(readText("1 2 3", sides));
}

TEST_F(LayoutTest, AnchorsFollowTheParent) {
  const Ref<SceneObject> bar = holder<Element>({300, 80}, "top right");
  bar->rectangle()->setAnchoredPosition({-16, -16});
  EXPECT_EQ(bar->rectangle()->corners()[2], Vec3(640 - 16, 360 - 16, 0));
  EXPECT_EQ(bar->rectangle()->anchoredPosition(), Vec2(-16, -16));

  const Ref<SceneObject> inside = create("inside", bar);
  inside->add<Element>();
  inside->rectangle()->setAnchor(Anchor{{0, 0}, {1, 1}});
  EXPECT_EQ(inside->rectangle()->size(), Vec2(300, 80));
  bar->rectangle()->setWidth(500);
  EXPECT_EQ(inside->rectangle()->size(), Vec2(500, 80)) << "right as soon as it is asked for";

  fitCanvases({3120, 1440});
  EXPECT_EQ(bar->rectangle()->corners()[2], Vec3(780 - 16, 360 - 16, 0));
}

TEST_F(LayoutTest, WorldAndAnchoredPositionsAgree) {
  const Ref<SceneObject> outer = holder<Element>({400, 400}, "bottom left");
  const Ref<Block> gauge = block(outer);
  gauge->rectangle().setAnchor(Anchor{{0, 0}, {0, 0}});
  gauge->object().setPosition({12, 34, 5});
  EXPECT_EQ(gauge->object().position(), Vec3(12, 34, 5));
  EXPECT_EQ(gauge->rectangle().anchoredPosition(), Vec2(652, 394));
  outer->rectangle()->setAnchoredPosition({10, 0});
  EXPECT_EQ(gauge->object().position(), Vec3(22, 34, 5));

  // A child that is no interface element follows, too.
  const Ref<SceneObject> effect = create("effect", gauge->object());
  EXPECT_EQ(effect->position(), Vec3(22, 34, 5));
  outer->rectangle()->setAnchoredPosition({0, 0});
  EXPECT_EQ(effect->position(), Vec3(12, 34, 5));
}

TEST_F(LayoutTest, ColumnStacksVisibleChildren) {
  const Ref<SceneObject> column = holder<Column>({200, 300});
  column->get<Column>()->setSpacing(10);
  const Ref<Block> first = block(column), second = block(column), third = block(column);
  EXPECT_EQ(lowerLeft(third), Vec2(-100, 150 - 40 - 10 - 40 - 10 - 40));
  EXPECT_EQ(third->rectangle().width(), 200);
  second->object().setActive(false);
  EXPECT_EQ(lowerLeft(third), Vec2(-100, 150 - 40 - 10 - 40));
  first->resize({100, 60});
  EXPECT_EQ(lowerLeft(third), Vec2(-100, 150 - 60 - 10 - 40));
  third->object().toFirstSibling();
  EXPECT_EQ(lowerLeft(third), Vec2(-100, 150 - 40));
  destroy(Ref<SceneObject>(third->object()));
  EXPECT_EQ(lowerLeft(first), Vec2(-100, 150 - 60));
  first->object().resetLocal();
  EXPECT_EQ(lowerLeft(first), Vec2(-100, 150 - 60)) << "the column decides";
}

TEST_F(LayoutTest, ReparentedElementIsArranged) {
  const Ref<SceneObject> row = create("row", canvas);
  row->add<Row>();
  const Ref<Block> moved = block({});
  EXPECT_EQ(lowerLeft(moved), Vec2(-50, -20));
  moved->object().setParent(row);
  EXPECT_EQ(lowerLeft(moved).x, -canvasSize().x / 2);
}

TEST_F(LayoutTest, RowSharesItsWidth) {
  const Ref<SceneObject> row = holder<Row>({400, 100});
  row->get<Row>()->setSpacing(0);
  const Ref<Block> left = block(row), right = block(row, {100, 60});
  EXPECT_EQ(lowerLeft(left), Vec2(-200, -20));
  EXPECT_EQ(lowerLeft(right), Vec2(-100, -30));
  const Ref<SceneObject> wide = buildObjects(R"({ "Rectangle": { "grow": 1 }, "Block": {} })", "wide", *row);
  wide->toFirstSibling();
  EXPECT_EQ(wide->rectangle()->width(), 200);
  EXPECT_EQ(lowerLeft(right), Vec2(100, -30));
  destroy(wide);
  row->rectangle()->setWidth(150);
  EXPECT_EQ(left->rectangle().width(), 75) << "too narrow: both give way";
}

TEST_F(LayoutTest, GridBreaksIntoRows) {
  const Ref<SceneObject> grid = holder<Grid>({320, 300});
  grid->get<Grid>()->setSpacing(10);
  std::vector<Ref<Block>> cells;
  for (int i = 0; i < 5; ++i) cells.push_back(block(grid));
  EXPECT_EQ(lowerLeft(cells[2]), Vec2(-160 + 220, 150 - 40));
  EXPECT_EQ(lowerLeft(cells[3]), Vec2(-160, 150 - 90));
  grid->get<Grid>()->setCell({150, 50});
  EXPECT_EQ(lowerLeft(cells[3]), Vec2(0, 150 - 110));
  EXPECT_EQ(cells[3]->rectangle().size(), Vec2(150, 50));
  grid->rectangle()->followContent(false, true);
  EXPECT_EQ(grid->rectangle()->height(), 170);
}

TEST_F(LayoutTest, DefaultLayoutIsUsable) {
  const Ref<SceneObject> screen = create("screen", canvas);
  const Ref<Block> title = block(screen), button = block(screen, {200, 60});
  EXPECT_EQ(screen->rectangle()->size(), Vec2(1280, 720));
  EXPECT_EQ(title->object().position().x, 0);
  EXPECT_GT(lowerLeft(title).y, lowerLeft(button).y + 60);
  EXPECT_EQ(title->rectangle().width(), button->rectangle().width());

  title->object().setLocalPosition({0, 0, 0});
  EXPECT_GT(lowerLeft(title).y, lowerLeft(button).y) << "zero leaves it in the column";
  title->object().setLocalPosition({300, 0, 0});
  EXPECT_EQ(title->object().position(), Vec3(300, 0, 0)) << "moved on purpose";
  EXPECT_EQ(button->object().position(), Vec3(0));

  screen->setLocalPosition({3000, 0, 0});  // code hides screens by moving them far away
  EXPECT_EQ(screen->rectangle()->size(), Vec2(1280, 720));
  screen->setLocalPosition({0, 0, 0});
  EXPECT_EQ(screen->rectangle()->size(), Vec2(1280, 720));
}

TEST_F(LayoutTest, ShiftedElementKeepsItsPlaceInLayout) {
  const Ref<SceneObject> screen = create("screen", canvas);
  const Ref<Block> title = block(screen), button = block(screen);
  const Vec3 rest = title->object().position(), below = button->object().position();
  title->rectangle().setShift({0, -50});
  EXPECT_EQ(title->object().position(), rest + Vec3(0, -50, 0));
  title->resize({100, 80});
  EXPECT_LT(button->object().position().y, below.y) << "it has grown";
  title->resize({100, 40});
  EXPECT_EQ(button->object().position(), below);
  title->rectangle().setShift(Vec2(0));
  EXPECT_EQ(title->object().position(), rest);

  // While an element is shifted, `setPosition` sets where it is seen, and `setAnchoredPosition` where it would be
  // without the shift.
  title->rectangle().setShift({0, -50});
  title->object().setPosition({30, 20, 0});
  EXPECT_EQ(title->object().position(), Vec3(30, 20, 0));
  title->rectangle().setAnchoredPosition({30, 20});
  EXPECT_EQ(title->object().position(), Vec3(30, -30, 0));
  EXPECT_EQ(title->rectangle().anchoredPosition(), Vec2(30, 20));
}

// A damaged template can leave an element without a rectangle.
TEST_F(LayoutTest, MissingRectangleThrows) {
  const Ref<SceneObject> plain = create("plain");
  EXPECT_FALSE(plain->rectangle());
  EXPECT_THROW(plain->rectangle()->size(), NoneError);
}

TEST_F(LayoutTest, TallColumnBreaksIntoSeveral) {
  const Ref<SceneObject> screen = create("screen", canvas);
  std::vector<Ref<Block>> blocks;
  for (int i = 0; i < 20; ++i) blocks.push_back(block(screen, {200, 60}));
  for (const Ref<Block>& one : blocks) {
    EXPECT_GE(lowerLeft(one).y, -360);
    EXPECT_LE(one->rectangle().corners()[2].x, 640);
  }
  EXPECT_GT(lowerLeft(blocks[19]).x, lowerLeft(blocks[0]).x + 200);
}

TEST_F(LayoutTest, CopiesAreArrangedByTheirParent) {
  const Ref<SceneObject> column = holder<Column>({200, 300});
  const Ref<SceneObject> row = create("Item", templateRoot());
  block(row, {50, 30});
  for (int i = 0; i < 2; ++i) copy(row, column);
  EXPECT_EQ(column->child(0)->get<Rectangle>()->height(), 30);
  EXPECT_LT(column->child(1)->position().y, column->child(0)->position().y);
  EXPECT_EQ(column->child(1)->components().size(), 1u);
}

TEST_F(LayoutTest, CanvasChangeResizesElement) {
  const Ref<SceneObject> screen = create("screen");
  screen->add<Rectangle>()->setAnchor(Anchor{{0, 0}, {1, 1}});
  const Ref<SceneObject> other = create("Other canvas");
  other->add<Canvas>();
  EXPECT_EQ(screen->rectangle()->width(), 0);
  screen->setParent(other);
  EXPECT_EQ(screen->rectangle()->width(), 1280);
}
