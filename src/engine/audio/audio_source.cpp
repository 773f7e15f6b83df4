#include "engine/audio/audio_source.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/sound_device.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"

namespace engine {

REGISTER(AudioSource)

void AudioSource::setVolume(float volume) {
  volume_ = std::clamp(volume, 0.f, 1.f);
  if (voice_) voice_->volume = heardVolume();
}

void AudioSource::setMute(bool on) {
  mute_ = on;
  if (voice_) voice_->volume = heardVolume();
}

void AudioSource::setLoop(bool on) {
  if (on == loop_) return;
  if (!isPlaying()) stop();
  if (startedAt_ && !on) *startedAt_ += std::floor((gameClock().realTime - *startedAt_) / length_) * length_;
  loop_ = on;
  if (voice_) voice_->loop = on;
}

void AudioSource::play() {
  stop();
  if (!activeAndEnabled() || !clip_) return;
  startedAt_ = gameClock().realTime;
  length_ = clip_->length;
  if (SoundDevice* const device = SoundDevice::current()) voice_ = device->play(clip_->sound, heardVolume(), loop_);
}

void AudioSource::stop() {
  if (voice_ && isPlaying()) voice_->stopped = true;  // a clip that has ended by the clock isn't cut off
  voice_.reset();
  startedAt_.reset();
}

bool AudioSource::isPlaying() const {
  return startedAt_ && (loop_ || gameClock().realTime < *startedAt_ + double(length_));
}

void AudioSource::onStarted() {
  if (playOnCreation) play();
}

void decodeAhead(const Ref<SoundClip>& clip) {
  SoundDevice* const device = SoundDevice::current();
  if (!device || !clip || clip->sound->decoded) return;
  if (const std::shared_ptr<Voice> unheard = device->play(clip->sound, 0, false)) unheard->stopped = true;
}

Ref<AudioSource> playOnce(const Ref<SoundClip>& clip, Vec3 point) {
  if (!clip) return {};
  const Ref<SceneObject> object = create(clip->name);
  object->setPosition(point);
  const Ref<AudioSource> source = object->add<AudioSource>();
  source->setClip(clip);
  source->play();
  destroyAfter(object, clip->length);
  return source;
}

}  // namespace engine
