// Base class for tests of the editors, which work on copies of the content's files.
#pragma once

#include "engine/device/input.h"
#include "engine/scene/world.h"
#include "engine/ui/press.h"
#include "game_test.h"
#include "tour/editor_driver.h"

class ToolTest : public GameTest {
 protected:
  void TearDown() override { EXPECT_EQ(log.all(), ""); }

  void open(const std::string& scene) {
    // A failed ASSERT leaves only this method; the calling test goes on.
    ASSERT_TRUE(engine::loadScene(scene));
    app->frames(3);
  }
  void go(const std::string& path) {
    // press returns why it failed, and an empty text on success.
    EXPECT_EQ(engine::press(path), "");
    app->frames(3);
  }
  void key(engine::Key pressed) {
    engine::input().feedKeyDown(pressed);
    engine::input().feedKeyUp(pressed);
    app->frames(3);
  }
  // Control stays down until the letter's own three frames are over; released earlier, it wouldn't
  // be held while the editor handles the letter.
  void control(char letter) {
    engine::input().feedKeyDown(engine::Key::Control);
    key(engine::Key(letter));
    engine::input().feedKeyUp(engine::Key::Control);
    app->frames(2);
  }

  ScratchContent scratch;
};
