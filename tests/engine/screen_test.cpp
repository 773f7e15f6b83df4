#include "engine/draw/screen.h"

#include "engine/device/input.h"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

using namespace engine;

TEST(Screen, PictureFitsWindowsOfAnyShape) {
  struct Case {
    int width, height;
    PixelRect area;
  };
  for (const Case& c : {Case{1280, 720, {0, 0, 1280, 720}}, Case{1560, 720, {0, 0, 1560, 720}},
                        Case{2000, 720, {220, 0, 1780, 720}}, Case{1280, 1000, {0, 140, 1280, 860}}})
    EXPECT_EQ(pictureArea(c.width, c.height), c.area) << c.width << " × " << c.height;
}

TEST(Screen, UnitsAndPixelsConvertInEveryWay) {
  for (const RunMode mode : {RunMode::Offscreen, RunMode::Headless}) {
    const auto screen = Screen::open({.mode = mode, .width = 1920, .height = 1080});
    EXPECT_EQ(screen->size(), Vec2(1280, 720));
    EXPECT_EQ(screen->toUnits({1920, 540}), Vec2(1280, 360));
    EXPECT_EQ(screen->toPixels({1280, 360}), Vec2(1920, 540));
    screen->begin().rectangle({0, 0, 10, 10}, {});
    screen->show();
    EXPECT_EQ(screen->picture().empty(), mode == RunMode::Headless);
  }
}

TEST(Screen, OffscreenPictureIsDrawnOnRequest) {
  static int drawn;
  drawn = 0;
  const auto screen = Screen::open({.mode = RunMode::Offscreen});
  for (int i = 0; i < 3; ++i) screen->show([](Painter&) { ++drawn; });
  EXPECT_EQ(drawn, 0);
  EXPECT_FALSE(screen->picture().empty());
  screen->picture();
  EXPECT_EQ(drawn, 1);
}

TEST(Screen, WindowReopensAndReportsEvents) {
  SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");  // an invisible window
  for (int i = 0; i < 3; ++i) {
    const auto screen = Screen::open({.width = 1280, .height = 800});
    ASSERT_TRUE(screen);
    screen->setFrameRate(1000);
    screen->begin(Color::rgb(0xFF0000));
    screen->show();
    EXPECT_EQ(screen->pixelSize(), Vec2(1280, 720));

    SDL_Event press{};
    press.type = SDL_MOUSEBUTTONDOWN;
    press.button.button = SDL_BUTTON_LEFT;
    press.button.x = 100;
    press.button.y = 140;
    SDL_PushEvent(&press);
    SDL_Event quit{.type = SDL_QUIT};
    SDL_PushEvent(&quit);
    Input input;
    screen->readEvents(input);
    input.nextFrame();
    EXPECT_TRUE(input.pointerWentDown() && input.closeRequested());
    EXPECT_EQ(input.pointer(), Vec2(100, 620)) << "from the picture's lower edge, not the window's";
  }
  SDL_ResetHint(SDL_HINT_VIDEODRIVER);
}

TEST(Screen, FullScreenKeys) {
  SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
  {
    const auto screen = Screen::open({});
    ASSERT_TRUE(screen);
    Input input;
    const auto isFullAfter = [&](SDL_Keycode key, Uint16 with, bool isRepeat = false) {
      SDL_Event press{};
      press.type = SDL_KEYDOWN;
      press.key.keysym.sym = key;
      press.key.keysym.mod = with;
      press.key.repeat = isRepeat;
      SDL_PushEvent(&press);
      screen->readEvents(input);
      input.nextFrame();
      return (SDL_GetWindowFlags(SDL_GetWindowFromID(1)) & SDL_WINDOW_FULLSCREEN) != 0;
    };
    EXPECT_TRUE(isFullAfter(SDLK_F11, 0));
    EXPECT_FALSE(isFullAfter(SDLK_RETURN, KMOD_LALT));
    EXPECT_FALSE(input.pressed(Key::Enter)) << "it confirms nothing";
    EXPECT_FALSE(isFullAfter(SDLK_RETURN, 0, true));
    EXPECT_FALSE(input.pressed(Key::Enter)) << "nor when Alt is let go first";
    EXPECT_FALSE(isFullAfter(SDLK_RETURN, 0));
    EXPECT_TRUE(input.pressed(Key::Enter));
  }
  SDL_ResetHint(SDL_HINT_VIDEODRIVER);
}

TEST(Screen, MissingDisplayReturnsNull) {
  SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "missing", SDL_HINT_OVERRIDE);
  EXPECT_FALSE(Screen::open({}));
  SDL_ResetHint(SDL_HINT_VIDEODRIVER);
}
