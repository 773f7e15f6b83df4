#include "engine/draw/screen.h"

#include "engine/base/log.h"
#include "engine/device/input.h"

#include <SDL2/SDL.h>

#include <thread>

namespace engine {

namespace {

constexpr float narrowest = 1280 / unitsHigh, widest = 1560 / unitsHigh;
constexpr int titleHeight = 40;                     // of a window's title bar, at most
constexpr int leastWidth = 640, leastHeight = 360;  // of a window: below it the smallest texts can't be read

using SdlSurface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// The surface uses the bitmap's pixels and doesn't copy them.
SdlSurface surfaceOver(Bitmap& bitmap, std::uint32_t format) {
  return {SDL_CreateRGBSurfaceWithFormatFrom(bitmap.edit().data(), bitmap.width(), bitmap.height(), 32,
                                             bitmap.width() * 4, format),
          SDL_FreeSurface};
}

// Whether the keyboard layout has no Latin letters, such as the Russian one.
bool lacksLatinLetters() { return SDL_GetScancodeFromKey(SDLK_a) == SDL_SCANCODE_UNKNOWN; }

// Without Latin letters, returns the letter that an English keyboard has in the key's place.
std::optional<Key> keyFor(const SDL_Keysym& pressed) {
  const SDL_Keycode code = pressed.sym;
  const int place = pressed.scancode - SDL_SCANCODE_A;
  if (place >= 0 && place < 26 && lacksLatinLetters()) return Key('a' + place);
  if ((code >= 'a' && code <= 'z') || (code >= '0' && code <= '9')) return Key(code);
  switch (code) {
    case SDLK_BACKSPACE: return Key::Backspace;
    case SDLK_TAB: return Key::Tab;
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return Key::Enter;
    case SDLK_ESCAPE:
    case SDLK_AC_BACK: return Key::Escape;
    case SDLK_SPACE: return Key::Space;
    case SDLK_DELETE: return Key::Delete;
    case SDLK_LEFT: return Key::Left;
    case SDLK_RIGHT: return Key::Right;
    case SDLK_UP: return Key::Up;
    case SDLK_DOWN: return Key::Down;
    case SDLK_HOME: return Key::Home;
    case SDLK_END: return Key::End;
    case SDLK_PAGEUP: return Key::PageUp;
    case SDLK_PAGEDOWN: return Key::PageDown;
    case SDLK_LSHIFT:
    case SDLK_RSHIFT: return Key::Shift;
    case SDLK_LCTRL:
    case SDLK_RCTRL: return Key::Control;
    default: return std::nullopt;
  }
}

bool switchesFullScreen(const SDL_KeyboardEvent& event) {
  const SDL_Keycode code = event.keysym.sym;
  return code == SDLK_F11 || (event.keysym.mod & KMOD_ALT && (code == SDLK_RETURN || code == SDLK_KP_ENTER));
}

std::optional<Key> otherButton(int button) {
  if (button == SDL_BUTTON_RIGHT) return Key::RightButton;
  if (button == SDL_BUTTON_MIDDLE) return Key::MiddleButton;
  return std::nullopt;
}

}  // namespace

PixelRect pictureArea(int windowWidth, int windowHeight) {
  const float shape = std::clamp(float(windowWidth) / float(windowHeight), narrowest, widest);
  // Rounded down, so that the aspect ratio stays within its limits.
  const auto pixels = [](float size) { return int(size + 0.01f); };
  const int width = std::min(windowWidth, pixels(float(windowHeight) * shape));
  const int height = std::min(windowHeight, pixels(float(windowWidth) / shape));
  const int left = (windowWidth - width) / 2, top = (windowHeight - height) / 2;
  return {left, top, left + width, top + height};
}

std::unique_ptr<Screen> Screen::open(const ScreenSettings& settings) {
  std::unique_ptr<Screen> screen(new Screen(settings));
  if (settings.mode == RunMode::Window && !screen->openWindow(settings)) {
    logError(std::string("no window can be opened: ") + SDL_GetError());
    return nullptr;
  }
  return screen;
}

Screen::Screen(const ScreenSettings& settings) : mode_(settings.mode) { fitPicture(settings.width, settings.height); }

bool Screen::openWindow(const ScreenSettings& settings) {
  SDL_SetHint(SDL_HINT_APP_NAME, settings.title.c_str());
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // else a long phrase that is being composed comes in pieces
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  if (!SDL_GetHint(SDL_HINT_VIDEODRIVER) && (driver == "offscreen" || driver == "dummy")) {
    SDL_SetError("there is no display");  // an invisible window must be requested explicitly, by SDL's own setting
    return false;
  }
  // On X11 the software path shows finished pictures fastest, above all without a graphics card.
  if (driver == "x11") SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");

  SDL_Rect free;  // on the first display, without the desktop's panels
  const bool fits = SDL_GetDisplayUsableBounds(0, &free) != 0 ||
                    (free.w >= settings.width && free.h >= settings.height + titleHeight);
  const std::uint32_t flags = SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                              (fits ? 0u : std::uint32_t(SDL_WINDOW_MAXIMIZED)) |
                              (settings.fullScreen ? std::uint32_t(SDL_WINDOW_FULLSCREEN_DESKTOP) : 0u);
  window_ = SDL_CreateWindow(settings.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, settings.width,
                             settings.height, flags);
  if (!window_) return false;
  SDL_SetWindowMinimumSize(window_, leastWidth, leastHeight);
  if (!SDL_GetWindowSurface(window_)) return false;
  fitWindow();
  return true;
}

Screen::~Screen() {
  if (mode_ != RunMode::Window) return;
  if (window_) SDL_DestroyWindow(window_);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Screen::resize(int width, int height, bool fullScreen) {
  if (!window_) return fitPicture(width, height);
  SDL_SetWindowFullscreen(window_, fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  if (!fullScreen) SDL_SetWindowSize(window_, width, height);
}

void Screen::setIcon(Bitmap icon) {
  if (window_) SDL_SetWindowIcon(window_, surfaceOver(icon, SDL_PIXELFORMAT_ARGB8888).get());
}

bool Screen::isHidden() const { return SDL_GetWindowFlags(window_) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED); }

void Screen::fitPicture(int width, int height) {
  shownAt_ = pictureArea(std::max(width, 1), std::max(height, 1));
  pixels_ = {shownAt_.width(), shownAt_.height()};
}

void Screen::fitWindow() {
  int width = 1, height = 1;
  SDL_GetWindowSizeInPixels(window_, &width, &height);
  fitPicture(width, height);
}

void Screen::readEvents(Input& input) {
  if (!window_) return;
  fitWindow();
  SDL_Event event;
  bool isWithControl = false;  // whether Control was held when the last key was pressed
  while (SDL_PollEvent(&event)) {
    switch (event.type) {
      case SDL_QUIT: input.feedClose(); break;
      // SDL reports touches as mouse events, too, but only those of the first finger.
      case SDL_MOUSEMOTION: input.feedPointerMove(pictureAt(event.motion.x, event.motion.y)); break;
      case SDL_MOUSEBUTTONDOWN:
        if (event.button.button == SDL_BUTTON_LEFT) input.feedPointerDown(pictureAt(event.button.x, event.button.y));
        if (const auto button = otherButton(event.button.button)) input.feedKeyDown(*button);
        break;
      case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT) input.feedPointerUp(pictureAt(event.button.x, event.button.y));
        if (const auto button = otherButton(event.button.button)) input.feedKeyUp(*button);
        break;
      case SDL_MOUSEWHEEL: input.feedWheel(event.wheel.preciseY); break;
      case SDL_KEYDOWN:
        isWithControl = event.key.keysym.mod & KMOD_CTRL;
        if (switchesFullScreen(event.key)) {
          const bool isFull = SDL_GetWindowFlags(window_) & SDL_WINDOW_FULLSCREEN;
          if (!event.key.repeat) SDL_SetWindowFullscreen(window_, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
        } else if (const auto key = keyFor(event.key.keysym)) {
          event.key.repeat ? input.feedKeyRepeat(*key) : input.feedKeyDown(*key);
        }
        break;
      case SDL_KEYUP:
        if (const auto key = keyFor(event.key.keysym)) input.feedKeyUp(*key);
        break;
      case SDL_TEXTINPUT:
        // Without Latin letters, SDL also reports shortcuts as text.
        if (!isWithControl || !lacksLatinLetters()) input.feedText(event.text.text);
        break;
      case SDL_TEXTEDITING: input.feedComposing(event.edit.text); break;
      case SDL_TEXTEDITING_EXT:
        input.feedComposing(event.editExt.text);
        SDL_free(event.editExt.text);
        break;
      default: break;
    }
  }
}

// Converts a position in the window to pixels of the picture. The window may count in larger units than pixels.
Vec2 Screen::pictureAt(int x, int y) const {
  int windowWidth = 1, windowHeight = 1, width = 1, height = 1;
  SDL_GetWindowSize(window_, &windowWidth, &windowHeight);
  SDL_GetWindowSizeInPixels(window_, &width, &height);
  const Vec2 inWindow = Vec2(x, y) * Vec2(width, height) / Vec2(windowWidth, windowHeight);
  return {inWindow.x - float(shownAt_.left), float(shownAt_.bottom) - inWindow.y};
}

void Screen::setCaret(Vec2 pixel) {
  if (!window_) return;
  int windowWidth = 1, width = 1;
  SDL_GetWindowSize(window_, &windowWidth, nullptr);
  SDL_GetWindowSizeInPixels(window_, &width, nullptr);
  const float scale = float(windowWidth) / float(width);
  const SDL_Rect line{int((pixel.x + float(shownAt_.left)) * scale), int((float(shownAt_.bottom) - pixel.y) * scale), 1,
                      1};
  SDL_SetTextInputRect(&line);
}

void Screen::endComposing() {
  if (!window_) return;
  SDL_StopTextInput();
  SDL_StartTextInput();
}

std::string Screen::clipboard() const {
  if (!window_) return copied_;
  const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
  return text ? text.get() : "";
}

void Screen::setClipboard(const std::string& text) {
  if (!window_) {
    copied_ = text;
    return;
  }
  SDL_SetClipboardText(text.c_str());
}

Painter& Screen::begin(std::optional<Color> background) {
  undrawn_ = nullptr;
  if (mode_ != RunMode::Headless) {
    if (bitmap_.width() != int(pixels_.x) || bitmap_.height() != int(pixels_.y))
      bitmap_ = Bitmap(int(pixels_.x), int(pixels_.y), darkness);
    if (background) std::ranges::fill(bitmap_.edit(), toPixel(background->withAlpha(1)));
  }
  painter_.begin(bitmap_);
  return painter_;
}

void Screen::show(Drawing draw) {
  undrawn_ = draw;
  if (!window_) return;
  if (isHidden()) return waitForNextFrame();
  picture();
  show();
}

const Bitmap& Screen::picture() {
  if (const Drawing draw = undrawn_; draw && mode_ != RunMode::Headless) draw(begin({}));
  return bitmap_;
}

void Screen::show() {
  if (!window_) return;
  SDL_Surface* const target = SDL_GetWindowSurface(window_);
  if (!target) return waitForNextFrame();  // some systems have no surface while the window is hidden
  // The picture is opaque. Most windows have no alpha either, so rows in this format are copied without conversion.
  const SdlSurface source = surfaceOver(bitmap_, SDL_PIXELFORMAT_XRGB8888);
  SDL_SetSurfaceBlendMode(source.get(), SDL_BLENDMODE_NONE);
  SDL_Rect place{shownAt_.left, shownAt_.top, 0, 0};
  SDL_FillRect(target, nullptr, 0);
  SDL_BlitSurface(source.get(), nullptr, target, &place);
  waitForNextFrame();
  SDL_UpdateWindowSurface(window_);
}

void Screen::waitForNextFrame() {
  const auto now = std::chrono::steady_clock::now();
  if (nextFrame_ > now) std::this_thread::sleep_until(nextFrame_);
  // After a late frame, the next ones keep their interval; they don't catch up.
  nextFrame_ = std::max(nextFrame_, now) + std::chrono::microseconds(1'000'000 / std::max(frameRate_, 1));
}

}  // namespace engine
