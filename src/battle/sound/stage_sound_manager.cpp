#include "battle/sound/stage_sound_manager.h"

#include <algorithm>

#include "battle/ai/stage_ai_handler.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/hud/bubble_talk_handler.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_unit_controller.h"
#include "core/assets/object_pool.h"
#include "core/sound/music_ending.h"
#include "core/sound/sound_manager.h"
#include "data/player/hero_data.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/random.h"
#include "engine/base/split.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"

using namespace engine;

REGISTER(StageSoundManager)

namespace {

constexpr float speechInterval = 2;    // seconds of game time between two chances to speak
constexpr int speechChance = 8;        // in percent, for each hero that lives
constexpr float silencedByEnd = 0.5f;  // share of the volume that a voice loses each second after the battle
constexpr float bubbleHeight = 2;      // above the speaker's feet

std::string lineOf(const HeroData& hero, int round) {
  const auto lines = split(hero.UNIT_SCRIPT->hero_speech, ';');
  return std::string(lines[std::size_t(round) % lines.size()]);
}

}  // namespace

void StageSoundManager::onCreated() {
  for (Source* source : {&audioSource, &heroAudioSource, &bossAudioSource, &boxAudioSource})
    *source = object().add<AudioSource>();
  listen(musicEnding, &StageSoundManager::EndAllAudios);
}

Ref<SoundManager> StageSoundManager::soundManager() const {
  return object().get<StageResourceManager>()->soundMananger;
}

void StageSoundManager::StartInteractionDestructionSound() {
  SoundManager::PlayAudioLoopClip(audioSource, soundManager()->GetSound("destruction_crystal", "EffectSound/"), false);
}

void StageSoundManager::StartWaveSound(const std::string& id_, int value) {
  if (randomInt(0, 100) <= value) soundManager()->PlayEffectSound(audioSource, id_);
}

float StageSoundManager::StartBoxSound() {
  return SoundManager::PlayAudioClip(boxAudioSource, soundManager()->GetBoxDeathSound(), false);
}

float StageSoundManager::StartHeroSound(const HeroData& data) {
  return SoundManager::PlayAudioClip(heroAudioSource, soundManager()->GetHeroSound(data), false);
}

void StageSoundManager::EndAllAudios(const std::function<void(const Source& source)>& reduceBGM) {
  isFadingOut = true;
  for (const Source& source : {audioSource, heroAudioSource, bossAudioSource, boxAudioSource}) reduceBGM(source);
}

void StageSoundManager::onFrame() {
  const Ref<StagePlayController> battle = battle::play();
  if (!battle || !battle->isStart || battle->isOver || speech.running()) return;
  speechTime += gameClock().frameTime;
  if (speechTime <= speechInterval) return;
  Units heros;
  findLivingHeros(heros);
  if (randomInt(0, 100) < speechChance * int(heros.size()))
    speech = start(speak(chooseSpeaker(heros)));
  else
    speechTime = 0;
}

void StageSoundManager::findLivingHeros(Heros& heros) const {
  object().get<StageResourceManager>()->unitController->GetBlueTeam(false, heros);
  std::erase_if(heros, [](const GameObject& unit) { return unit->get<StageUnitStatus>()->isEnd(); });
}

// Returns a random hero that hasn't spoken in this round. When all have, returns nullptr once and begins a new round.
// No hero speaks twice in a row while there are others.
GameObject StageSoundManager::chooseSpeaker(Heros& heros) {
  std::erase_if(heros, [this](const GameObject& unit) { return std::ranges::count(speechUnits, unit) > 0; });
  if (heros.empty()) {
    speechUnits.clear();
    ++speechRound;
    return {};
  }
  if (heros.size() > 1) std::erase(heros, beforeSpeechUnit);
  return heros[std::size_t(randomInt(0, int(heros.size())))];
}

// If no speaker was chosen, or the speaker is dead or hidden by now, speechTime isn't reset, so the next chance comes
// at once.
Sequence StageSoundManager::speak(GameObject speaker) {
  if (!speaker) co_return;
  co_await until([] {
    const Ref<StagePlayController> battle = battle::play();
    return battle && battle->isPlay && !battle->isEvent;
  });
  speechUnits.push_back(speaker);
  beforeSpeechUnit = speaker;
  if (!speaker || !speaker->activeInTree() || speaker->get<StageUnitStatus>()->isDie()) co_return;

  float time = isFadingOut ? 0 : StartHeroSound(*speaker->get<StageUnitStatus>()->herodata);
  if (time > 0) start(showBubble(speaker, time));
  for (; time > 0; time -= gameClock().frameTime) {
    const Ref<StagePlayController> battle = battle::play();
    if (battle && battle->isOver)
      heroAudioSource->setVolume(heroAudioSource->volume() - silencedByEnd * gameClock().frameTime);
    co_await nextFrame();
  }
  speechTime = 0;
}

Sequence StageSoundManager::showBubble(GameObject speaker, float time) {
  const Ref<ObjectPool> pool = ObjectPool::Instance();
  hero = speaker;
  bubble = pool->doInstantiate(pool->loadingprefabs->getPrefab("talk_02"));
  const Ref<BubbleTalkHandler> talk = bubble->get<BubbleTalkHandler>();
  talk->InitBubble(false);
  talk->StandOver(speaker, bubbleHeight);
  talk->SetBubbleText(lineOf(*speaker->get<StageUnitStatus>()->herodata, speechRound), true);

  const auto goesOn = [&] { return speaker && speaker->activeInTree() && !speaker->get<StageAIHandler>()->isEnd(); };
  for (; time > 0 && goesOn(); time -= gameClock().frameTime) co_await nextFrame();
  pool->doDestroy(std::exchange(bubble, nullptr));
}

void StageSoundManager::turnSpeechImage(const Heros& heros, bool flag) const {
  if (!bubble || std::ranges::count(heros, hero) > 0) return;
  bubble->get<BubbleTalkHandler>()->ShowParts(flag);
}
