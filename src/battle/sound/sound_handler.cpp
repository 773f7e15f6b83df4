#include "battle/sound/sound_handler.h"

#include "battle/ai/stage_ai_handler.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/actor_fx_event.h"
#include "battle/fx/camera_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "core/sound/sound_manager.h"
#include "core/sound/takes.h"
#include "data/player/hero_data.h"
#include "engine/physics/queries.h"
#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(SoundHandler)

namespace {

// Random variation of the pitch, as a share.
constexpr float voiceSpread = 0.03f;
constexpr float blowSpread = 0.07f;

}  // namespace

void SoundHandler::onCreated() {
  resourcemanager = battle::hub();
  if (!resourcemanager) return;
  skillAudio = object().getOrAdd<AudioSource>();
  skillAudio->playOnCreation = false;
  for (Source* source : {&skillAudio1, &hitCriticalAudio, &hitAudio, &hitAudio1, &cheerAudio, &deathAudio, &comeAudio})
    *source = object().add<AudioSource>();
  for (const Source& voice : {skillAudio, skillAudio1, cheerAudio, deathAudio, comeAudio})
    voice->pitchSpread = voiceSpread;
  for (const Source& blow : {hitCriticalAudio, hitAudio, hitAudio1}) blow->pitchSpread = blowSpread;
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
  return sounds ? SoundManager::PlayAudioClip(panned(source), (*sounds.*voice)(data), false) : 0;
}

// Pans the sound to where the unit is on the screen; to the middle in a chain attack.
const SoundHandler::Source& SoundHandler::panned(const Source& source) const {
  const Ref<CameraManager> camera = battle::camera();
  const bool isOnField = camera && !(aihandler && aihandler->isChainAttackDirection);
  source->side = isOnField ? camera->sideOf(object().position()) : 0;
  return source;
}

float SoundHandler::Come(const HeroData& data) { return play(comeAudio, &SoundManager::GetComeSound, data); }
float SoundHandler::Cheer(const HeroData& data) { return play(cheerAudio, &SoundManager::GetCheerSound, data); }
float SoundHandler::cheerLength(const HeroData& data) const {
  const Ref<SoundManager> sounds = soundManager();
  const Ref<SoundClip> cheer = sounds ? sounds->GetCheerSound(data) : nullptr;
  return cheer ? cheer->length : 0;
}
float SoundHandler::Death(const HeroData& data) { return play(deathAudio, &SoundManager::GetDeathSound, data); }
float SoundHandler::Shout(const HeroData& data) { return play(nextSkillAudio(), &SoundManager::GetShoutSound, data); }

float SoundHandler::GetHit(const HeroData& data) {
  const Ref<SoundManager> sounds = soundManager();
  return sounds ? playLeastRecentTake(panned(deathAudio), sounds->GetGetHitSound(data), false) : 0;
}

float SoundHandler::Skill(const HeroData& data, int skillNum) {
  const Source& source = nextSkillAudio();
  const Ref<SoundManager> sounds = soundManager();
  return sounds ? SoundManager::PlayAudioClip(panned(source), sounds->GetSkillSound(data, skillNum), true) : 0;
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

void SoundHandler::playHit(int atkType, int defenceKind) {
  const Ref<SoundManager> sounds = soundManager();
  if (!sounds) return;
  std::swap(hitAudio, hitAudio1);
  playLeastRecentTake(panned(hitAudio), sounds->GetHitSound(atkType, defenceKind), true);
}

void SoundHandler::PlayHitCriticalSound() {
  if (const Ref<SoundManager> sounds = soundManager())
    playLeastRecentTake(panned(hitCriticalAudio), sounds->GetUISound(SoundManager::hit_critical), true);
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
