// SceneShowRoom: the item panel. The item itself belongs to the model's SceneShowRoomItem, which GlowInspector edits,
// too.
#include "battle/fx/item_transfrom_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/ui/text.h"
#include "tools/showroom/scene_show_room.h"
#include "tools/showroom/scene_show_room_item.h"
#include "tools/showroom/show_room_models.h"
#include "tools/tool_panel.h"

using namespace engine;

namespace {

// Looks up the visible model at each call, so the handlers follow a change of model. There must be
// a model.
SceneShowRoomItem& itemOf(const SceneShowRoom& room) {
  return *room.modelManager->GetModel()->get<SceneShowRoomItem>();
}

// Returns a reference into the model's own Offset, through which changeValue writes. If neither
// position nor rotation is chosen, it is the scale.
Vec3& chosenPart(const SceneShowRoom& room) {
  SceneShowRoomItem::Offset& offset = itemOf(room).item;
  return room.togglePosition->isOn() ? offset.Position : room.toggleRotation->isOn() ? offset.Rotation : offset.Scale;
}

}  // namespace

// Clears the options before changeItem, so that no selection of the previous model is equipped on
// the new one. Models without items pass through changeItem, too, which hides both panels.
void SceneShowRoom::heroSelect() {
  SceneShowRoomItem& fitting = itemOf(*this);
  const TableRow<StageUnitScript>& unit = fitting.selectHeroScript;
  const bool hasItems = fitting.EquipItemNames.size() > 1;
  ItemSelect->clearOptions();
  changeItem();
  notHero->setActive(unit && !Unit::isHeroDirectionKind(unit->kind));
  if (!hasItems) return;
  ItemSelect->setOptions(fitting.EquipItemNames);
  // The unit can't be null here, as only models with a unit have more than one entry in their
  // list.
  const ItemTransfromScript::Part part = ItemTransfromScript::GET_PART(unit->id);
  (part == ItemTransfromScript::Bone ? bone : part == ItemTransfromScript::Right ? rightHand : leftHand)->setOn(true);
}

void SceneShowRoom::changeItem() {
  itemOf(*this).DestroyEquipItemsObject();
  nothingItem->setActive(false);
  setTransfrom->setActive(false);
  equipHand();
}

void SceneShowRoom::equipHand() {
  if (ItemSelect->selected() == 0) return;
  SceneShowRoomItem& fitting = itemOf(*this);
  fitting.SelectItemIndex = ItemSelect->selected();
  if (leftHand->isOn())
    fitting.EquipLeftHand();
  else if (rightHand->isOn())
    fitting.EquipRightHand();
  else
    fitting.EquipBone();
  // An exclusive item also shows this notice instead of the fields, since equip leaves its object
  // empty.
  nothingItem->setActive(!fitting.item.object);
  setTransfrom->setActive(bool(fitting.item.object));
  toggleChange();
}

void SceneShowRoom::toggleChange() {
  // Keeps changeValue from storing a half-filled vector. When the fields go from position (1, 2,
  // 3) to rotation (0, 90, 0), they hold (0, 2, 3) after the first one.
  changingToggleValue = true;
  tools::showVector(inputs, chosenPart(*this));
  changingToggleValue = false;
}

void SceneShowRoom::changeValue() {
  const std::optional<Vec3> typed = tools::vectorIn(inputs);
  // Input that isn't a full vector yet is ignored, and the item keeps its last transform.
  if (changingToggleValue || !typed) return;
  chosenPart(*this) = *typed;
  itemOf(*this).UpdateTransform();
}

void SceneShowRoom::clickSave() {
  tools::attempt(*status, [this] {
    if (itemOf(*this).clickSave()) status->setText("Saved item_transfrom.json");
  });
}
