// Plays one clip at a time. `isPlaying` follows the clock, so that a run without sound behaves the same. Sounds keep
// their speed while the game's time is slowed or stands still.
#pragma once

#include <memory>
#include <optional>

#include "engine/audio/sound_clip.h"
#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

struct Voice;

class AudioSource : public Component {
  COMPONENT(AudioSource, Component)

  bool playOnCreation = false;

  // Takes effect with the next `play`; a playing clip continues.
  void setClip(const Ref<SoundClip>& clip) { clip_ = clip; }
  const Ref<SoundClip>& clip() const { return clip_; }
  void setVolume(float volume);  // 0 to 1
  float volume() const { return volume_; }
  void setMute(bool on);
  // Applies to the playing clip, too: it repeats from now on, or ends after this round.
  void setLoop(bool on);
  bool loop() const { return loop_; }

  // Stops the playing clip, and plays `clip()`. Does nothing while the source is hidden or disabled, which also stops a
  // playing clip.
  void play();
  void stop();
  bool isPlaying() const;

  FIELDS((clip_, "clip"), (volume_, "volume"), (mute_, "mute"), (loop_, "loop"), playOnCreation)

 private:
  void onStarted() override;
  void onDisabled() override { stop(); }
  float heardVolume() const { return mute_ ? 0 : volume_; }

  Ref<SoundClip> clip_;
  float volume_ = 1;
  bool mute_ = false;
  bool loop_ = false;

  std::optional<double> startedAt_;  // real time
  float length_ = 0;                 // of the playing clip
  std::shared_ptr<Voice> voice_;     // nullptr without a sound device
};

// Decodes a sound before it is played. Music takes a while; sounds that are played meanwhile and aren't decoded yet
// have to wait.
void decodeAhead(const Ref<SoundClip>& clip);

// Plays the clip on a source of its own, which is destroyed when the sound has ended. Returns null without a clip.
Ref<AudioSource> playOnce(const Ref<SoundClip>& clip, Vec3 point);

}  // namespace engine
