// The voice of a battle's unit, and the blows that land on it. A kind of sound has one source or two: a new one
// takes the place of the last, or of the one before. Outside of battles a unit is silent.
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

  // These give the seconds that it takes; 0 without a sound.
  float Come(const HeroData& data);
  float Cheer(const HeroData& data);
  float cheerLength(const HeroData& data) const;  // without a sound
  float Death(const HeroData& data);
  float GetHit(const HeroData& data);
  float Skill(const HeroData& data, int skillNum);  // casting
  float Shout(const HeroData& data);

  void CheerLooping(const HeroData& data);
  void turnOffCheer();

  // A blow with such a weapon, as it sounds on this unit's armour.
  void PlayHitSound(int atkType);
  void PlayMissSound(int atkType);
  void PlayHitCriticalSound();
  // The blow that it deals, on all whom it hits.
  void Attack(int atkType);

  void onCreated() override;
  void onEnabled() override;

 private:
  using Voice = engine::Ref<engine::SoundClip> (SoundManager::*)(const HeroData& hero);

  engine::Ref<SoundManager> soundManager() const;
  float play(const Source& source, Voice voice, const HeroData& data) const;
  const Source& placed(const Source& source) const;
  void playHit(int atkType, int defenceKind);
  void GetTargets(std::vector<GameObject>& targets) const;
  const Source& nextSkillAudio() { return ++count % 2 ? skillAudio1 : skillAudio; }

  // Two of a unit's castings and shouts may overlap.
  Source skillAudio, skillAudio1;
  Source hitCriticalAudio;
  Source hitAudio, hitAudio1;  // in turn, or quick blows would cut each other off before they land
  Source cheerAudio;
  Source deathAudio;  // also of being hit
  Source comeAudio;
  int count = 0;  // castings and shouts so far

  engine::Ref<StageResourceManager> resourcemanager;
  engine::Ref<StageAIHandler> aihandler;
  engine::Ref<ActorFxEvent> actorFxEvent;
};
