// The picture that the player sees: in a window, in memory only, or not at all. It is 720 interface units high and 1280
// to 1560 wide; a window of another shape gets bars. Both pixels and units count from the picture's lower left corner.
#pragma once

#include "engine/draw/painter.h"
#include "engine/draw/run_mode.h"

#include <chrono>
#include <memory>
#include <optional>
#include <string>

struct SDL_Window;

namespace engine {

class Input;

inline constexpr Color darkness = Color::rgb(0x10151F);  // where nothing is drawn

struct ScreenSettings {
  RunMode mode = RunMode::Window;
  int width = 1280, height = 720;  // in pixels
  bool fullScreen = false;
  std::string title{};
};

class Screen {
 public:
  // Returns nullptr and logs an error if there is no display to open a window on.
  static std::unique_ptr<Screen> open(const ScreenSettings& settings);
  ~Screen();
  Screen(const Screen&) = delete;

  Vec2 pixelSize() const { return pixels_; }
  Vec2 size() const { return toUnits(pixels_); }
  Vec2 toUnits(Vec2 pixel) const { return pixel * (unitsHigh / pixels_.y); }
  Vec2 toPixels(Vec2 units) const { return units * (pixels_.y / unitsHigh); }

  void resize(int width, int height, bool fullScreen);
  void setIcon(Bitmap icon);
  // Limits how often a window shows a picture. Offscreen and headless runs never wait.
  void setFrameRate(int picturesPerSecond) { frameRate_ = picturesPerSecond; }

  // Reports to `input` what has happened in the window since the last call.
  void readEvents(Input& input);
  // Sets the caret's position, in pixels: the system's input method shows its suggestions there.
  void setCaret(Vec2 pixel);
  // Ends the input method's composition, because the player has left the text field or clicked into it.
  void endComposing();
  // The system's clipboard if there is a window, otherwise one of the screen's own.
  std::string clipboard() const;
  void setClipboard(const std::string& text);
  // Starts a new picture, to be drawn on until it is shown. Without a background it still holds the last picture, for
  // callers that draw over all of it.
  Painter& begin(std::optional<Color> background = darkness);
  void show();
  // Shows a picture that `draw` draws, which must cover all of it. With a window, `draw` is called at once; without
  // one, not before `picture` is called. A hidden or minimised window draws nothing, but keeps its frame rate.
  using Drawing = void (*)(Painter& painter);
  void show(Drawing draw);
  // The current picture; empty in headless runs.
  const Bitmap& picture();

 private:
  explicit Screen(const ScreenSettings& settings);
  bool openWindow(const ScreenSettings& settings);
  void fitPicture(int width, int height);
  void fitWindow();
  bool isHidden() const;
  Vec2 pictureAt(int x, int y) const;
  void waitForNextFrame();

  const RunMode mode_;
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

// Returns the largest part of a window that has an allowed aspect ratio.
PixelRect pictureArea(int windowWidth, int windowHeight);

}  // namespace engine
