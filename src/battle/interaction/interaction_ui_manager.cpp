#include "battle/interaction/interaction_ui_manager.h"

#include <algorithm>

#include "battle/ai/stage_ai_handler.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/fx/game_time_manager.h"
#include "battle/hud/battle_manager.h"
#include "battle/interaction/interaction_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "core/assets/resources.h"
#include "core/ui/face_sprite.h"
#include "data/player/hero_data.h"
#include "engine/base/random.h"
#include "engine/motion/animator.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"

using namespace engine;
using battle::hub;

REGISTER(InteractionUIObject)
REGISTER(InteractionUIManager)

namespace {

constexpr float iconScale = 72;

Ref<InteractionHandler> crystalAt(int slot) { return hub()->interactionManager->GetInteractionHandler(slot); }
bool stands(const Ref<InteractionHandler>& crystal) { return crystal && !crystal->IsDie(); }
int workersAt(int slot) { return stands(crystalAt(slot)) ? int(crystalAt(slot)->GetAttackers().size()) : 0; }

// Returns the hero's index among those at this crystal; -1 if the hero isn't there.
int positionAt(int slot, const SharedRef<HeroData>& hero) {
  for (int i = 0; i < workersAt(slot); ++i)
    if (const auto& ai = crystalAt(slot)->GetAttackers()[std::size_t(i)]; ai && ai->status->GetHeroData() == hero)
      return i;
  return -1;
}

float lengthOf(const SceneObject& animated, std::string_view clip) {
  const Motion* const motion = animated.get<Animator>()->clip(clip);
  return motion ? motion->length : 0;
}

Sequence hideAfter(GameObject popup, float realTime) {
  co_await realSeconds(realTime);
  if (popup) popup->setActive(false);
  hub()->gameTimeManager->SetTimeType(GameTimeManager::INTERACTION, false);
}

}  // namespace

void InteractionUIManager::OpenUI(int slot) {
  closing.stop();
  hub()->battleManager->CloseHeroInfo();
  object().setActive(true);
  selectedIndex = slot < 0 ? GetRandomIndex() : slot;
  InitUI();
  object().get<Animator>()->play("InteractionPopupOn");
  after(lengthOf(object(), "InteractionPopup"), &InteractionUIManager::SetTime);
}

void InteractionUIManager::InitUI() {
  for (int slot = 0; slot < slotCount(); ++slot)
    shownAt(slot)->SetData(slot == selectedIndex, crystalAt(slot),
                           [this, slot](int portrait) { RemoveWorkingHero(portrait, slot); });
}

void InteractionUIManager::SetTime() { hub()->gameTimeManager->SetTimeType(GameTimeManager::INTERACTION, true); }

// Closing runs on the hub, because the battle screen may be hidden meanwhile, and the battle must get its usual speed
// back.
void InteractionUIManager::CloseUI() {
  if (!object().active() || closing.running()) return;
  cancel(&InteractionUIManager::SetTime);
  object().get<Animator>()->play("InteractionPopupOff");
  closing = hub()->start(hideAfter(object(), lengthOf(object(), "InteractionPopup")));
}

// Returns the crystal with the most heroes at work; if there are none, a random crystal that hasn't fallen; -1 if all
// have.
int InteractionUIManager::GetRandomIndex() const {
  std::vector<int> standing;
  for (int slot = 0; slot < slotCount(); ++slot)
    if (stands(crystalAt(slot))) standing.push_back(slot);
  if (standing.empty()) return -1;
  const int busiest = *std::ranges::max_element(standing, {}, workersAt);
  return workersAt(busiest) > 0 ? busiest : standing[std::size_t(randomInt(0, int(standing.size())))];
}

void InteractionUIManager::ClickInteractionObject(int slot) {
  selectedIndex = slot;
  for (int each = 0; each < slotCount(); ++each) shownAt(each)->SetSelected(each == slot);
}

void InteractionUIManager::ClickHero(const SharedRef<HeroData>& hero) {
  const bool worksAtSelected = positionAt(selectedIndex, hero) >= 0;
  for (int slot = 0; slot < slotCount(); ++slot) RemoveWorkingHero(hero, slot);
  if (!worksAtSelected) AddWorkingHero(hero);
}

void InteractionUIManager::AddWorkingHero(const SharedRef<HeroData>& hero) {
  if (!shownAt(selectedIndex) || !stands(crystalAt(selectedIndex))) return;
  for (const GameObject& unit : battle::heroes()->heros) {
    StageAIHandler* const ai = StageAIHandler::of(unit);
    if (!ai || ai->status->GetHeroData() != hero || ai->status->isEnd()) continue;
    crystalAt(selectedIndex)->AddInteractionAttackers(ai);
    return RefreshUI(selectedIndex);
  }
}

void InteractionUIManager::RemoveWorkingHero(const SharedRef<HeroData>& hero, int slot) {
  RemoveWorkingHero(positionAt(slot, hero), slot);
}

void InteractionUIManager::RemoveWorkingHero(int portrait, int slot) {
  if (!shownAt(slot) || portrait < 0 || portrait >= workersAt(slot)) return;
  RefreshRemoveHero(slot, portrait);
  crystalAt(slot)->RemoveInteractionAttacker(crystalAt(slot)->GetAttackers()[std::size_t(portrait)]);
}

void InteractionUIManager::SetInteractionObjectEffect(int slot, int index) {
  if (shownAt(slot)) shownAt(slot)->SetEffect(index);
}

Ref<InteractionUIObject> InteractionUIManager::shownAt(int slot) const {
  return slot >= 0 && slot < slotCount() ? interactionObjects[std::size_t(slot)] : nullptr;
}

// ---- InteractionUIObject

void InteractionUIObject::SetData(bool isSelected, const Ref<InteractionHandler>& handler,
                                  std::function<void(int)> clickAction) {
  interactionHandler = handler;
  heroClickAction = std::move(clickAction);
  SetSelected(isSelected);
  if (stands(handler)) return RefreshHeroes();
  showFallen();
}

void InteractionUIObject::SetSelected(bool isSelected) { selectedImage->setActive(isSelected); }

void InteractionUIObject::SetEffect(int index) {
  const GameObject icon = Resources::Load<SceneObject>("ui_Stones_ef0" + std::to_string(index));
  if (!icon) return;
  objectEffect = copy(icon, object());
  objectEffect->setLocalScale(Vec3(iconScale));
}

void InteractionUIObject::showFallen() {
  objectImage->setMaterial(hub()->grayscaleMat);
  if (objectEffect) objectEffect->setActive(false);
  heroSet->setActive(false);
  object().get<Button>()->setInteractable(false);
}

void InteractionUIObject::RefreshHeroes() {
  leaving.stop();
  if (!stands(interactionHandler)) return showFallen();
  const auto& workers = interactionHandler->GetAttackers();
  heroSet->setActive(!workers.empty());
  for (std::size_t i = 0; i < heroes.size(); ++i) {
    if (i >= workers.size())
      heroes[i]->object().parent()->setActive(false);
    else if (workers[i] && !workers[i]->status->isEnd())
      showPortrait(*heroes[i], *workers[i]->status->GetHeroData());
  }
}

void InteractionUIObject::showPortrait(Button& portrait, const HeroData& hero) const {
  SceneObject& place = *portrait.object().parent();
  const bool wasShown = place.active();
  place.setActive(true);
  portrait.object().getInChildren<Image>()->setSprite(faceSprite(hero.GetFace()));
  portrait.object().get<Animator>()->play("InteractionPopupHeroOn", wasShown ? 1 : 0);
}

void InteractionUIObject::animateLeaving(int portrait) {
  if (leaving.running()) RefreshHeroes();
  SceneObject& face = heroes.at(std::size_t(portrait))->object();
  face.get<Animator>()->play("InteractionPopupHeroOff");
  leaving = start(refreshAfter(lengthOf(face, "InteractionPopupHero")));
}

Sequence InteractionUIObject::refreshAfter(float realTime) {
  co_await realSeconds(realTime);
  RefreshHeroes();
}

void InteractionUIObject::ClickPortrait(int portrait) {
  if (heroClickAction && !leaving.running()) heroClickAction(portrait);
}
