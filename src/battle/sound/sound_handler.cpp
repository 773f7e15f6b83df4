#include "battle/sound/sound_handler.h"

#include "battle/ai/stage_ai_handler.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/actor_fx_event.h"
#include "battle/numbers/stage_unit_status.h"
#include "core/sound/sound_manager.h"
#include "data/player/hero_data.h"
#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(SoundHandler)

void SoundHandler::onCreated() {
  resourcemanager = battle::hub();
  if (!resourcemanager) return;
  skillAudio = object().getOrAdd<AudioSource>();
  skillAudio->playOnCreation = false;
  for (Source* source : {&skillAudio1, &hitCriticalAudio, &hitAudio, &cheerAudio, &deathAudio, &comeAudio})
    *source = object().add<AudioSource>();
}

void SoundHandler::onEnabled() {
  if (!aihandler) aihandler = object().get<StageAIHandler>();
  if (!actorFxEvent) actorFxEvent = object().get<ActorFxEvent>();
}

Ref<SoundManager> SoundHandler::soundManager() const {
  return resourcemanager ? resourcemanager->soundMananger : nullptr;
}

float SoundHandler::play(const Source& source, Voice voice, const HeroData& data) const {
  const Ref<SoundManager> sounds = soundManager();
  return sounds ? SoundManager::PlayAudioClip(source, (*sounds.*voice)(data), false) : 0;
}

float SoundHandler::Come(const HeroData& data) { return play(comeAudio, &SoundManager::GetComeSound, data); }
float SoundHandler::Cheer(const HeroData& data) { return play(cheerAudio, &SoundManager::GetCheerSound, data); }
float SoundHandler::cheerLength(const HeroData& data) const {
  const Ref<SoundManager> sounds = soundManager();
  const Ref<SoundClip> cheer = sounds ? sounds->GetCheerSound(data) : nullptr;
  return cheer ? cheer->length : 0;
}
float SoundHandler::Death(const HeroData& data) { return play(deathAudio, &SoundManager::GetDeathSound, data); }
float SoundHandler::GetHit(const HeroData& data) { return play(deathAudio, &SoundManager::GetGetHitSound, data); }
float SoundHandler::Shout(const HeroData& data) { return play(nextSkillAudio(), &SoundManager::GetShoutSound, data); }

float SoundHandler::Skill(const HeroData& data, int skillNum) {
  const Source& source = nextSkillAudio();
  const Ref<SoundManager> sounds = soundManager();
  return sounds ? SoundManager::PlayAudioClip(source, sounds->GetSkillSound(data, skillNum), true) : 0;
}

void SoundHandler::CheerLooping(const HeroData& data) {
  if (Cheer(data) > 0) cheerAudio->setLoop(true);
}

void SoundHandler::turnOffCheer() {
  if (cheerAudio) cheerAudio->stop();
}

void SoundHandler::PlayHitSound(int atkType) {
  const StageUnitStatus& status = *object().get<StageUnitStatus>();
  playHit(atkType, status.isDie() ? 0 : int(status.herodata->GetDefenceKind()));
}

void SoundHandler::PlayMissSound(int atkType) { playHit(atkType, 0); }

void SoundHandler::playHit(int atkType, int defenceKind) const {
  if (const Ref<SoundManager> sounds = soundManager())
    SoundManager::PlayAudioClip(hitAudio, sounds->GetHitSound(atkType, defenceKind), true);
}

void SoundHandler::PlayHitCriticalSound() {
  if (const Ref<SoundManager> sounds = soundManager())
    SoundManager::PlayAudioClip(hitCriticalAudio, sounds->GetUISound(SoundManager::hit_critical), true);
}

void SoundHandler::Attack(int atkType) {
  Units targets;
  GetTargets(targets);
  for (const GameObject& target : targets)
    if (const Ref<SoundHandler> hit = target ? target->get<SoundHandler>() : nullptr) hit->PlayHitSound(atkType);
}

void SoundHandler::GetTargets(std::vector<GameObject>& targets) const {
  if (aihandler)
    aihandler->getDamageTarget(targets);
  else if (actorFxEvent)
    targets = actorFxEvent->getTargets();
}
