// The sounds of a battle that belong to no unit, and the heroes' talk: now and then one of the player's says something,
// with a bubble over its head. Stands beside the battle's hub.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "engine/audio/audio_source.h"

class HeroData;
class SoundManager;

class StageSoundManager : public engine::Component {
  COMPONENT(StageSoundManager, engine::Component)
  using Source = engine::Ref<engine::AudioSource>;
  using Heros = std::vector<GameObject>;

  void StartInteractionDestructionSound();  // goes round until another one plays
  // A story's sound, with a chance in percent.
  void StartWaveSound(const std::string& id_, int value);
  // These give the seconds that it takes; 0 without a sound.
  float StartBoxSound();
  float StartHeroSound(const HeroData& data);
  void EndAllAudios(const std::function<void(const Source& source)>& reduceBGM);

  // Shows or hides the bubble, unless one of these heroes speaks.
  void turnSpeechImage(const Heros& heros, bool flag) const;

  void onCreated() override;
  void onFrame() override;

 private:
  engine::Ref<SoundManager> soundManager() const;
  void findLivingHeros(Heros& heros) const;
  GameObject chooseSpeaker(Heros& heros);
  engine::Sequence speak(GameObject speaker);
  engine::Sequence lowerMusic(float time);
  engine::Sequence showBubble(GameObject speaker, float time);

  Source audioSource;  // of stage effects
  Source heroAudioSource;
  Source bossAudioSource;
  Source boxAudioSource;

  float speechTime = 0;           // since somebody might have spoken
  engine::SequenceHandle speech;  // one at a time
  Heros speechUnits;              // who has spoken, until all have
  int speechRound = 0;            // how often all have: in each a hero says another of its lines
  GameObject beforeSpeechUnit;    // who spoke last
  GameObject hero, bubble;        // while it shows
  bool isFadingOut = false;       // with the music; the battle is over, or the player leaves it
};
