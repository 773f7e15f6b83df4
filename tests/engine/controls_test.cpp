#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/app/app.h"
#include "engine/base/utf16.h"
#include "engine/data/template.h"
#include "engine/device/input.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/list.h"
#include "engine/ui/panel.h"
#include "engine/ui/press.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/text_input.h"
#include "engine/ui/toggle.h"

using namespace engine;

namespace {

struct Rank {
  std::string name;
};
struct RankCell : Component {
  LOCAL_COMPONENT(RankCell, Component)
  void SetData(const Rank& rank) { object().get<Text>()->setText(rank.name); }
};

struct ControlsTest : testing::Test {
  App app;
  Ref<SceneObject> canvas = create("Canvas");
  ControlsTest() { canvas->add<Canvas>(); }

  template <class T>
  Ref<T> control(const char* name, Rect area, const Ref<SceneObject>& parent = {}) {
    const Ref<SceneObject> made = create(name, parent ? parent : canvas);
    const Ref<T> added = made->add<T>();
    made->rectangle()->setAnchor(Anchor());
    made->rectangle()->setSize({area.width, area.height});
    made->setPosition(Vec3(area.center(), 0));
    return added;
  }
  void key(Key which) {
    input().feedKeyDown(which);
    input().feedKeyUp(which);
    app.frames(3);
  }
  void keyWith(Key held, Key which) {
    input().feedKeyDown(held);
    key(which);
    input().feedKeyUp(held);
    app.frame();
  }
  Ref<TextInput> focusedField(const std::string& fields) {
    const std::string text =
        R"({"name": "Field", "Rectangle": {"width": 200}, "TextInput": {"focus": true, )" + fields + "}}";
    const Ref<SceneObject> made = copy(buildObjects(text, "field", *templateRoot()), canvas);
    app.frames(2);
    return made->get<TextInput>();
  }
};

std::vector<std::string> shown(const Ref<List>& list) {
  std::vector<std::string> texts;
  for (const Ref<Text>& text : list->object().getAllInChildren<Text>(SceneObject::Search::ActiveOnly))
    texts.push_back(text->text());
  return texts;
}

}  // namespace

TEST_F(ControlsTest, ToggleGroupKeepsOneOn) {
  const Ref<ToggleGroup> group = control<Element>("Group", {-200, -100, 400, 200})->object().add<ToggleGroup>();
  std::vector<std::string> diary;
  std::vector<Ref<Toggle>> toggles;
  for (const char* name : {"A", "B", "C"}) {
    toggles.push_back(control<Toggle>(name, {-200 + 100 * float(toggles.size()), 0, 90, 60}, group->object()));
    toggles.back()->changed.add([&diary, name](bool on) { diary.push_back(name + std::string(on ? " on" : " off")); });
  }
  EXPECT_EQ(press("A"), "");
  EXPECT_EQ(press("B"), "");
  EXPECT_EQ(press("B"), "");
  EXPECT_EQ(diary, (std::vector<std::string>{"A on", "A off", "B on"}));
  EXPECT_EQ(group->chosen(), toggles[1]);
}

TEST_F(ControlsTest, SliderFollowsThePointer) {
  const Ref<Slider> slider = control<Slider>("Speed", {-100, -20, 228, 40});
  std::vector<float> released;
  slider->released.add([&released](float value) { released.push_back(value); });
  EXPECT_EQ(drag("Speed", {50, 0}), "");
  EXPECT_FLOAT_EQ(slider->value(), 0.75f);
  EXPECT_EQ(released, std::vector<float>{slider->value()});
  slider->setValue(1000);
  EXPECT_EQ(slider->value(), 1);
}

TEST_F(ControlsTest, TextFieldTakesTypedText) {
  const Ref<TextInput> field = control<TextInput>("Name", {-200, -28, 400, 56});
  *static_cast<int*>(field->info().field("limit")->at(field->self())) = 5;
  std::vector<std::string> changes, ends;
  field->changed.add([&changes](const std::string& text) { changes.push_back(text); });
  field->ended.add([&ends](const std::string& text) { ends.push_back(text); });
  EXPECT_EQ(typeText("Name", "펜"), "");
  input().feedComposing("ㄱ");
  app.frame();
  EXPECT_EQ(field->text(), "펜") << "not written yet";
  input().feedText("기사");
  app.frame();
  key(Key::Left);
  key(Key::Backspace);
  input().feedText("𠮷𠮷");
  app.frame();
  EXPECT_EQ(field->text(), "펜𠮷사") << "of the second only a half would fit";
  key(Key::Backspace);
  input().feedText("👍🏽𠮷");
  app.frame();
  EXPECT_EQ(field->text(), "펜𠮷사") << "what the font can't show isn't written";
  key(Key::Enter);
  EXPECT_TRUE(field->isFocused()) << "the next line needs no press";
  EXPECT_EQ(changes, (std::vector<std::string>{"펜", "펜기사", "펜사", "펜𠮷사", "펜사", "펜𠮷사"}));
  EXPECT_EQ(ends, std::vector<std::string>{"펜𠮷사"});
}

TEST_F(ControlsTest, TextFieldSelectsCopiesAndConfirms) {
  const Ref<TextInput> field = focusedField(R"("text": "먹물", "limit": 8)");
  ASSERT_TRUE(field->isFocused());
  keyWith(Key::Control, Key('a'));
  keyWith(Key::Control, Key('c'));
  field->type("ink");
  EXPECT_EQ(field->text(), "ink");
  keyWith(Key::Control, Key('v'));
  EXPECT_EQ(field->text(), "ink먹물");
  keyWith(Key::Shift, Key::Left);
  keyWith(Key::Control, Key('x'));
  EXPECT_EQ(screen().clipboard(), "물");
  screen().setClipboard("\r\nand far more");
  keyWith(Key::Control, Key('v'));
  EXPECT_EQ(field->text(), "ink먹 and");
  keyWith(Key::Control, Key('a'));
  field->type("paper");
  EXPECT_EQ(field->text(), "paper") << "also in a full field";

  std::vector<std::string> confirmed;
  field->confirmed.add([&](const std::string& text) { confirmed.push_back(text); });
  key(Key::Escape);
  field->focus();
  key(Key::Enter);
  EXPECT_THAT(confirmed, testing::ElementsAre("paper"));
}

TEST_F(ControlsTest, TextFieldOfSeveralLines) {
  const Ref<TextInput> field = focusedField(R"("text": "one", "lines": 4)");
  EXPECT_GT(field->rectangle().inner().height, 80);
  key(Key::Enter);
  key(Key::Enter);
  field->type("three");
  key(Key::Up);
  field->type("two");
  key(Key::Up);
  key(Key::End);
  field->type("!");
  key(Key::Down);
  key(Key::Home);
  key(Key::Backspace);
  EXPECT_EQ(field->text(), "one!two\nthree");
  int confirmed = 0;
  field->confirmed.add([&](const std::string&) { ++confirmed; });
  keyWith(Key::Control, Key::Enter);
  EXPECT_EQ(confirmed, 1);
  EXPECT_EQ(field->text(), "one!two\nthree");
}

TEST_F(ControlsTest, TabMovesThroughVisibleFields) {
  const char* names[] = {"A", "Off", "Covered", "B"};
  std::vector<Ref<TextInput>> fields;
  for (const char* name : names)
    fields.push_back(control<TextInput>(name, {-200, 200 - 80 * float(fields.size()), 400, 56}));
  fields[1]->setInteractable(false);
  control<Button>("Cover", {-200, 40, 400, 56});
  fields[0]->focus();
  key(Key::Tab);
  EXPECT_TRUE(fields[3]->isFocused());
  key(Key::Tab);
  EXPECT_TRUE(fields[0]->isFocused());
  keyWith(Key::Shift, Key::Tab);
  EXPECT_TRUE(fields[3]->isFocused());

  input().feedText("fast");
  input().feedKeyDown(Key::Tab);
  input().feedText("fingers");
  input().feedKeyUp(Key::Tab);
  app.frames(3);
  EXPECT_EQ(fields[3]->text() + " " + fields[0]->text(), "fast fingers");
}

// All events arrive before the next frame. The full stop comes without a key event, and the keys overlap, as when
// somebody types fast.
TEST_F(ControlsTest, SlowFramesKeepInputOrder) {
  const Ref<TextInput> subject = control<TextInput>("Subject", {-200, 100, 400, 56}),
                       letter = control<TextInput>("Letter", {-200, 0, 400, 56});
  const Ref<Button> more = control<Button>("More", {-200, -100, 400, 56});
  int clicks = 0;
  more->clicked.add([&clicks] { ++clicks; });
  const auto click = [](const Ref<Control>& there) {
    input().feedPointerMove(canvasPixel(Vec2(there->object().position())));
    input().feedPointerDown(canvasPixel(Vec2(there->object().position())));
    input().feedPointerUp(canvasPixel(Vec2(there->object().position())));
  };
  click(subject);
  input().feedText("Bug.");
  click(letter);
  input().feedKeyDown(Key('o'));
  input().feedText("o");
  input().feedKeyDown(Key('h'));
  input().feedText("h");
  click(more);
  input().feedKeyUp(Key('o'));
  input().feedKeyUp(Key('h'));
  click(more);
  app.frames(20);
  EXPECT_EQ(subject->text(), "Bug.");
  EXPECT_EQ(letter->text(), "oh");
  EXPECT_EQ(clicks, 2);
}

// When the focus moves during a composition, some input methods send its text afterwards, others drop it.
TEST_F(ControlsTest, CompositionStaysInItsField) {
  const Ref<TextInput> name = control<TextInput>("Name", {-200, 100, 400, 56}),
                       letter = control<TextInput>("Letter", {-200, 0, 400, 56});
  name->focus();
  for (const bool isWrittenTwice : {false, true}) {
    input().feedComposing("한글");
    app.frame();
    letter->focus();
    if (isWrittenTwice) {
      input().feedComposing("");
      input().feedText("한");  // long texts come in pieces
      input().feedText("글");
    }
    app.frame();
    input().feedComposing("한");
    input().feedText("한");
    input().feedComposing("글");
    app.frame();
    name->focus();
  }
  EXPECT_EQ(name->text() + "/" + letter->text(), "한글한글/한글한글");
}

TEST_F(ControlsTest, MouseSelectsText) {
  const Ref<TextInput> field = control<TextInput>("Name", {-200, -28, 400, 56});
  field->setText("Ada and Bea");
  ASSERT_EQ(drag("Name", {-300, 0}), "") << "from behind the last letter";
  field->type("Rowan");
  EXPECT_EQ(field->text(), "Rowan");

  field->setText("Ada");
  app.runFor(1);
  ASSERT_EQ(press("Name"), "");
  field->type("!");
  EXPECT_EQ(field->text(), "Ada!") << "one press only moves the caret";
  ASSERT_EQ(press("Name"), "");
  field->type("Bea");
  EXPECT_EQ(field->text(), "Bea") << "the second takes the word";
}

TEST_F(ControlsTest, HeldButtonClicksOnRelease) {
  const Ref<Button> button = control<Button>("Plus", {200, 100, 80, 60});
  int clicks = 0;
  button->clicked.add([&clicks] { ++clicks; });
  ASSERT_EQ(hold("Plus"), "");
  app.frames(30);
  EXPECT_EQ(clicks, 0);
  letGo();
  EXPECT_EQ(clicks, 1);
}

TEST_F(ControlsTest, ScrollViewReportsPullPastEnd) {
  const Ref<ScrollView> view = control<ScrollView>("View", {-100, -100, 200, 200});
  create("Sheet", view->object())->add<Rectangle>()->setHeight(300);
  std::string heard;
  view->pulledPastEnd.add([&] { heard += "end "; });
  ASSERT_EQ(turnWheel("View", -1), "");
  ASSERT_EQ(drag("View", {0, 30}), "");
  EXPECT_EQ(heard, "");
  ASSERT_EQ(drag("View", {0, 200}), "");
  app.runFor(1);
  EXPECT_EQ(heard, "end ");
  ASSERT_EQ(turnWheel("View", -1), "");
  view->setVertical(1);
  ASSERT_EQ(drag("View", {0, -80}), "");
  EXPECT_EQ(heard, "end end ");
}

TEST_F(ControlsTest, DropdownOpensOverEverything) {
  const Ref<Dropdown> dropdown = control<Dropdown>("Language", {-100, -300, 200, 56});
  control<Button>("Above", {-100, -230, 200, 200});
  dropdown->setOptions({"English", "한국어", "Español"});
  int heard = -1;
  dropdown->changed.add([&heard](int index) { heard = index; });
  EXPECT_EQ(press("Language"), "");
  EXPECT_NE(press("Above"), "") << "the list covers it";
  EXPECT_EQ(press("Options/Panel/Column/한국어"), "");
  EXPECT_EQ(heard, 1);
  EXPECT_EQ(dropdown->option(dropdown->selected()), "한국어");
  EXPECT_FALSE(findObject("Options"));
  EXPECT_EQ(press("Above"), "");
}

TEST_F(ControlsTest, ScrollViewMovesItsContent) {
  const Ref<ScrollView> view = control<ScrollView>("View", {-100, -100, 200, 200});
  const Ref<SceneObject> content = create("Content", Ref<SceneObject>(view->object()));
  content->add<Column>()->setSpacing(0);
  for (int i = 0; i < 6; ++i) {
    const Ref<SceneObject> row = create("Row " + std::to_string(i), content);
    row->add<Button>();
    row->rectangle()->setHeight(100);
  }
  EXPECT_EQ(view->vertical(), 1);
  std::vector<float> moves;
  view->moved.add([&moves](Vec2 position) { moves.push_back(position.y); });
  app.frame();
  EXPECT_EQ(press("Row 4"), "Canvas/View/Content/Row 4 is out of reach");
  view->setVertical(0);
  EXPECT_EQ(content->rectangle()->anchoredPosition(), Vec2(0, 400));
  EXPECT_EQ(press("Row 4"), "");
  content->rectangle()->setAnchoredPosition({0, 100});
  app.frame();
  EXPECT_EQ(moves, (std::vector<float>{0, 0.75f}));

  EXPECT_EQ(drag("Row 1", {0, -500}), "");
  EXPECT_LT(content->rectangle()->anchoredPosition().y, 0) << "dragged past its end";
  app.runFor(2);
  EXPECT_EQ(view->vertical(), 1);
  EXPECT_EQ(content->rectangle()->anchoredPosition().y, 0);
}

TEST_F(ControlsTest, RowScrollsSidewaysToItsEnd) {
  const Ref<ScrollView> view = control<ScrollView>("View", {-100, -100, 200, 200});
  view->allow(true, false);
  const Ref<SceneObject> row = create("Row", Ref<SceneObject>(view->object()));
  row->add<Row>()->setSpacing(0);
  for (int i = 0; i < 5; ++i) create(std::to_string(i), row)->add<Button>()->object().rectangle()->setWidth(100);
  ASSERT_EQ(drag("Row", {-250, 0}), "");
  app.runFor(1);
  EXPECT_EQ(press("4"), "");
}

TEST_F(ControlsTest, ScrollBarAndViewFollowEachOther) {
  const Ref<SceneObject> object = create("View", canvas);
  object->setActive(false);
  const Ref<ScrollView> view = object->add<ScrollView>();
  object->rectangle()->setAnchor(Anchor());
  object->rectangle()->setSize({200, 200});
  create("Content", object)->add<Element>();
  object->child(0)->rectangle()->setHeight(800);
  const Ref<ScrollBar> bar = control<ScrollBar>("Bar", {90, -100, 10, 200}, object);
  object->setActive(true);
  app.frame();
  EXPECT_EQ(bar->handle(), 0.25f);
  EXPECT_EQ(drag("Bar", {0, -500}), "");
  EXPECT_EQ(view->vertical(), 0);
  view->setVertical(0.3f);
  EXPECT_FLOAT_EQ(bar->value(), 0.3f);
}

TEST_F(ControlsTest, ListRejectsCellWithoutRectangle) {
  const Ref<List> list = control<List>("Ranking", {-100, -100, 200, 200});
  create("Rank", Ref<SceneObject>(list->object()));
  EXPECT_THROW(list->setRows<RankCell>(std::vector<Rank>(3)), std::logic_error);
  app.frames(2);
}

TEST_F(ControlsTest, ListCreatesOnlyVisibleCells) {
  const Ref<List> list = control<List>("Ranking", {-100, -100, 200, 200});
  const Ref<SceneObject> cell = create("Rank", Ref<SceneObject>(list->object()));
  cell->add<Text>();
  cell->add<RankCell>();
  cell->rectangle()->setHeight(88);
  std::vector<Rank> ranks;
  for (int i = 0; i < 1000; ++i) ranks.push_back({"r" + std::to_string(i)});
  list->setRows<RankCell>(ranks);
  EXPECT_EQ(shown(list), (std::vector<std::string>{"r0", "r1"}));
  list->setVertical(0);
  EXPECT_EQ(shown(list).size(), 3u);
  list->show(500);
  EXPECT_THAT(shown(list), testing::Contains("r500"));
  EXPECT_LE(list->object().getAllInChildren<RankCell>().size(), 5u) << "cells serve again";
  list->append(std::vector<Rank>{{"last"}});
  list->show(1000);
  EXPECT_THAT(shown(list), testing::Contains("last"));

  // A row whose cell can't be filled affects no other row, whether `setRows` or scrolling shows it.
  list->setVertical(1);
  list->setRows(std::vector<int>{1, 2, 3, 4, 5, 6}, [](Text& text, int number) {
    if (number == 4) throw std::runtime_error("no such rank");
    text.setText(std::to_string(number));
  });
  list->content()->setAnchoredPosition({0, 3 * list->content()->height() / 6});
  app.frames(2);
  EXPECT_THAT(shown(list), testing::Contains("5"));

  list->setRows(std::vector<int>{7}, [](Text& text, int number) { text.setText(std::to_string(number)); });
  EXPECT_EQ(shown(list), std::vector<std::string>{"7"});
}

TEST_F(ControlsTest, TextSizeIsUpdatedAtOnce) {
  const Ref<Text> text = control<Text>("Text", {0, 0, 100, 20});
  text->setText("a");
  const float one = text->preferredWidth();
  text->setText("<color=red>aa</color>");
  EXPECT_FLOAT_EQ(text->preferredWidth(), 2 * one);
  EXPECT_EQ(text->text(), "<color=red>aa</color>");
  text->setFontSize(40);
  EXPECT_FLOAT_EQ(text->preferredWidth(), 4 * one);
  text->rectangle().followContent(true, true);
  text->setText("aa aa aa aa aa aa aa aa aa aa aa aa aa aa aa aa aa aa aa aa aa aa aa aa");
  EXPECT_GT(text->rectangle().height(), 2 * 40) << "breaks into lines of readable length";
}
