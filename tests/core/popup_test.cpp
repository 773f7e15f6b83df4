/*
 * Drives message boxes the way a player does, with the back key, Enter, Space and button presses,
 * and checks which callbacks run and in what order. The factories of PopupMessage and
 * PopupMessageGM open the boxes, and their callbacks append a word to one shared string, so a
 * single comparison shows order, number and absence of answers. Closing a box takes time, which is
 * why the tests run the app on between two inputs. Later tests cover pausing, scene changes,
 * prices, the memory for the day, and popups that are no message boxes.
 */
#include "core/ui/popup.h"
#include "app/game_end.h"
#include "core/base/setting_manager.h"
#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "core/ui/popup_message_gm.h"
#include "core/ui/prefer_no.h"
#include "data/player/message_data.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_data.h"
#include "data/tables/mod_script.h"
#include "engine/base/date.h"
#include "engine/device/input.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/press.h"
#include "engine/ui/text.h"
#include "engine/ui/text_input.h"
#include "engine/ui/toggle.h"
#include "game_test.h"
#include "lobby/mail/open_mail.h"

using namespace engine;

namespace {

struct PopupTest : GameTest {
  std::string answers;
  const GameObject canvas = create("PopCanvas");

  PopupTest() {
    canvas->add<Canvas>();
    Lang::Instance()->init();
  }
  // The test about the day installs a clock that refers to one of its local variables. It has to
  // be removed before anything asks for the time again.
  ~PopupTest() override { setWallClock({}); }

  // The space after each word makes repeated answers visible: "yes yes " means two calls. The
  // action holds a pointer to the fixture, so it must not run after the test.
  PopupPanel::Action say(const std::string& answer) {
    return [this, answer] { answers += answer + " "; };
  }
  // True means that some popup took the key, even one that is already closing. It becomes false
  // when none is left.
  bool pressBack() { return PopupManager::Instance()->ClosePopup(); }
};

}  // namespace

TEST_F(PopupTest, BackKeyClosesLatestBox) {
  PopupMessage::MSG({}, "", "first", true, say("ok"));
  PopupMessage::QUESTION({}, "", "second", "", true, say("yes"), say("no"));
  PopupMessage::MSG_INPUT({}, "", "third", "", true, [this](const std::string&) { answers += "typed "; });
  EXPECT_TRUE(pressBack());
  EXPECT_TRUE(pressBack()) << "still the same, which disappears";
  EXPECT_EQ(answers, "");
  // Until the closing box is gone it still takes the back key, so the time has to pass before the
  // question below can get it.
  app->runFor(0.3f);
  EXPECT_TRUE(pressBack());
  // The back key counts as a no for a question and, further below, as an ok for a plain message.
  // The input box called nothing at all.
  EXPECT_EQ(answers, "no ");
  app->runFor(0.3f);
  EXPECT_TRUE(pressBack());
  app->runFor(0.3f);
  EXPECT_EQ(answers, "no ok ");
  EXPECT_FALSE(pressBack());
  // The boxes must be destroyed and not merely hidden, or they would still be children of the
  // canvas.
  EXPECT_EQ(canvas->childCount(), 0);
}

// The order of closing follows what lies on top, not what was opened last. The box of the top
// parent is made before the one beside it and still goes first, and the popup activated last goes
// last.
TEST_F(PopupTest, BackKeyClosesTopmostBox) {
  const GameObject below = create("Below", canvas);
  below->setActive(false);
  // A popup with a CloseAction isn't hidden by itself, so the action has to deactivate the object.
  below->add<Popup>()->CloseAction = [=, this] {
    answers += "below ";
    below->setActive(false);
  };
  PopupMessage::MSG_TOP_PARENT("", "on top", true, say("top"));
  PopupMessage::MSG({}, "", "beside it", true, say("beside"));
  below->setActive(true);  // as after a late reply
  for (int i = 0; i < 3; ++i) {
    EXPECT_TRUE(pressBack());
    app->runFor(0.3f);
  }
  EXPECT_EQ(answers, "top beside below ");
}

TEST_F(PopupTest, EnterPressesBrightButtonOfTopmostBox) {
  // The key is held for 0.3 s and then released for 0.3 s, so that the answered box is gone before
  // the next stroke.
  const auto strike = [this](Key key) {
    input().feedKeyDown(key);
    app->runFor(0.3f);
    input().feedKeyUp(key);
    app->runFor(0.3f);
  };
  PopupMessage::MSG({}, "", "first", true, say("ok"));
  PopupMessage::QUESTION({}, "", "second", "", true, say("yes"), say("no"));
  // With preferNo the bright button is the one for no, so the key answers "kept" here, whereas the
  // ordinary question below it answers "yes".
  preferNo(PopupMessage::QUESTION({}, "", "third", "", true, say("lost"), say("kept")));
  app->runFor(0.3f);
  strike(Key::Space);
  EXPECT_EQ(answers, "kept ");
  strike(Key::Enter);
  strike(Key::Enter);
  EXPECT_EQ(answers, "kept yes ok ");
}

TEST_F(PopupTest, DoublePressOfEnterDoesNotAnswerNextQuestion) {
  // Press and release are both fed before the app runs on, so the argument is the time between two
  // strokes.
  const auto strike = [this](float seconds) {
    input().feedKeyDown(Key::Enter);
    input().feedKeyUp(Key::Enter);
    app->runFor(seconds);
  };
  // The answer to the first box opens a question about spending gold, just where a second stroke
  // would hit it.
  PopupMessage::MSG({}, "", "start", true,
                    [this] { PopupMessage::QUESTION({}, "", "For 500 gold?", "", true, say("paid")); });
  app->runFor(0.3f);
  // The second Enter comes 0.15 s after the first and must not pay. The third comes 0.3 s after
  // the second and does.
  strike(0.15f);
  strike(0.3f);
  EXPECT_EQ(answers, "");
  strike(0.3f);
  EXPECT_EQ(answers, "paid ") << "whoever presses on and on gets on";
}

TEST_F(PopupTest, EnterPressesOnlyBrightButtonInFront) {
  // No message box is opened in this test, so the manager is requested explicitly before the first
  // key.
  PopupManager::Instance();
  // The style decides whether Enter finds the button: "next" is pressed, "button" and "spend" are
  // not. Different x positions keep the buttons from covering each other.
  const auto button = [this](const GameObject& parent, const char* name, const char* style, float x) {
    const Ref<Button> made = create(name, parent)->add<Button>();
    made->rectangle().setAnchor(Anchor{{0.5f, 0.5f}, {0.5f, 0.5f}});
    made->rectangle().setAnchoredPosition({x, 300});
    made->setStyle(style);
    made->clicked.add([this, name] { answers += std::string(name) + " "; });
    return made;
  };
  // Clears the answers first and returns a copy, so each result belongs to one stroke, and two
  // calls can be joined with + in whichever order they are evaluated.
  const auto pressedByEnter = [this](Key key = Key::Enter) {
    answers.clear();
    input().feedKeyDown(key);
    app->runFor(0.3f);
    input().feedKeyUp(key);
    app->runFor(0.3f);
    return answers;
  };
  button(canvas, "plain", "button", -300);
  button(canvas, "buy", "spend", -150);
  EXPECT_EQ(pressedByEnter(), "");
  button(canvas, "battle", "next", 0);
  EXPECT_EQ(pressedByEnter(), "battle ");
  EXPECT_EQ(pressedByEnter(Key::Space), "") << "somebody may write, and has left the field";
  input().feedPointerDown({1, 1});
  EXPECT_EQ(pressedByEnter(), "") << "the mouse drags something";
  input().feedPointerUp({1, 1});
  const Ref<Button> second = button(canvas, "join", "next", 150);
  EXPECT_EQ(pressedByEnter(), "") << "which of the two?";
  // A disabled button doesn't compete, so the choice is clear again.
  second->setInteractable(false);
  EXPECT_EQ(pressedByEnter(), "battle ");
  const GameObject panel = create("Panel", canvas);
  panel->add<Popup>();
  EXPECT_EQ(pressedByEnter(), "") << "the key is for the popup, though it covers nothing";
  // This button is made after the panel and is its sibling. Enter reaches it in spite of the
  // popup, but Space doesn't, because that key works only within a popup.
  const Ref<Button> beside = button(canvas, "go on", "next", 450);
  EXPECT_EQ(pressedByEnter() + pressedByEnter(Key::Space), "go on ") << "it isn't in the popup";
  // With this button gone, the keys belong to the panel again.
  destroy(beside->object());
  button(panel, "take", "next", 300);
  EXPECT_EQ(pressedByEnter(), "take ");
  EXPECT_EQ(pressedByEnter(Key::Space), "take ");
  // With a text field in the popup, just one of the two keys still presses the button.
  create("Field", panel)->add<TextInput>();
  EXPECT_EQ(pressedByEnter() + pressedByEnter(Key::Space), "take ") << "half a line would be sent";

  const GameObject lesson = create("Lesson", canvas);
  lesson->add<Popup>();
  // EnterKey lets a button without the bright style take the key, but only while no bright button
  // is shown in the popup.
  button(lesson, "outside", "button", 0)->object().add<EnterKey>();
  const Ref<Button> learn = button(lesson, "learn", "next", 150);
  learn->setInteractable(false);
  EXPECT_EQ(pressedByEnter(), "") << "it isn't left because nothing can be done there";
  // Hiding differs from disabling: a disabled bright button still holds the key back, a hidden one
  // leaves it to the button with EnterKey.
  learn->object().setActive(false);
  EXPECT_EQ(pressedByEnter(), "outside ");
}

TEST_F(PopupTest, KeyboardFocusReturnsAfterBox) {
  const Ref<TextInput> field = create("Field", canvas)->add<TextInput>();
  field->confirmed.add([this](const std::string& text) {
    // The ok of the first box opens the second, so the focus must wait for the whole chain and not
    // only for the first box.
    PopupMessage::MSG({}, "", "refused", true, [] { PopupMessage::MSG({}, "", "and why"); });
    answers += text + " ";
  });
  field->setText("a");
  field->focus();
  // The first Enter confirms the field, the second closes "refused", the third closes "and why".
  // If the field kept the focus meanwhile, "a " would be added again.
  for (int i = 0; i < 3; ++i) {
    EXPECT_EQ(field->isFocused(), i == 0);
    input().feedKeyDown(Key::Enter);
    input().feedKeyUp(Key::Enter);
    app->runFor(0.5f);
  }
  EXPECT_TRUE(field->isFocused());
  EXPECT_EQ(answers, "a ") << "the boxes had the keys for themselves";
}

TEST_F(PopupTest, AnswerCountsOnce) {
  const Ref<PopupMessage> box = PopupMessage::QUESTION({}, "", "line 1", "line 2", true, say("yes"), say("no"));
  app->frame();
  EXPECT_EQ(box->Title->text(), "Notice");
  EXPECT_EQ(box->Desc->text(), "line 1\nline 2");
  EXPECT_EQ(press("YesButton"), "");
  // The box is still there while it closes and its buttons can still be pressed, but neither a
  // second yes nor a no may be counted.
  EXPECT_EQ(press("YesButton"), "");
  EXPECT_EQ(press("NoButton"), "");
  app->runFor(0.3f);
  EXPECT_EQ(answers, "yes ");
  // A reference turns false as soon as its object is destroyed, so this shows that the box is
  // gone.
  EXPECT_FALSE(box);
}

TEST_F(PopupTest, BoxesWorkWhilePaused) {
  // Game time stands still from here on, so the boxes must not depend on it for opening or
  // closing. The test counts frames instead of seconds.
  setTimeScale(0);
  PopupMessage::MSG({}, "", "paused", true, say("ok"));
  PopupMessageGM::SHOW({}, "title", "text", true, say("read"), false);
  app->frames(10);
  EXPECT_EQ(press("RewardButton"), "");
  app->frames(10);
  EXPECT_EQ(press("OkButton"), "");
  app->frames(10);
  EXPECT_EQ(answers, "read ok ");
  EXPECT_EQ(canvas->childCount(), 0);
}

TEST_F(PopupTest, ModalBoxCoversWhatIsBehind) {
  const GameObject behind = create("Behind", canvas);
  behind->add<Button>();
  // The button sits in a corner, where the box itself doesn't cover it. Only the modal cover can
  // block it.
  behind->rectangle()->setAnchor(Anchor{{0, 0}, {0, 0}});
  PopupMessage::MSG({}, "", "not modal", false);
  EXPECT_EQ(press("Behind"), "");
  // The argument for modal is left out here, and the button behind is blocked, so a box is modal
  // by default.
  PopupMessage::MSG({}, "", "modal");
  EXPECT_NE(press("Behind"), "");
}

TEST_F(PopupTest, BoxWithoutCanvasCreatesOne) {
  // Takes away the canvas of the fixture, so the factories have to provide their own.
  destroy(canvas);
  const Ref<PopupMessage> boxes[] = {PopupMessage::MSG({}, "", "text", true, say("ok")),
                                     PopupMessage::MSG_WARNING({}, "text", true, say("warned"))};
  ASSERT_TRUE(loadScene("Gallery"));
  app->frame();
  // The later box lies on top and is answered first. Both have an OkButton, so the button is
  // passed as an object and not by its name.
  for (const Ref<PopupMessage>& box : {boxes[1], boxes[0]}) {
    EXPECT_EQ(press(box->OkButton->object()), "") << "it survives the scene";
    app->runFor(0.3f);
  }
  EXPECT_EQ(answers, "warned ok ");
  EXPECT_FALSE(findObject("TopParent")) << "the canvases went with the boxes";
}

TEST_F(PopupTest, YesCanBeRememberedForTheDay) {
  // The clock reads this variable by reference, so assigning to it moves the time for the whole
  // program.
  Date now(2026, 12, 18, 23, 50, 0);
  setWallClock([&now] { return now; });
  const auto ask = [this] {
    return PopupMessage::QUESTION_TODAY({}, "leave", "", "Really?", "", true, say("yes"), say("no"));
  };
  const auto answer = [this](const char* button, bool forToday) {
    EXPECT_EQ(forToday ? press("TodayWatch") : "", "");
    EXPECT_EQ(press(button), "");
    app->runFor(0.3f);
  };
  // The answer below needs an open box, so the test stops here if there is none.
  ASSERT_TRUE(ask());
  answer("YesButton", false);
  ASSERT_TRUE(ask()) << "it wasn't asked to be silent";
  answer("NoButton", true);
  ASSERT_TRUE(ask()) << "a no never turns into a yes";
  answer("YesButton", true);
  EXPECT_FALSE(ask());
  // The fourth yes has no press behind it. It comes from the last call, which opened no box and
  // gave the remembered answer at once.
  EXPECT_EQ(answers, "yes no yes yes ");
  // Only ten minutes have passed since 23:50, so the calendar day counts and not a span of 24
  // hours.
  now = Date(2026, 12, 19, 0, 0, 0);
  EXPECT_TRUE(ask()) << "a new day";
}

TEST_F(PopupTest, YesIsDisabledIfPriceIsTooHigh) {
  UserData::Instance()->Gold = 500;
  UserData::Instance()->Chip = 3;
  // One more than the 500 in stock disables the yes and turns the price red. A price of exactly
  // 500 can be paid.
  const Ref<PopupMessage> dear = PopupMessage::RESOURCE_GOLD(501, {}, "Buy?", "", true, say("bought"));
  EXPECT_NE(press("YesButton"), "");
  EXPECT_EQ(dear->ResourcePrice[PopupMessage::gold]->text(), "501");
  EXPECT_EQ(dear->ResourcePrice[PopupMessage::gold]->color(), Color::rgb(0xFF0000));
  EXPECT_EQ(press("NoButton"), "");
  app->runFor(0.3f);
  PopupMessage::RESOURCE_GOLD(500, {}, "Buy?", "", true, say("bought"));
  EXPECT_EQ(press("YesButton"), "");
  EXPECT_EQ(answers, "bought ");

  // Shows the resource rows as a mask, "x" for a visible one, followed by the text. With 500 gold
  // and 3 chips, 600 and 4 are both too much, which gives "xx--". A price of 0 is never lacking.
  const auto lacks = [](int gold, int chip) {
    const Ref<PopupMessage> box = PopupMessage::NOT_ENOUGH_GOLD_CHIP(gold, chip);
    std::string rows;
    for (const GameObject& row : box->Resource) rows += row->active() ? "x" : "-";
    return rows + " " + box->Desc->text();
  };
  EXPECT_EQ(lacks(600, 0), "x--- You don't have enough gold.");
  EXPECT_EQ(lacks(0, 4), "-x-- You don't have enough chips.");
  EXPECT_EQ(lacks(600, 4), "xx-- You don't have enough gold or chips.");
  EXPECT_EQ(lacks(0, 0), "---- ");
}

TEST_F(PopupTest, InputBoxReturnsText) {
  // The button is pressed by its object name further below, so the new label doesn't matter for
  // that.
  PopupMessage::MSG_INPUT({}, "Name", "How shall we call you?", "Your name", true, [this](const std::string& name) {
    answers = name;
  })->setLabel("Done", "Later");
  app->frame();
  EXPECT_EQ(typeText("InputField", "Maren"), "");
  EXPECT_EQ(press("YesButton"), "");
  EXPECT_EQ(answers, "Maren");
}

TEST_F(PopupTest, OperatorMessageKeepsLines) {
  // Both kinds of line break separate lines, and no carriage return may remain in the text. The
  // empty line becomes a text of its own.
  const Ref<PopupMessageGM> box = PopupMessageGM::SHOW(
      {}, "Repairs", "Dear players,\r\nwe repair the binding.\n\nSee you soon!", true, say("read"), false);
  std::vector<std::string> lines;
  for (const Ref<Text>& line : box->ScrollContent->getAllInChildren<Text>(SceneObject::Search::ActiveOnly)) {
    lines.push_back(line->text());
    EXPECT_GT(line->rectangle().height(), 10) << "an empty line keeps its place";
  }
  EXPECT_EQ(lines, (std::vector<std::string>{"Dear players,", "we repair the binding.", "", "See you soon!"}));
  EXPECT_NE(press("Back"), "");
  app->runFor(0.3f);
  EXPECT_TRUE(box) << "a touch beside it doesn't close this one";
  // The back key does close this box, and it counts as read.
  EXPECT_TRUE(pressBack());
  EXPECT_EQ(answers, "read ");
}

TEST_F(PopupTest, MailListsAttachments) {
  UIDataManager::Instance()->Init();
  MessageData mail;
  mail.chip = 30;
  mail.normal_mod_count = 5;   // without an id
  mail.rare_mod_id = 9999999;  // from a later version
  mail.rare_mod_count = 1;
  mail.legendary_mod_id = 301;
  mail.legendary_mod_count = 2;
  const Ref<PopupMessageGM> box = openMail(mail, say("taken"), true);
  std::vector<std::string> rows;
  for (const Ref<Text>& row : box->ResourcesGroup->getAllInChildren<Text>(SceneObject::Search::ActiveOnly))
    rows.push_back(row->text());
  // The 30 chips make the first row. The 5 mods without an id make none, the unknown id gets a
  // general name, and 301 is shown with its own name. The no-break space keeps the x and the
  // number on one line.
  EXPECT_EQ(rows, (std::vector<std::string>{"Chips\nx\u00A030", "Mod x\u00A01",
                                            ModScript::GET(301)->GetNameWithColor() + " x\u00A0" + "2"}));
  EXPECT_EQ(press("Back"), "");
  app->runFor(0.3f);
  EXPECT_FALSE(box);
  EXPECT_EQ(answers, "") << "it stays in the mailbox";
}

TEST_F(PopupTest, ClosingHidesPopupOrCallsAction) {
  const GameObject plain = create("Plain");
  const Ref<Popup> popup = plain->add<Popup>();
  // The popup stands outside any canvas and is no message box, yet the manager finds it. Once
  // inactive, it no longer takes the key.
  EXPECT_TRUE(pressBack());
  EXPECT_FALSE(plain->active()) << "without any action it is hidden";
  EXPECT_FALSE(pressBack());
  plain->setActive(true);
  popup->CloseAction = say("closed");
  EXPECT_TRUE(pressBack());
  EXPECT_EQ(answers, "closed ");
  // With an action set, the popup stays visible unless the action hides it.
  EXPECT_TRUE(plain->active());
}
