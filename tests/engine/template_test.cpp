#include "engine/data/template.h"

#include <gtest/gtest.h>

#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/scene/binding.h"
#include "engine/scene/world.h"

using namespace engine;

namespace {

struct Sign : Component {
  LOCAL_COMPONENT(Sign, Component)
  std::string text;
  Bindings click;
  FIELDS(text, click)
};

struct Board : Component {
  LOCAL_COMPONENT(Board, Component)
  Ref<Sign> title;
  Ref<SceneObject> closeButton;
  std::vector<Ref<Sign>> rows;
  OrderedMap<std::string, Ref<Sign>> signs;
  std::array<Ref<Sign>, 1> firstRow;
  Ref<Sign> spare;
  int width = 1;
  int closed = 0;
  FIELDS(title, closeButton, rows, signs, firstRow, spare, width)

  void OnClickClose(int how) { closed = how; }
  OPERATIONS(OnClickClose)
};

struct TemplateTest : testing::Test {
  App app;
  std::vector<std::string> lines;
  int listener =
      addLogListener([this](std::string_view text, std::string_view, LogLevel) { lines.emplace_back(text); });
  ~TemplateTest() override { removeLogListener(listener); }
};

constexpr const char* boardFile = R"json({
  "name": "Board", "active": false,
  "Board": { "width": 3, "rows": "List/*", "firstRow": "List/*", "spare": null,
             "signs": { "first": "List/a", "second": "List/b", "top": "Title" } },
  "children": [
    { "name": "Title", "position": [1, 2, 3], "Sign": { "text": "Hello" } },
    { "name": "List", "children": [ { "name": "a", "Sign": {} }, { "name": "b", "Sign": {} }, { "name": "gap" } ] },
    { "name": "closeButton", "tag": "x", "rotation": [0, 90, 0],
      "Sign": [ { "click": "Board.OnClickClose(7)" }, { "text": "second" } ] } ]
})json";

}  // namespace

TEST_F(TemplateTest, WiresFieldsReferencesAndClicks) {
  const Ref<SceneObject> source = buildObjects(boardFile, "board", *templateRoot());
  ASSERT_TRUE(source);
  EXPECT_EQ(lines, std::vector<std::string>());
  const Ref<SceneObject> made = copy(source);
  made->setActive(true);
  const Ref<Board> board = made->get<Board>();
  EXPECT_EQ(board->width, 3);
  EXPECT_EQ(board->title, made->find("Title")->get<Sign>());
  EXPECT_EQ(board->title->text, "Hello");
  EXPECT_EQ(board->closeButton, made->find("closeButton"));
  ASSERT_EQ(board->rows.size(), 2u);
  EXPECT_EQ(board->rows[1]->object().name, "b");
  EXPECT_EQ(board->firstRow[0], board->rows[0]);
  EXPECT_FALSE(board->spare) << "an array takes no more than it has room for";
  EXPECT_EQ(board->signs.at("first"), board->rows[0]);
  EXPECT_EQ(board->signs.at("top"), board->title);
  EXPECT_TRUE(nearlyEqual(board->closeButton->forward(), axis::right));
  callAll(board->closeButton->get<Sign>()->click);
  EXPECT_EQ(board->closed, 7);
}

TEST_F(TemplateTest, FaultsAreLoggedAndTheRestIsBuilt) {
  const Ref<SceneObject> made = buildObjects(R"({
    "name": "Top", "colour": 1, "Nonsense": {}, "Sign": { "text": "ok", "size": 3, "click": "Nobody.home" },
    "Board": { "width": "wide", "title": "Missing", "rows": [], "closeButton": null, "spare": null },
    "children": [ 5, { "name": "Below", "use": "no/such/template" } ] })",
                                             "broken", *templateRoot());
  ASSERT_TRUE(made);
  EXPECT_EQ(made->get<Sign>()->text, "ok");
  EXPECT_TRUE(made->find("Below"));
  const std::vector<std::string> expected = {
      "Top.colour: objects have no such thing",
      "Top.Nonsense: there is no component class of that name",
      "Top.(anonymous namespace)::Sign.size: there is no such field",
      "Top.(anonymous namespace)::Board.width: not a number",
      "Top: a child that is no object",
      "there is no template no/such/template",
      "Top: nothing here has an operation Nobody.home",
      "Top.(anonymous namespace)::Board: nothing fitting at Missing",
  };
  EXPECT_EQ(lines, expected);
  lines.clear();
  EXPECT_TRUE(buildObjects(R"({ "Board": { "title": null, "spare": null } })", "lacking", *templateRoot()));
  EXPECT_FALSE(buildObjects("{ \"name\": ", "cut off", *templateRoot()));
  ASSERT_EQ(lines.size(), 2u);
  EXPECT_EQ(lines[0], "nothing found for (anonymous namespace)::Board.closeButton");
}
