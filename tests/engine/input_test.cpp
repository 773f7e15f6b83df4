#include "engine/device/input.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Input, ShortTapIsSeenInTwoFrames) {
  Input input;
  input.feedPointerDown({100, 40});
  input.feedPointerUp({110, 40});
  input.nextFrame();
  EXPECT_TRUE(input.pointerWentDown() && input.pointerHeld() && !input.pointerWentUp());
  EXPECT_EQ(input.pointer(), Vec2(100, 40));
  input.nextFrame();
  EXPECT_TRUE(!input.pointerWentDown() && !input.pointerHeld() && input.pointerWentUp());
  EXPECT_EQ(input.pointer(), Vec2(110, 40));
  input.nextFrame();
  EXPECT_FALSE(input.pointerWentUp());
}

TEST(Input, CloseRequestDoesntWait) {
  Input input;
  for (int press = 0; press < 3; ++press) {
    input.feedPointerDown({100, 40});
    input.feedPointerUp({100, 40});
  }
  input.feedClose();
  input.nextFrame();
  EXPECT_TRUE(input.closeRequested() && input.pointerWentDown());
}

TEST(Input, FastTypingKeepsOrder) {
  Input input;
  input.feedText("a");
  for (const Key key : {Key::Home, Key::Delete, Key::Delete}) input.feedKeyDown(key);
  input.feedText("b");
  std::string course;
  for (int frame = 0; frame < 5; ++frame) {
    input.nextFrame();
    course += input.typed() + (input.pressed(Key::Home) ? "<" : "") + (input.pressed(Key::Delete) ? "x" : "") + "|";
  }
  EXPECT_EQ(course, "a<|x|x|b||");
}

TEST(Input, KeyRepeatEndsWithRelease) {
  Input input;
  input.feedKeyRepeat(Key::Enter);  // Enter went down together with Alt, which the screen handled itself
  input.feedKeyDown(Key::Backspace);
  int pressed = 0;
  for (int frame = 0; frame < 3; ++frame) {
    input.nextFrame();
    pressed += input.pressed(Key::Backspace);
    EXPECT_FALSE(input.pressed(Key::Enter));
    for (int i = 0; i < 4; ++i) input.feedKeyRepeat(Key::Backspace);
  }
  input.feedKeyUp(Key::Backspace);
  while (!input.released(Key::Backspace)) {
    input.nextFrame();
    pressed += input.pressed(Key::Backspace);
  }
  EXPECT_EQ(pressed, 4);
}

// An input method passes on a key before it sends the text whose composition the key has ended.
TEST(Input, ComposedTextPrecedesItsKey) {
  for (const bool endsFirst : {false, true}) {  // some input methods end the composition before they send its text
    Input input;
    input.feedComposing("글");
    input.nextFrame();
    input.feedKeyDown(Key::Space);
    input.feedText(" ");
    input.feedKeyDown(Key::Enter);
    if (endsFirst) input.feedComposing("");
    input.feedText("글");
    input.feedComposing("");
    input.nextFrame();
    EXPECT_EQ(input.typed(), "글 ");
    EXPECT_TRUE(input.pressed(Key::Enter) && input.composing().empty());
  }
}

TEST(Input, EventsLastForOneFrame) {
  Input input;
  input.feedKeyDown(Key::Control);
  input.feedKeyDown(Key('s'));
  input.feedText("잉");
  input.feedText("크");
  input.feedWheel(1);
  input.feedKeyUp(Key('s'));
  input.nextFrame();
  EXPECT_TRUE(input.held(Key::Control) && input.pressed(Key('s')) && !input.released(Key('s')));
  EXPECT_EQ(input.typed(), "잉크");
  EXPECT_EQ(input.wheel(), 1);
  input.nextFrame();
  EXPECT_TRUE(input.held(Key::Control) && !input.held(Key('s')) && input.released(Key('s')));
  EXPECT_EQ(input.typed(), "");
  EXPECT_EQ(input.wheel(), 0);
}

TEST(Input, ModifierIsHeldUntilItsKeyIsHandled) {
  Input input;
  input.feedKeyDown(Key::Control);
  input.nextFrame();
  input.feedKeyDown(Key('s'));
  input.feedKeyUp(Key::Control);
  input.feedKeyUp(Key('s'));
  input.nextFrame();
  EXPECT_TRUE(input.held(Key::Control) && input.pressed(Key('s')));
  input.nextFrame();
  EXPECT_FALSE(input.held(Key::Control) || input.held(Key('s')));
}
