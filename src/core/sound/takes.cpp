#include "core/sound/takes.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <utility>
#include <vector>

#include "core/sound/sound_manager.h"
#include "engine/scene/clock.h"

using namespace engine;

namespace {

constexpr double fullRest = 3.3;      // seconds of real time until a take is played at full volume again
constexpr float leastVolume = 0.25f;  // lowest volume of a take that is repeated at once, as a share

struct Take {
  Ref<SoundClip> clip;
  double heardAt = -std::numeric_limits<double>::infinity();
};
std::map<const SoundClip*, std::vector<Take>> allTakes;  // by the sound's first take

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

// The volume follows the square root of the pause, so that quickly repeated takes are together about as loud as one
// take at full volume.
float playLeastRecentTake(const Ref<AudioSource>& source, const Ref<SoundClip>& first, bool stopPlay) {
  if (!source || !first) return 0;
  Take& take = *std::ranges::min_element(takesOf(first), {}, &Take::heardAt);
  const double now = gameClock().realTime, rest = now - std::exchange(take.heardAt, now);
  const float length = SoundManager::PlayAudioClip(source, take.clip, stopPlay);
  source->setVolume(source->volume() * std::max(leastVolume, float(std::sqrt(std::min(1.0, rest / fullRest)))));
  return length;
}

void preloadTakes(const Ref<SoundClip>& first) {
  if (first) takesOf(first);
}

void clearTakes() { allTakes.clear(); }
