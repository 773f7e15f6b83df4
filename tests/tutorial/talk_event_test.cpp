/*
 * Types lines into a copy of the TalkEvent panel and checks how they appear, break into rows, are
 * completed or cut off, and which speaker is lit and named. say starts a line and returns at once;
 * stepsOf also runs the app until the typing ends and collects the texts on the way. The panel
 * stays the same within a test, so a later line also meets the state that an earlier one has left.
 */
#include "tutorial/talk_event.h"

#include "engine/data/packages.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game_test.h"
#include "tutorial/text_typer.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

struct TalkEventTest : GameTest {
  TalkEventTest() {
    // Comes before Load, which is to find the panel in these folders.
    addContentFolders();
    box = copy(Resources::Load<SceneObject>("TalkEvent"))->get<TalkEvent>();
    box->SetKind(TalkEvent::TUTORIAL);
  }
  void say(const std::string& line, TalkEvent::DESCRIPTION_TYPE type = TalkEvent::NONE) {
    box->StartTalk("maren", "0", 0, 0, "Maren", "", type, line);
  }
  // Returns each text that the panel shows while a line is typed.
  std::vector<std::string> stepsOf(const std::string& line, TalkEvent::DESCRIPTION_TYPE type = TalkEvent::NONE) {
    say(line, type);
    std::vector<std::string> steps;
    // The condition also does the collecting. A text can stay for several frames and is noted
    // once; it is noted before the end of typing is checked, so the complete line is in the list
    // too.
    EXPECT_TRUE(app->runUntil([&] {
      const std::string& shown = box->ChatTxt->text();
      if (!shown.empty() && (steps.empty() || steps.back() != shown)) steps.push_back(shown);
      return !box->isTyping();
    }));
    return steps;
  }
  Ref<TalkEvent> box;
};

TEST_F(TalkEventTest, LineIsTypedByLetterWithWholeTags) {
  using Steps = std::vector<std::string>;
  // The tag appears whole and already closed together with the letter before it. The é and 한 take
  // two and three bytes in UTF-8, yet each is a single step.
  EXPECT_EQ(stepsOf("a<color=red>é한</color>"),
            (Steps{"a<color=red></color>", "a<color=red>é</color>", "a<color=red>é한</color>"}));
  // A "<" that opens no tag is typed like a letter.
  EXPECT_EQ(stepsOf("1<2"), (Steps{"1", "1<", "1<2"}));
  EXPECT_EQ(stepsOf("Hm", TalkEvent::SYSTEM).back(), "[Hm]");
  EXPECT_EQ(stepsOf(""), Steps{});
  EXPECT_EQ(log.all(), "");
}

TEST_F(TalkEventTest, WordsDoNotMoveBetweenRows) {
  const std::string word(20, 'm');  // two of them don't fit into one row
  // The break is put after the space before the second word is typed, so no word begins in one row
  // and jumps to the next.
  EXPECT_EQ(stepsOf("Oh\n" + word + " " + word).back(), "Oh\n" + word + " \n" + word);
  // Forty letters without a space have to be broken inside the word, once.
  EXPECT_EQ(std::ranges::count(stepsOf(word + word).back(), '\n'), 1);
}

TEST_F(TalkEventTest, LineCanBeCompletedOrEndsWhenHidden) {
  const std::string line = "The rest of this comes at once.";
  const auto startTyping = [&] {
    say(line);
    ASSERT_TRUE(app->runUntil([this] { return !box->ChatTxt->text().empty(); }));
  };
  startTyping();
  box->textTyper->SetFullText();
  app->runFor(0.15f);
  EXPECT_EQ(box->ChatTxt->text(), line);
  EXPECT_TRUE(box->ArrowDirectionObject->active());

  // The rest can also be requested before the first letter appears.
  say(line);
  ASSERT_TRUE(app->runUntil([this] { return box->textTyper->isTyping; }));
  box->textTyper->SetFullText();
  ASSERT_TRUE(app->runUntil([this] { return !box->ChatTxt->text().empty(); }));
  EXPECT_EQ(box->ChatTxt->text(), line);

  startTyping();
  EXPECT_EQ(box->ChatTxt->text(), "T");
  // Typing is noted in three places, and hiding the panel has to end it in each.
  box->object().setActive(false);
  EXPECT_FALSE(box->isTyping() || box->textTyper->isTyping || TutorialManager::Instance()->isTextTyping);
}

TEST_F(TalkEventTest, SpeakerIsBrightAndNamed) {
  struct Case {
    std::string left, right;
    int leftDim, rightDim;
    std::string named;
  };
  // "0" is nobody. "1" and "2" have no figure but can be named, as "1" beside "0" shows. With "1"
  // and "tobin" both bright, the right one is named.
  const Case cases[] = {
      {"maren", "tobin", 0, 1, "L"}, {"maren", "tobin", 1, 0, "R"}, {"0", "tobin", 0, 0, "R"}, {"1", "0", 0, 0, "L"},
      {"1", "tobin", 0, 0, "R"},     {"maren", "2", 1, 0, "R"},     {"0", "0", 0, 0, ""},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.left + " and " + c.right);
    box->StartTalk(c.left, c.right, c.leftDim, c.rightDim, "L", "R", TalkEvent::GENERAL, "Hi");
    app->runFor(2);
    // Joined, the names also show one too many: both sides together would give "LR".
    EXPECT_EQ(box->leftNameTxt->text() + box->rightNameTxt->text(), c.named);
    EXPECT_EQ(box->Char_left->object().active(), c.left == "maren");
    EXPECT_EQ(box->Char_right->object().active(), c.right == "tobin");
    EXPECT_EQ(box->image_left->color().r, c.leftDim ? 0.25f : 1);
  }
}

TEST_F(TalkEventTest, NewLineReopensClosingPanel) {
  stepsOf("Bye");
  box->Deactive();
  // The closing is still under way here. The new line has to stop it and restore the full alpha,
  // or the panel would vanish with the line.
  app->runFor(0.3f);
  EXPECT_EQ(stepsOf("Wait").back(), "Wait");
  EXPECT_EQ(box->Char_left->alpha, 1);
  box->Deactive();
  app->runFor(0.6f);
  EXPECT_FALSE(box->object().active());
}
