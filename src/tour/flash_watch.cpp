#include "tour/flash_watch.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "core/ui/layer_canvas.h"
#include "engine/base/log.h"
#include "engine/device/input.h"
#include "engine/draw/painter.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/painting.h"
#include "engine/ui/pointer.h"
#include "engine/ui/text.h"

using namespace engine;

struct FlashWatch::Shown {
  const Graphic* graphic;
  Rect area;
  float opacity;
  bool isHidden;  // scrolled out of its window, or covered

  bool isWhole() const { return area.width > 0.9f * canvasSize().x && area.height > 0.9f * canvasSize().y; }
};

namespace {

constexpr std::uint64_t brief = 2;  // frames that are too few to see something
constexpr float visible = 0.15f;    // opacity
constexpr float striking = 0.5f;    // opacity that is noticed if it comes or goes at once
constexpr float dark = 0.3f;        // the same of darkness over the whole picture

// What stands beside a battle's units and on the heroes' slots follows the fight, however quickly that changes.
constexpr const char* lively[] = {"/StageUI/", "/BattleSlot"};

// Tells what an element shows; 0 if it shows nothing.
std::size_t contentOf(const Graphic& graphic) {
  if (const auto* const text = dynamic_cast<const Text*>(&graphic))
    return text->text().empty() ? 0 : std::hash<std::string>()(text->text());
  if (const auto* const image = dynamic_cast<const Image*>(&graphic)) return std::size_t(image->sprite().get());
  return graphic.box() ? 1 : 0;
}

bool covers(Rect upper, Rect lower) {
  constexpr float tolerance = 2;
  return upper.x <= lower.x + tolerance && upper.y <= lower.y + tolerance &&
         upper.right() >= lower.right() - tolerance && upper.top() >= lower.top() - tolerance;
}

// Goes through the interface as the drawing does, but only notes what would be drawn.
template <class Note>
void visit(const SceneObject& object, Painter& painter, const Note& note) {
  if (!object.activeInTree() || !object.rectangle()) return;
  const auto scope = painter.scope();
  const std::vector<Ref<Element>>& elements = object.rectangle()->elements();
  for (const Ref<Element>& element : elements)
    if (element) element->prepare(painter);
  if (painter.opacity() < visible) return;
  for (const Ref<Element>& element : elements)
    if (const Ref<Graphic> graphic = as<Graphic>(element); graphic && graphic->isShown()) note(*graphic);
  if (std::ranges::any_of(elements, [](const Ref<Element>& element) { return element && element->clips(); }))
    painter.clip(boundsOf(object, object.rectangle()->inner()));
  for (const auto& child : object.children()) visit(*child, painter, note);
}

}  // namespace

void FlashWatch::look() {
  std::vector<Shown> shown;
  Bitmap picture(int(canvasSize().x), int(canvasSize().y));
  Painter painter;
  painter.begin(picture);
  painter.place(Placement::at(canvasSize() / 2.f));
  for (const Ref<Canvas>& canvas : canvasesInOrder())
    visit(canvas->object(), painter, [&](const Graphic& graphic) {
      const float opacity = painter.opacity() * graphic.alpha() * graphic.color().a;
      const Rect area = boundsOf(graphic.object(), graphic.rectangle().area());
      if (opacity >= visible && contentOf(graphic) != 0)
        shown.push_back({&graphic, area, opacity, !painter.shows(area)});
    });

  // A panel hides what is below it, and so does a picture that fills the screen.
  std::vector<const Shown*> solids;
  for (Shown& lower : shown | std::views::reverse) {
    const auto hidesIt = [&lower](const Shown* upper) {
      return covers(upper->area, lower.area) && !upper->graphic->object().isWithin(lower.graphic->object());
    };
    lower.isHidden = lower.isHidden || std::ranges::any_of(solids, hidesIt);
    if (lower.opacity > 0.9f && (lower.graphic->isBackground() || lower.isWhole())) solids.push_back(&lower);
  }

  frame_ = gameClock().frame;
  lastTouch_ = input().isIdle() ? std::max(lastTouch_, pointer().lastPress()) : frame_;
  const auto isHidden = [](const Ref<LayerCanvas>& layer) { return layer->isHidden(); };
  const auto hidden = std::ranges::count_if(findAll<LayerCanvas>(), isHidden);
  const auto fillsPicture = [this](const Shown& now) {
    return now.isWhole() && now.opacity > 0.95f && sights_[now.graphic].last + 1 != frame_;
  };
  isCut_ = hidden != std::exchange(hiddenLayers_, hidden) || std::ranges::any_of(shown, fillsPicture);
  for (const Shown& now : shown) see(sights_[now.graphic], now);
  for (auto at = sights_.begin(); at != sights_.end();) {
    const Sight& sight = at->second;
    if (sight.last + 1 == frame_ && !isCut_) miss(sight);
    at = !sight.graphic || sight.last + brief < frame_ ? sights_.erase(at) : std::next(at);
  }

  // Of an object and its parts, only the object is reported.
  std::string outer = "/";
  for (const auto& [path, what] : std::exchange(flashes_, {})) {
    if (path.starts_with(outer)) continue;
    logWarning(path + what);
    outer = path + "/";
  }
}

void FlashWatch::see(Sight& sight, const Shown& now) {
  const Graphic& graphic = *now.graphic;
  const std::size_t content = contentOf(graphic);
  const Vec2 place = now.area.center();
  sight.isHidden = now.isHidden;
  if (sight.last + 1 != frame_) {
    // What comes back elsewhere, with other content or gradually is shown anew.
    const bool isBack = sight.graphic && lastTouch_ <= sight.last + 1 && sight.opacity > striking &&
                        now.opacity > 0.6f * sight.opacity && distance(place, sight.place) < 20 &&
                        content == sight.content;
    if (isBack) report(sight, " vanishes for a moment");
    sight.graphic = Ref<Graphic>(const_cast<Graphic*>(&graphic));
    sight.path = graphic.object().path();
    sight.since = frame_;
    sight.first = now.opacity;
    sight.isShade = now.isWhole() && graphic.isBackground() && now.opacity < 0.95f && !isCut_;
  } else if (sight.since + 1 == frame_ && lastTouch_ <= sight.since) {
    if (sight.first > striking && now.opacity < 0.6f * sight.first) report(sight, " is there whole before it fades in");
    if (sight.isShade && sight.first > dark && now.opacity < 1.1f * sight.first)
      report(sight, " darkens the picture at once");
  }
  sight.last = frame_;
  sight.content = content;
  sight.place = place;
  sight.isFading = now.opacity < 0.9f * sight.opacity;
  sight.opacity = now.opacity;
}

void FlashWatch::miss(const Sight& sight) {
  if (frame_ - sight.since <= brief && sight.first > striking && lastTouch_ <= sight.since)
    report(sight, " is shown for a moment only");
  else if (sight.isShade && sight.opacity > dark && !sight.isFading)
    report(sight, " brightens the picture at once");
}

void FlashWatch::report(const Sight& sight, const char* what) {
  const auto isIn = [&sight](const char* part) { return sight.path.find(part) != sight.path.npos; };
  if (!sight.isHidden && std::ranges::none_of(lively, isIn)) flashes_.emplace(sight.path, what);
}
