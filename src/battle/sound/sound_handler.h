// Sounds of a unit in battle: its voice, and the hits that it takes. A new sound replaces the last one of its kind.
// Outside of battles a unit is silent.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "engine/audio/audio_source.h"

class ActorFxEvent;
class HeroData;
class SoundManager;
class StageAIHandler;
class StageResourceManager;

class SoundHandler : public engine::Component {
  COMPONENT(SoundHandler, engine::Component)
  using Source = engine::Ref<engine::AudioSource>;

  // These return the length of the sound in seconds; 0 if there is none.
  float Come(const HeroData& data);
  float Cheer(const HeroData& data);
  float cheerLength(const HeroData& data) const;  // without playing it
  float Death(const HeroData& data);
  float GetHit(const HeroData& data);
  float Skill(const HeroData& data, int skillNum);  // the sound of casting
  float Shout(const HeroData& data);

  void CheerLooping(const HeroData& data);
  void turnOffCheer();

  // Plays a hit with this type of weapon, as it sounds on this unit's armour.
  void PlayHitSound(int atkType);
  void PlayMissSound(int atkType);
  void PlayHitCriticalSound();
  // Plays the unit's own hit on all its targets.
  void Attack(int atkType);

  void onCreated() override;
  void onEnabled() override;

 private:
  using Voice = engine::Ref<engine::SoundClip> (SoundManager::*)(const HeroData& hero);

  engine::Ref<SoundManager> soundManager() const;
  float play(const Source& source, Voice voice, const HeroData& data) const;
  void playHit(int atkType, int defenceKind) const;
  void GetTargets(std::vector<GameObject>& targets) const;
  const Source& nextSkillAudio() { return ++count % 2 ? skillAudio1 : skillAudio; }

  // Used in turn for castings and shouts, so that two of them can overlap.
  Source skillAudio, skillAudio1;
  Source hitCriticalAudio;
  Source hitAudio;
  Source cheerAudio;
  Source deathAudio;  // also for the unit's cry when it is hit
  Source comeAudio;
  int count = 0;  // calls of Skill and Shout so far

  engine::Ref<StageResourceManager> resourcemanager;
  engine::Ref<StageAIHandler> aihandler;
  engine::Ref<ActorFxEvent> actorFxEvent;
};
