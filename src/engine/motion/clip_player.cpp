#include "engine/motion/clip_player.h"

#include <algorithm>
#include <utility>

#include "engine/scene/clock.h"

namespace engine {

REGISTER(ClipPlayer)

namespace {

constexpr float remainderTime = 0.12f;  // seconds

}  // namespace

const std::vector<std::unique_ptr<ClipState>>& ClipPlayer::states() {
  while (known_ < clips.size()) {
    const Ref<Clip> next = clips[known_++];
    if (next) add(next);
  }
  if (!std::exchange(namedKnown_, true))
    for (const auto& [name, renamed] : named)
      if (renamed) add(renamed, name);
  return states_;
}

Ref<ClipState> ClipPlayer::state(std::string_view name) {
  for (const auto& s : states())
    if (s->name == name) return s.get();
  return {};
}

void ClipPlayer::add(const Ref<Clip>& added, std::string_view name) {
  const std::string called(name.empty() ? std::string_view(added->name) : name);
  const auto there = std::find_if(states_.begin(), states_.end(), [&](const auto& s) { return s->name == called; });
  ClipState& s = there != states_.end() ? **there : *states_.emplace_back(std::make_unique<ClipState>());
  awake_.resize(states_.size());
  s.name = called;
  s.clip = added;
  s.stop();
}

void ClipPlayer::remove(std::string_view name) {
  const Ref<ClipState> gone = state(name);
  if (!gone) return;
  gone->stop();
  const auto at = std::find_if(states_.begin(), states_.end(), [&](const auto& s) { return s.get() == gone.get(); });
  removed_.push_back(std::move(*at));
  awake_.erase(awake_.begin() + (at - states_.begin()));
  states_.erase(at);
  removed_.back()->expire();
}

void ClipPlayer::play() {
  if (!clip) return;
  if (!state(clip->name)) add(clip);
  play(clip->name);
}

void ClipPlayer::play(std::string_view name, Stop others) {
  if (const Ref<ClipState> next = state(name)) startClip(*next, others, 0);
}

void ClipPlayer::crossFade(std::string_view name, float seconds, Stop others) {
  if (const Ref<ClipState> next = state(name)) startClip(*next, others, seconds);
}

void ClipPlayer::resume(ClipState& own, float time) {
  own.enabled = true;
  own.time = time;
  wake(own);
}

void ClipPlayer::wake(const ClipState& own) {
  for (std::size_t i = 0; i < states_.size(); ++i)
    if (states_[i].get() == &own) awake_[i] = true;
}

void ClipPlayer::startClip(ClipState& next, Stop others, float fadeSeconds) {
  queue_.clear();
  const bool fades = fadeSeconds > 0;
  for (const auto& s : states_) {
    if (s.get() == &next || !s->enabled || (others == Stop::SameLayer && s->layer != next.layer)) continue;
    if (fades)
      s->fade_ = -s->weight / fadeSeconds;
    else
      cutOff(*s);
  }
  if (next.enabled && next.fade_ >= 0) return;  // already running, and not fading out
  if (next.enabled) cutOff(next);
  next.weight = fades ? 0.f : 1.f;
  next.fade_ = fades ? 1 / fadeSeconds : 0.f;
  next.restart();
  wake(next);
}

void ClipPlayer::cutOff(ClipState& running) {
  FigurePose seen;
  seen.add(remainder_, remainderShare_);
  if (running.clip) seen.add(poseAt(*running.clip, running.time), running.weight);
  seen.stretch.x = std::max(seen.stretch.x, 1.f);  // a figure that was turning would stay edge-on in slow motion
  remainder_ = seen;
  remainderShare_ = 1;
  running.stop();
}

// Keeps pace with clips that make up for slow motion, as in a chain attack.
void ClipPlayer::fadeRemainder() {
  float speed = 1;
  for (const auto& s : states_)
    if (s->enabled) speed = std::max(speed, std::min(s->speed, 1 / gameClock().timeScale));
  remainderShare_ = std::max(0.f, remainderShare_ - gameClock().frameTime * speed / remainderTime);
}

void ClipPlayer::queue(std::string_view name) { queue_.emplace_back(name); }

void ClipPlayer::stop() {
  queue_.clear();
  remainderShare_ = 0;
  for (const auto& s : states_) s->stop();
}

void ClipPlayer::stop(std::string_view name) {
  if (const Ref<ClipState> s = state(name)) s->stop();
}

bool ClipPlayer::isPlaying() {
  return std::any_of(states_.begin(), states_.end(), [](const auto& s) { return s->enabled; });
}

bool ClipPlayer::isPlaying(std::string_view name) {
  const Ref<ClipState> s = state(name);
  return s && s->enabled;
}

FigurePose ClipPlayer::pose() {
  FigurePose sum;
  for (const auto& s : states_)
    if (s->enabled && s->clip) sum.add(poseAt(*s->clip, s->time), s->weight);
  if (remainderShare_ > 0) sum.add(remainder_, remainderShare_);
  return sum;
}

void ClipPlayer::onEnabled() {
  Animated::onEnabled();
  remainderShare_ = 0;  // the figure was out of sight
  if (autoplay && !isPlaying()) play();
}

void ClipPlayer::animate() {
  removed_.clear();
  if (remainderShare_ > 0) fadeRemainder();
  // A loop by index, because handlers of events may add and remove clips. They may also destroy this player.
  for (std::size_t i = 0; i < states_.size(); ++i) {
    if (!awake_[i]) continue;
    ClipState& s = *states_[i];
    if (!s.enabled) {
      s.fade_ = 0;
      awake_[i] = false;
      continue;
    }
    advance(s);
    if (!alive()) return;
  }
  if (!queue_.empty()) playQueued();
}

void ClipPlayer::advance(ClipState& s) {
  if (!s.clip) return s.stop();
  const float seconds = gameClock().frameTime;
  if (s.fade_ != 0) {
    s.weight = clamp01(s.weight + s.fade_ * seconds);
    if (s.weight <= 0) return s.stop();
    if (s.weight >= 1) s.fade_ = 0;
  }
  const Wrap atEnd = s.wrap != Wrap::inherit ? s.wrap : wrap != Wrap::inherit ? wrap : s.clip->wrap;
  if (const std::optional<float> shown = s.advance(*this, s.clip, *s.clip, atEnd, seconds))
    curves_.write(object(), *s.clip, *shown);
}

void ClipPlayer::playQueued() {
  const Ref<ClipState> next = state(queue_.front());
  if (next &&
      std::any_of(states_.begin(), states_.end(), [&](const auto& s) { return s->enabled && s->layer == next->layer; }))
    return;
  const std::vector<std::string> later(queue_.begin() + 1, queue_.end());
  if (next) startClip(*next, Stop::SameLayer, 0);
  queue_ = later;
}

}  // namespace engine
