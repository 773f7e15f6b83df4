// The picture that the player sees: in a window, in memory only, or not at all. It is 720 interface units high and 1280
// to 1560 wide; a window of another shape gets bars. Both pixels and units count from the picture's lower left corner.
#pragma once

#include "engine/draw/painter.h"

#include <chrono>
#include <memory>
#include <optional>
#include <string>

struct SDL_Window;

namespace engine {

class Input;

inline constexpr Color darkness = Color::rgb(0x10151F);  // where nothing is drawn

struct ScreenSettings {
  enum Way {
    Window,
    Offscreen,  // the same pictures, in memory
    Headless,   // nothing is drawn; everything else works as if it were
  } way = Window;
  int width = 1280, height = 720;  // in pixels
  bool fullScreen = false;
  std::string title{};
};

class Screen {
 public:
  // None, and a line in the log, when there is no display to open a window on.
  static std::unique_ptr<Screen> open(const ScreenSettings& settings);
  ~Screen();
  Screen(const Screen&) = delete;

  Vec2 pixelSize() const { return pixels_; }
  Vec2 size() const { return toUnits(pixels_); }
  Vec2 toUnits(Vec2 pixel) const { return pixel * (unitsHigh / pixels_.y); }
  Vec2 toPixels(Vec2 units) const { return units * (pixels_.y / unitsHigh); }

  void resize(int width, int height, bool fullScreen);
  void setIcon(Bitmap icon);
  // How often a window shows a picture, at most. The other ways never wait.
  void setFrameRate(int picturesPerSecond) { frameRate_ = picturesPerSecond; }

  // Hands on what the window was told since the last call.
  void readEvents(Input& input);
  // Where the player is writing, in pixels: suggestions for what is being put together show up there.
  void setCaret(Vec2 pixel);
  // Tells the system's input method that the player has left what is being put together.
  void endComposing();
  // The system's when there is a window; else one of its own.
  std::string clipboard() const;
  void setClipboard(const std::string& text);
  // A new picture, to be drawn on until it is shown. Without a background it begins as the last one, for whoever draws
  // over all of it.
  Painter& begin(std::optional<Color> background = darkness);
  void show();
  // The same with `draw` to draw it: at once in a window, in memory only when somebody asks for the picture. Most go by
  // without being looked at. `draw` must cover all of it. A window that is hidden or minimised draws none, and keeps
  // its pace.
  using Drawing = void (*)(Painter& painter);
  void show(Drawing draw);
  // Empty in headless runs.
  const Bitmap& picture();

 private:
  explicit Screen(const ScreenSettings& settings);
  bool openWindow(const ScreenSettings& settings);
  void fitPicture(int width, int height);
  void fitWindow();
  bool isHidden() const;
  Vec2 pictureAt(float x, float y) const;
  void waitForNextFrame();

  const ScreenSettings::Way way_;
  Vec2 pixels_{0};
  Bitmap bitmap_;
  Painter painter_;
  Drawing undrawn_ = nullptr;
  std::string copied_;

  SDL_Window* window_ = nullptr;
  PixelRect shownAt_;  // where the picture lies in the window
  int frameRate_ = 60;
  std::chrono::steady_clock::time_point nextFrame_{};
};

// The largest part of a window that has a shape the picture can take.
PixelRect pictureArea(int windowWidth, int windowHeight);

}  // namespace engine
