/*
 * Holds both managers for the whole run of the program and switches a pointer between them, so
 * getInstance() has an object to return at any time. PickOffItem is shared by both.
 */
#include "battle/fx/actor_fx_event_manager.h"

#include "battle/fx/item_transfrom_script.h"
#include "battle/units/battle_actor_fx_event_manager.h"
#include "battle/units/stage_actor_fx_event_manager.h"
#include "engine/scene/scene_object.h"

using namespace engine;

namespace {

BattleActorFxEventManager showRoom;
StageActorFxEventManager stage;
IActorFxEventManager* installed = &showRoom;

}  // namespace

void ActorFxEventManager::setManager(bool IsShowRoom) {
  installed = IsShowRoom ? static_cast<IActorFxEventManager*>(&showRoom) : &stage;
}

IActorFxEventManager& ActorFxEventManager::getInstance() { return *installed; }

void IActorFxEventManager::PickOffItem(int isPickOff, int id, const GameObject& mainBone, const GameObject& item,
                                       const GameObject& itemEquipParent) {
  if (!item || !mainBone || !itemEquipParent) return;
  // Keep::World leaves the item where it is when it is detached. On the way back its local
  // position, scale and rotation come from the table by id.
  if (isPickOff == 1) return item->setParent(mainBone, Keep::World);
  item->setParent(itemEquipParent);
  item->setLocalPosition(ItemTransfromScript::GET_POSITION(id));
  item->setLocalScale(ItemTransfromScript::GET_SCALE(id));
  item->setLocalRotation(fromEuler(ItemTransfromScript::GET_ROTATION(id)));
}
