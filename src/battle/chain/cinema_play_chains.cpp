// CinemaPlay: the two paper chains that close over the picture, hold it, and break. All waits count real time.
#include "battle/chain/cinema_play.h"
#include "battle/fx/fx_effect.h"
#include "battle/fx/game_time_manager.h"
#include "core/sound/sound_manager.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/clock.h"

using namespace engine;

namespace {

constexpr float lag = 0.3f;     // seconds that the second chain is behind the first
constexpr float lingering = 1;  // seconds that the pieces stay after they have fallen

// Returns the length of the clip.
float play(const GameObject& chain, const char* clip, float speed) {
  chain->setActive(true);
  float length = 0;
  for (const Ref<ClipPlayer>& player : chain->getAllInChildren<ClipPlayer>()) {
    const Ref<ClipState> state = player->state(clip);
    state->speed = speed;
    player->play(clip);
    length = std::max(length, state->length());
  }
  return length;
}

void show(const GameObject& effect, float speed) {
  effect->setActive(true);
  effect->get<FxEffect>()->setSpeed(speed);
}

}  // namespace

Sequence CinemaPlay::ChainDirectionStart() {
  SoundManager::instance()->PlayUILoopSound(SoundManager::chain_chain);
  co_await closeChains(true);
}

Sequence CinemaPlay::ChainDirectionEnd() {
  SoundManager::instance()->PlayUILoopSoundStop();
  SoundManager::instance()->PlayUISound(SoundManager::chain_end);
  co_await breakChains(1 / timeScale);
}

Sequence CinemaPlay::ChainDirectionStartSkip() {
  timeScale = GameTimeManager::CHAIN_VALUE;
  return closeChains(false);
}
Sequence CinemaPlay::ChainDirectionEndSkip() { return breakChains(1); }

Sequence CinemaPlay::closeChains(bool hasEffects) {
  const float speed = 1 / timeScale;
  chainAttackEffectCamera->setActive(true);
  if (hasEffects) show(mainChainEffect, speed);
  const float length = play(mainChain, "start", speed);
  co_await realSeconds(lag);
  play(subChain, "start", speed);
  co_await realSeconds(length - lag);

  mainChainEffect->setActive(false);
  if (hasEffects) show(mainChainEffect1, speed);
  play(mainChain, "idle", speed);
  co_await realSeconds(lag);
  play(subChain, "idle", speed);
}

Sequence CinemaPlay::breakChains(float speed) {
  mainChainEffect1->setActive(false);
  show(mainChainEffect2, speed);
  const float length = play(mainChain, "end", speed);
  co_await realSeconds(lag);
  play(subChain, "end", speed);
  co_await realSeconds(length - lag + lingering);
  mainChain->setActive(false);
  co_await realSeconds(lag);
  hideChains();
}

void CinemaPlay::hideChains() const {
  SoundManager::instance()->PlayUILoopSoundStop();
  for (const GameObject& part :
       {mainChain, subChain, mainChainEffect, mainChainEffect1, mainChainEffect2, chainAttackEffectCamera})
    part->setActive(false);
}
