#include "tour/flash_watch.h"

#include <algorithm>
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

bool FlashWatch::Shown::fillsPicture() const {
  return area.width > 0.9f * canvasSize().x && area.height > 0.9f * canvasSize().y;
}

FlashWatch::Picture FlashWatch::picture() {
  static Bitmap canvas(int(canvasSize().x), int(canvasSize().y));  // only gives the painter its size
  Painter painter;
  painter.begin(canvas);
  painter.place(Placement::at(canvasSize() / 2.f));
  Picture shown;
  const auto note = [&](const Graphic& graphic) {
    const float opacity = painter.opacity() * graphic.alpha() * graphic.color().a;
    const std::size_t content = opacity >= visible ? contentOf(graphic) : 0;
    if (content == 0) return;
    const Rect area = boundsOf(graphic.object(), graphic.rectangle().area());
    shown.push_back({&graphic, content, area, opacity, graphic.isBackground(), painter.shows(area)});
  };
  for (const Ref<Canvas>& each : canvasesInOrder()) visit(each->object(), painter, note);
  return shown;
}

// Whether a panel is drawn over the element, or a picture that fills the screen.
bool FlashWatch::isCovered(const Shown& one, const Picture& picture) {
  auto at = std::ranges::find(picture, one.graphic, &Shown::graphic);
  return at != picture.end() && std::any_of(++at, picture.end(), [&one](const Shown& upper) {
           const Rect both = intersection(upper.area, one.area);
           return upper.opacity > 0.9f && (upper.isPanel || upper.fillsPicture()) && both.width > one.area.width - 4 &&
                  both.height > one.area.height - 4;
         });
}

void FlashWatch::look() {
  before_ = std::exchange(now_, picture());
  frame_ = gameClock().frame;
  lastTouch_ = input().isIdle() ? std::max(lastTouch_, pointer().lastPress()) : frame_;
  const auto isHidden = [](const Ref<LayerCanvas>& layer) { return layer->isHidden(); };
  const auto hidden = std::ranges::count_if(findAll<LayerCanvas>(), isHidden);
  isCut_ = hidden != std::exchange(hiddenLayers_, hidden) || std::ranges::any_of(now_, [this](const Shown& one) {
             return one.opacity > 0.95f && one.fillsPicture() && sights_[one.graphic].last + 1 != frame_;
           });
  for (const Shown& one : now_) see(sights_[one.graphic], one);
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
  const Shown& old = sight.latest;
  if (sight.last + 1 != frame_) {
    // What comes back elsewhere, with other content or gradually is shown anew.
    const bool isBack = sight.graphic && lastTouch_ <= sight.last + 1 && old.opacity > striking &&
                        now.opacity > 0.6f * old.opacity && now.content == old.content &&
                        distance(now.area.center(), old.area.center()) < 20;
    if (isBack) report(sight, now_, " vanishes for a moment");
    sight.graphic = Ref<Graphic>(const_cast<Graphic*>(now.graphic));
    sight.path = now.graphic->object().path();
    sight.since = frame_;
    sight.first = now.opacity;
    sight.isShade = now.fillsPicture() && now.isPanel && now.opacity < 0.95f && !isCut_;
  } else if (sight.since + 1 == frame_ && lastTouch_ <= sight.since) {
    if (sight.first > striking && now.opacity < 0.6f * sight.first)
      report(sight, now_, " is there whole before it fades in");
    if (sight.isShade && sight.first > dark && now.opacity < 1.1f * sight.first)
      report(sight, now_, " darkens the picture at once");
  }
  sight.last = frame_;
  sight.isFading = now.opacity < 0.9f * old.opacity;
  sight.latest = now;
}

void FlashWatch::miss(const Sight& sight) {
  if (frame_ - sight.since <= brief && sight.first > striking && lastTouch_ <= sight.since)
    report(sight, before_, " is shown for a moment only");
  else if (sight.isShade && sight.latest.opacity > dark && !sight.isFading)
    report(sight, before_, " brightens the picture at once");
}

void FlashWatch::report(const Sight& sight, const Picture& picture, const char* what) {
  const auto isIn = [&sight](const char* part) { return sight.path.find(part) != sight.path.npos; };
  const bool isSeen = sight.latest.isInWindow && !isCovered(sight.latest, picture);
  if (isSeen && std::ranges::none_of(lively, isIn)) flashes_.emplace(sight.path, what);
}
