// Sounds of a battle that belong to no unit, and the heroes' talk: now and then one of the player's heroes says
// something, with a bubble over its head. On the same object as the battle's hub.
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

  void StartInteractionDestructionSound();  // loops until a story's sound replaces it, or the battle ends
  // Plays a story's sound, with a chance of `value` + 1 percent.
  void StartWaveSound(const std::string& id_, int value);
  // These return the length of the sound in seconds; 0 if there is none.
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
  engine::Sequence showBubble(GameObject speaker, float time);

  Source audioSource;  // for effects of the stage
  Source heroAudioSource;
  Source bossAudioSource;
  Source boxAudioSource;

  float speechTime = 0;           // seconds since the last chance to speak
  engine::SequenceHandle speech;  // only one hero speaks at a time
  Heros speechUnits;              // heroes that have spoken in this round
  int speechRound = 0;            // in each round a hero says another of its lines
  GameObject beforeSpeechUnit;    // the hero that spoke last
  GameObject hero, bubble;        // the speaker and the bubble, while it is shown
  bool isFadingOut = false;  // set when the sounds fade out with the music: the battle is over, or the player leaves it
};
