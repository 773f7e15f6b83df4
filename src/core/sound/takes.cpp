#include "core/sound/takes.h"

#include <algorithm>
#include <limits>
#include <map>
#include <vector>

#include "core/sound/sound_manager.h"
#include "engine/scene/clock.h"

using namespace engine;

namespace {

constexpr double rest = 3.1;  // seconds of real time

struct Take {
  Ref<SoundClip> clip;
  double heardAt = -std::numeric_limits<double>::infinity();
};
std::map<const SoundClip*, std::vector<Take>> allTakes;  // by the first of them

std::vector<Take>& takesOf(const Ref<SoundClip>& first) {
  std::vector<Take>& takes = allTakes[first.get()];
  if (!takes.empty()) return takes;
  takes.push_back({first});
  const std::size_t slash = first->name.rfind('/');
  const std::string folder = first->name.substr(0, slash + 1), name = first->name.substr(slash + 1);
  for (const char* const letter : {"_b", "_c"})
    if (const Ref<SoundClip> other = SoundManager::instance()->GetSound(name + letter, folder))
      takes.push_back({other});
  return takes;
}

}  // namespace

Ref<SoundClip> restedTake(const Ref<SoundClip>& first) {
  if (!first) return nullptr;
  Take& take = *std::ranges::min_element(takesOf(first), {}, &Take::heardAt);
  const double now = gameClock().realTime;
  if (now - take.heardAt < rest) return nullptr;
  take.heardAt = now;
  return take.clip;
}

void preloadTakes(const Ref<SoundClip>& first) {
  if (first) takesOf(first);
}

void forgetWhatWasHeard() { allTakes.clear(); }
