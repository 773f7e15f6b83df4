#include "engine/motion/playhead.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/scene/scene_object.h"

namespace engine {

namespace {

// Limits how often a very fast loop goes round in one frame.
constexpr float mostRounds = 100;

void callNearest(SceneObject& object, const ClipEvent& event) {
  const Argument argument = event.argument;  // the handler may unload the clip
  for (Ref<SceneObject> o = &object; o; o = o->parent())
    for (std::size_t i = 0; i < o->components().size(); ++i)
      if (o->components()[i]->info().operation(event.name)) {
        o->components()[i]->call(event.name, argument);
        return;
      }
}

}  // namespace

std::optional<float> Playhead::advance(Component& player, const Ref<Object>& asset, const Motion& motion, Wrap wrap,
                                       float seconds) {
  const float length = motion.length;
  float step = std::min(seconds * speed, mostRounds * length);
  if (length > 0 && !(step > 0)) return time;  // a negative speed or NaN counts as 0
  if (wrap == Wrap::loop && length > 0)
    for (; time + step > length; time = 0) {
      step -= length - time;
      if (!fireUntil(length, player, asset, motion)) return {};
    }
  if (!fireUntil(std::min(time + step, length), player, asset, motion)) return {};
  const float shown = time;
  if (time >= length && (wrap == Wrap::once || length <= 0)) stop();
  return shown;
}

// Fires the events after `time` up to `end`; if `time` is 0, also those at 0. Returns false if a handler has stopped or
// restarted the motion, changed `time`, or destroyed `player` or `asset`.
bool Playhead::fireUntil(float end, Component& player, const Ref<Object>& asset, const Motion& motion) {
  const float begin = time;
  const unsigned run = run_;
  for (std::size_t i = 0; i < motion.events.size(); ++i) {
    const float at = std::min(motion.events[i].time, motion.length);
    if (at > end || (at <= begin && at + begin > 0)) continue;
    time = at;
    try {
      callNearest(player.object(), motion.events[i]);
    } catch (...) {
      logCaught("clip event " + motion.name);
    }
    if (!player.alive() || !asset || run_ != run || !enabled || time != at) return false;
  }
  time = end;
  return true;
}

}  // namespace engine
