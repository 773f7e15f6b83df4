#include "engine/draw/screen.h"

#include "engine/base/log.h"
#include "engine/device/input.h"

#include <SDL2/SDL.h>

#include <thread>

namespace engine {

namespace {

constexpr float narrowest = 1280 / unitsHigh, widest = 1560 / unitsHigh;
// Larger windows show an enlarged picture: drawing more pixels would cost more than it shows.
constexpr int mostRows = 1440;

int rounded(float value) { return int(std::lround(value)); }

std::optional<Key> keyFor(SDL_Keycode code) {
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

}  // namespace

PixelRect pictureArea(int windowWidth, int windowHeight) {
  const float shape = std::clamp(float(windowWidth) / float(windowHeight), narrowest, widest);
  const int width = std::min(windowWidth, rounded(float(windowHeight) * shape));
  const int height = std::min(windowHeight, rounded(float(windowWidth) / shape));
  const int left = (windowWidth - width) / 2, top = (windowHeight - height) / 2;
  return {left, top, left + width, top + height};
}

std::unique_ptr<Screen> Screen::open(const ScreenSettings& settings) {
  std::unique_ptr<Screen> screen(new Screen(settings));
  if (settings.way == ScreenSettings::Window && !screen->openWindow(settings)) {
    logError(std::string("no window can be opened: ") + SDL_GetError());
    return nullptr;
  }
  return screen;
}

Screen::Screen(const ScreenSettings& settings) : way(settings.way) { fitPicture(settings.width, settings.height); }

bool Screen::openWindow(const ScreenSettings& settings) {
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
  const std::uint32_t flags = SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                              (settings.fullScreen ? std::uint32_t(SDL_WINDOW_FULLSCREEN_DESKTOP) : 0u);
  window = SDL_CreateWindow(settings.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, settings.width,
                            settings.height, flags);
  if (window) renderer = SDL_CreateRenderer(window, -1, 0);
  return renderer != nullptr;
}

Screen::~Screen() {
  if (way != ScreenSettings::Window) return;
  if (texture) SDL_DestroyTexture(texture);
  if (renderer) SDL_DestroyRenderer(renderer);
  if (window) SDL_DestroyWindow(window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Screen::resize(int width, int height, bool fullScreen) {
  if (!window) return fitPicture(width, height);
  SDL_SetWindowFullscreen(window, fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  if (!fullScreen) SDL_SetWindowSize(window, width, height);
}

void Screen::fitPicture(int width, int height) {
  shownAt = pictureArea(std::max(width, 1), std::max(height, 1));
  const float shrink = std::min(1.f, float(mostRows) / float(shownAt.height()));
  pixels = glm::max(glm::round(Vec2(shownAt.width(), shownAt.height()) * shrink), Vec2(1));
}

void Screen::readEvents(Input& input) {
  if (!window) return;
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    switch (event.type) {
      case SDL_QUIT: input.feedClose(); break;
      // Fingers come as mouse events too, the first one down alone.
      case SDL_MOUSEMOTION: input.feedPointerMove(pictureAt(event.motion.x, event.motion.y)); break;
      case SDL_MOUSEBUTTONDOWN:
        if (event.button.button == SDL_BUTTON_LEFT) input.feedPointerDown(pictureAt(event.button.x, event.button.y));
        break;
      case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT) input.feedPointerUp(pictureAt(event.button.x, event.button.y));
        break;
      case SDL_MOUSEWHEEL: input.feedWheel(event.wheel.preciseY); break;
      case SDL_KEYDOWN:
        if (const auto key = keyFor(event.key.keysym.sym)) input.feedKeyDown(*key);
        break;
      case SDL_KEYUP:
        if (const auto key = keyFor(event.key.keysym.sym)) input.feedKeyUp(*key);
        break;
      case SDL_TEXTINPUT: input.feedText(event.text.text); break;
      default: break;
    }
  }
}

// From a place in the window, which may count in larger units than pixels.
Vec2 Screen::pictureAt(float x, float y) const {
  int windowWidth = 1, windowHeight = 1, width = 1, height = 1;
  SDL_GetWindowSize(window, &windowWidth, &windowHeight);
  SDL_GetRendererOutputSize(renderer, &width, &height);
  const Vec2 inWindow = Vec2(x, y) * Vec2(width, height) / Vec2(windowWidth, windowHeight);
  const Vec2 inPicture = (inWindow - Vec2(shownAt.left, shownAt.top)) * (pixels.y / float(shownAt.height()));
  return {inPicture.x, pixels.y - inPicture.y};
}

Painter& Screen::begin(Color background) {
  if (window) {
    int width = 1, height = 1;
    SDL_GetRendererOutputSize(renderer, &width, &height);
    fitPicture(width, height);
  }
  if (way != ScreenSettings::Headless) {
    if (bitmap.width() != int(pixels.x) || bitmap.height() != int(pixels.y))
      bitmap = Bitmap(int(pixels.x), int(pixels.y));
    std::ranges::fill(bitmap.edit(), toPixel(background.withAlpha(1)));
  }
  painter.begin(bitmap);
  return painter;
}

void Screen::show() {
  if (!window || bitmap.empty()) return;
  int width = 0, height = 0;
  if (texture) SDL_QueryTexture(texture, nullptr, nullptr, &width, &height);
  if (width != bitmap.width() || height != bitmap.height()) {
    if (texture) SDL_DestroyTexture(texture);
    texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STREAMING, bitmap.width(),
                                bitmap.height());
    SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_NONE);
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
  }
  SDL_UpdateTexture(texture, nullptr, bitmap.pixels().data(), bitmap.width() * int(sizeof(Pixel)));
  const SDL_Rect area{shownAt.left, shownAt.top, shownAt.width(), shownAt.height()};
  SDL_RenderClear(renderer);
  SDL_RenderCopy(renderer, texture, nullptr, &area);
  waitForNextFrame();
  SDL_RenderPresent(renderer);
}

void Screen::waitForNextFrame() {
  const auto now = std::chrono::steady_clock::now();
  if (nextFrame > now) std::this_thread::sleep_until(nextFrame);
  // A late frame isn't made up for by hurrying the next ones.
  nextFrame = std::max(nextFrame, now) + std::chrono::microseconds(1'000'000 / std::max(frameRate, 1));
}

}  // namespace engine
