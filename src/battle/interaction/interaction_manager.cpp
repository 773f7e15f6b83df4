#include "battle/interaction/interaction_manager.h"

#include <algorithm>
#include <utility>

#include "battle/ai/stage_ai_handler.h"
#include "battle/commands/life_commands.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/fx_effect_util.h"
#include "battle/hud/battle_manager.h"
#include "battle/interaction/interaction_ui_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/sound/stage_sound_manager.h"
#include "battle/units/stage_animation_handler.h"
#include "core/assets/object_pool.h"
#include "core/base/mathfx.h"
#include "core/ui/layer_canvas.h"
#include "engine/device/input.h"
#include "engine/physics/collider.h"
#include "engine/physics/queries.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/pointer.h"
#include "engine/view/camera.h"

using namespace engine;
using namespace battle;

REGISTER(InteractionManager)
REGISTER(InteractionHandler)

namespace {

GameObject showEffect(const std::string& name, const GameObject& crystal) {
  const GameObject effect = ObjectPool::Instance()->loadingprefabs->getPrefab("crystal_portal_001_" + name);
  return FxEffectUtil::MakeFxEffectAtActorNode(effect, crystal);
}

Vec3 centerOf(const Units& units) {
  Vec3 sum(0);
  for (const GameObject& unit : units) sum += unit->position();
  return sum / float(std::max<std::size_t>(units.size(), 1));
}

int quadrantOf(Vec3 place, Vec3 center) { return (place.z > center.z ? 0 : 2) + (place.x > center.x ? 1 : 0); }

// Removes a random unit from the list. The battle's random numbers decide, so that a replay picks the same unit. With
// some seeds they can be negative.
GameObject takeAny(Units& units) {
  const int count = int(units.size());
  const auto picked = units.begin() + std::abs(Mathfx::Range(0, count));
  const GameObject unit = *picked;
  units.erase(picked);
  return unit;
}

// Whether the press is for the interface, and not for the battlefield. Texts and gauges that follow the units don't
// count, nor does the button that closes a hero's details, because it covers the whole battlefield.
bool isButtonClick() {
  const Ref<Control> control = selectedControl();  // a control also takes presses a little beside its visible area
  const GameObject over = control ? GameObject(control->object()) : elementAt(canvasPoint(input().pointer()));
  return over && over->name != "CloseInfoButton" && !over->isWithin(*hub()->StageUI);
}

bool isFallen(const Ref<InteractionHandler>& handler) { return !handler || handler->IsDie(); }

}  // namespace

void InteractionManager::InitInteraction() {
  interactionUIManager = hub()->BattleUI->getInChildren<InteractionUIManager>();
  interactions.clear();
  interactionEffect.SetAllClearEffect(kind);
  hub()->battleManager->SetInteractionClickAction(interactionUIManager->whileAlive(&InteractionUIManager::ClickHero));
  hub()->battleManager->SetInteractionButton(true);
}

void InteractionManager::SetInteracionEffect() {
  interactionHandlers.clear();
  std::erase_if(interactions, [](const GameObject& unit) { return !unit; });
  const Vec3 center = centerOf(interactions);
  for (int done = 0; !interactions.empty(); ++done) {
    const GameObject unit = takeAny(interactions);
    const int slot = freeSlot(quadrantOf(unit->position(), center));
    const Ref<InteractionHandler> handler = interactionHandlers[slot] = unit->getOrAdd<InteractionHandler>();
    handler->InitInteraction(slot);
    handler->SetRandomEffect(kind, done);
    interactionUIManager->SetInteractionObjectEffect(slot, done);
  }
}

// Returns the wanted slot, or the first free one if another crystal has it. A map should have one crystal in each
// quadrant; a fifth isn't shown in the popup.
int InteractionManager::freeSlot(int wanted) const {
  int slot = interactionHandlers.contains(wanted) ? 0 : wanted;
  while (interactionHandlers.contains(slot)) ++slot;
  return slot;
}

Ref<InteractionHandler> InteractionManager::GetInteractionHandler(int slot) const {
  const auto found = interactionHandlers.find(slot);
  return found == interactionHandlers.end() ? nullptr : found->second;
}

bool InteractionManager::IsInteractionMode() const {
  return interactionUIManager && interactionUIManager->object().activeInTree();
}

// Whether the popup may open. It slows the battle down, so it may not once the battle is over: the end waits for the
// usual speed.
bool InteractionManager::mayOpen() const {
  const Ref<StagePlayController> controller = battle::play();
  return interactionUIManager && !IsInteractionMode() && controller && controller->isStart && !controller->isOver;
}

void InteractionManager::onFrame() {
  if (!input().pointerWentDown() || isButtonClick() || !mayOpen()) return;
  if (hub()->BattleUI->get<LayerCanvas>()->isHidden()) return;  // a cut-scene covers the battlefield
  for (const Hit& hit : rayCast(camera()->getMainCamera()->rayThrough(input().pointer())))
    if (const Ref<InteractionHandler> handler = hit.collider->object().get<InteractionHandler>())
      return OpenInteractionUI(*handler);
}

void InteractionManager::OpenInteractionUI(const InteractionHandler& handler) {
  if (!handler.IsDie()) interactionUIManager->OpenUI(handler.interactionUIIndex);
}

void InteractionManager::CloseInteractionUI() {
  if (interactionUIManager) interactionUIManager->CloseUI();
}

void InteractionManager::toggleInteractionUI() {
  if (mayOpen()) return interactionUIManager->OpenUI(-1);
  CloseInteractionUI();
}

void InteractionManager::RemoveAttackerOnDie(const Ref<StageAIHandler>& hero) {
  for (const auto& [slot, handler] : interactionHandlers) {
    if (IsInteractionMode()) interactionUIManager->RemoveWorkingHero(hero->status->GetHeroData(), slot);
    if (handler) handler->RemoveInteractionAttacker(hero);
  }
}

void InteractionManager::CheckAllObjectsDeath() {
  if (!std::ranges::all_of(interactionHandlers, [](const auto& each) { return isFallen(each.second); })) return;
  if (std::exchange(isAllClear, true)) return;  // one hit may destroy the last two
  hub()->battleManager->SetInteractionButton(false);
  object().get<StageSoundManager>()->StartInteractionDestructionSound();
  for (const auto& [slot, handler] : interactionHandlers)
    if (handler) showEffect("buff00", handler->object());
  interactionEffect.AddBuffToTargetList();
}

// ---- InteractionHandler

void InteractionHandler::InitInteraction(int slot) {
  interactionUIIndex = slot;
  interactionAttackerAIHandlers.clear();
  object().get<StageAnimationHandler>()->SetState(ActorState::IDLE);
}

void InteractionHandler::SetRandomEffect(InteractionEffect::INTERACTION_KIND kind, int index) {
  interactionEffect.SetRandomEffect(object(), kind, index);
  idleEffect = showEffect("idle0" + std::to_string(index), object());
}

void InteractionHandler::AddInteractionAttackers(const Hero& hero) {
  if (IsDie() || IsInteractionAttacker(hero)) return;
  interactionAttackerAIHandlers.push_back(hero);
  hero->SetInteractionMode(object(), true);
}

void InteractionHandler::RemoveInteractionAttacker(Hero hero) {
  if (IsDie() || std::erase(interactionAttackerAIHandlers, hero) == 0) return;
  if (hero) hero->SetInteractionMode(object(), false);
}

void InteractionHandler::RemoveAllInteractionAttacker() {
  for (const Hero& hero : std::exchange(interactionAttackerAIHandlers, {}))
    if (hero) hero->SetInteractionMode(object(), false);
}

bool InteractionHandler::IsInteractionAttacker(const Hero& hero) const {
  return std::ranges::count(interactionAttackerAIHandlers, hero) > 0;
}

bool InteractionHandler::IsDie() const { return object().get<StageUnitStatus>()->isDie(); }

void InteractionHandler::CheckDie(const GameObject& attacker, int damage) {
  const bool isOver = play()->isOver;
  if (!isOver) object().get<StageUnitStatus>()->updateCurrentHP(damage);
  Command::send(object(), commands::Death{isOver ? GameObject() : attacker});
}

// Plays no sound, because the clip of the crystal's death does.
void InteractionHandler::PlayDeath() {
  if (play()->isOver) return;
  interactionEffect.AddBuffToTargetList();
  RemoveAllInteractionAttacker();
  hub()->interactionManager->CloseInteractionUI();
  if (idleEffect) ObjectPool::Instance()->doDestroy(std::exchange(idleEffect, nullptr));
  showEffect("death00", object());
  hub()->interactionManager->CheckAllObjectsDeath();
}
