/*
 * Turns figures into real battle units and shows one per stand. ModelManager first copies a figure
 * for each unit and skin that has a resource; makeUnits then gives the children their handlers and
 * hides them. From there on, current makes the selected one visible and step moves the selection.
 * ModelManager aims anew after each step of its own, while a change of dummy needs a call of aim
 * from outside.
 */
#include "tools/showroom/show_room_models.h"

#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/fx/actor_fx_event.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "core/assets/resources.h"
#include "data/player/hero_data.h"
#include "data/tables/skin_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/physics/body.h"
#include "engine/scene/world.h"
#include "tools/showroom/scene_show_room_item.h"

using namespace engine;

REGISTER(ShowRoomStand)
REGISTER(TargetManager)
REGISTER(ModelManager)

namespace {

// Figures that belong to no unit get the numbers of this one, as StageUnitStatus is given hero
// data in any case.
constexpr int fallbackUnit = 1;

void makeUnit(SceneObject& model) {
  const TableRow<StageUnitScript> unit = StageUnitScript::ofFigure(model.name);
  const Ref<Body> body = model.getOrAdd<Body>();
  body->gravity = true;
  body->kinematic = false;
  // Gravity is on, but the fixed height keeps the unit from falling, and no push can tip it over.
  body->frozen = Body::PositionY | Body::Rotations;
  model.getOrAdd<StageAIHandler>();
  model.add<StageBuffHandler>();
  model.add<StageUnitStatus>()->SetHeroData(std::make_shared<HeroData>(unit ? unit->id : fallbackUnit, 0, 0));
  // Started by hand, after the other handlers have been added and while the model is still hidden.
  model.getOrAdd<StageAnimationHandler>()->doStart();
}

}  // namespace

void ShowRoomStand::makeUnits() {
  for (int i = 0; i < object().childCount(); ++i) {
    _models.push_back(object().child(i));
    _models.back()->setActive(false);
    makeUnit(*_models.back());
  }
}

// Also switches the model on. This is how the first one appears after makeUnits has hidden them
// all.
GameObject ShowRoomStand::current() const {
  if (_models.empty()) return nullptr;
  const GameObject& model = _models[std::size_t(_selectedModel)];
  model->setActive(true);
  return model;
}

void ShowRoomStand::step(int by) {
  if (_models.empty()) return;
  current()->setActive(false);
  // Adding the size keeps the remainder from becoming negative: with 5 models, a step of -1 from 0
  // gives (0 - 1 + 5) % 5 = 4.
  _selectedModel = (_selectedModel + by + int(_models.size())) % int(_models.size());
  current();
}

std::vector<GameObject> TargetManager::GetTargets() const {
  // Called for its side effect, so that one of the returned dummies is visible.
  current();
  return _models;
}

// Needs at least one dummy, as current returns null without any.
Vec3 TargetManager::GetTargetPos() const { return current()->position(); }

void ModelManager::addAllModels() {
  const auto addModel = [this](const std::string& name, float size) {
    // Skips a name that is already a child, so units that share a prefab get one model, and also a
    // name without a resource.
    const GameObject model = object().find(name) ? nullptr : Resources::Load<SceneObject>(name);
    if (!model) return;
    const GameObject added = copy(model, &object());
    // The name has to be exact, since makeUnit and SceneShowRoomItem derive the unit from it, and
    // the latter also the skin.
    added->name = name;
    added->setLocalScale(Vec3(size));
  };
  for (const TableRow<StageUnitScript>& unit : StageUnitScript::GET_LIST()) {
    addModel(unit->prefab, unit->size);
    for (const TableRow<SkinScript>& skin : SkinScript::GET_LIST_FROM_HERO(unit->id))
      addModel(format("{0}_{1}", unit->prefab, skin->ID), unit->size);
  }
}

void ModelManager::InitModels() {
  makeUnits();
  for (const GameObject& model : _models) model->add<SceneShowRoomItem>();
  aim();
}

void ModelManager::NextModel() {
  step(1);
  aim();
}

void ModelManager::PrevModel() {
  step(-1);
  aim();
}

// Makes the visible model aim at the visible dummy. The hidden dummies must not be hit.
void ModelManager::aim() const {
  const GameObject model = current(), target = targetManager->GetTarget();
  if (!model || !target) return;
  model->get<StageAIHandler>()->setTarget(target);
  model->get<ActorFxEvent>()->setTargets({target});
}

void ModelManager::addBuff(int id) {
  addBuffIdList.push_back(id);
  current()->get<StageBuffHandler>()->addActiveBuffShowRoom(id, nullptr);
}

void ModelManager::removeAllBuff() {
  // The exchange empties the list while the loop runs over its old content. A buff added twice is
  // in it twice and is removed twice.
  for (const int id : std::exchange(addBuffIdList, {}))
    current()->get<StageBuffHandler>()->removeActiveBuffShowRoom(id);
}
