// The heroes of a defence between two rounds.
#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/fx/tween/texture_motions.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/ground.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/clock.h"
#include "engine/view/particles.h"
#include "modes/war_island/defence/defence_manager.h"

using namespace engine;
using namespace battle;

namespace {

constexpr float returnSpeed = 10;   // units per second
constexpr float longestStrike = 1;  // seconds that the others wait for a hero that is still attacking

struct Walker {
  Ref<StageAnimationHandler> hero;
  Vec3 home;
  double latestStart = gameClock().gameTime + double(longestStrike);
};

void setOut(const Walker& walker) {
  StageAnimationHandler& hero = *walker.hero;
  if (!hero.IsTransition(ActorState::MOVE)) return;
  hero.SetRotation(lookAlong(groundDirection(hero.object().position(), walker.home), hero.object().rotation()));
  hero.playDoMove(hero.getMovingSpeed(returnSpeed));
}

// Moves a hero by one frame. Returns true when it has arrived or has fallen.
bool step(const Walker& walker) {
  if (!walker.hero || walker.hero->status->isDie()) return true;
  if (walker.hero->GetNowState() != ActorState::MOVE) {
    const bool isLate = gameClock().gameTime > walker.latestStart;
    if (isLate) walker.hero->playIdle();
    setOut(walker);
    if (!isLate) return false;
  }
  SceneObject& hero = walker.hero->object();
  const Vec3 way = walker.home - hero.position();
  const float stride = returnSpeed * gameClock().frameTime;
  if (length(way) > stride) {
    hero.setPosition(hero.position() + normalized(way) * stride);
    return false;
  }
  hero.setPosition(walker.home);
  walker.hero->playIdle();
  walker.hero->SetRotation(noRotation);
  return true;
}

template <class Motion>
void switchAll(const SceneObject& object, bool isOn) {
  for (const Ref<Motion>& motion : object.getAllInChildren<Motion>()) motion->setEnabled(isOn);
}

}  // namespace

Units DefenceManager::standing() {
  Units heroes;
  hub()->unitController->GetBlueTeam(false, heroes);
  std::erase_if(heroes, [](const GameObject& hero) { return hero->get<StageUnitStatus>()->isDie(); });
  return heroes;
}

Sequence DefenceManager::PlayHeroOwnPlace() {
  camera()->playDefaultCamera();
  std::vector<Walker> walkers;
  for (const GameObject& hero : standing()) {
    const int slot = battle::heroes()->getHeroNo(hero);
    if (slot < 0) continue;
    StageAIHandler& ai = *StageAIHandler::of(hero);
    ai.isPause = true;  // otherwise the hero would walk to a supply box
    ai.stopMoveToTargetPhycis();
    ai.aniHandler->SetCollider(false);
    walkers.push_back({ai.aniHandler, play()->heroVecs()[std::size_t(slot)]});
    setOut(walkers.back());
  }
  while (!walkers.empty()) {
    co_await nextFrame();
    std::erase_if(walkers, step);
  }
  for (const GameObject& hero : standing()) hero->get<StageAnimationHandler>()->SetCollider(true);
  play()->isAllArrive = true;
}

void DefenceManager::setHeroAnimation(bool isPlay) {
  Units team;
  hub()->unitController->GetBlueTeam(true, team);
  for (const GameObject& unit : team) {
    if (!isPlay && unit->get<StageUnitStatus>()->isDie()) continue;  // its clip goes on, so that it leaves the field
    if (const Ref<ClipPlayer> clips = unit->get<ClipPlayer>()) clips->setEnabled(isPlay);
    setEffect(*unit, isPlay);
  }
  play()->isPlay = isPlay;
  isPlay ? play()->resumeBuffTimer() : play()->pauseBuffTimer();
}

void DefenceManager::setEffect(const SceneObject& unit, bool isPlay) {
  for (const StageBuffHandler::Effect& effect : unit.get<StageBuffHandler>()->effectList) {
    if (!effect.isShown()) continue;
    for (const Ref<ParticleSystem>& particles : effect.object->getAllInChildren<ParticleSystem>())
      isPlay ? particles->play() : particles->pause();
    switchAll<ClipPlayer>(*effect.object, isPlay);
    switchAll<Animator>(*effect.object, isPlay);
    switchAll<TexturePanner>(*effect.object, isPlay);
  }
  switchAll<TexturePanner>(unit, isPlay);
}
