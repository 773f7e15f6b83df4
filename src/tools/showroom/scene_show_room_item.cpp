/*
 * Dresses one model and keeps the transforms of what it wears. When the component is added, it
 * derives the unit, the skin and the list of possible items from the object's name; equip later
 * attaches the chosen item and looks up its glows. Each Offset pairs an object with editable
 * vectors, which reach the object only through apply. A null object means that there is nothing to
 * edit or save. Glows of a legendary skin belong to the model itself, so hasSkinGlow protects them
 * whenever items change.
 */
#include "tools/showroom/scene_show_room_item.h"

#include "battle/fx/item_effect_transfrom_script.h"
#include "data/tables/item_script.h"
#include "data/tables/skin_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/base/number.h"
#include "engine/scene/world.h"

using namespace engine;
using Glows = ItemEffectTransfromScript;

REGISTER(SceneShowRoomItem)

namespace {

// Finds an attached glow by the last part of its resource path: "fx/Flame" leads to the child
// "Flame(Clone)" of the bone. Without a slash, rfind returns npos, and adding 1 wraps around to 0,
// so the whole name is used. Returns null if a name is empty or the bone isn't found.
GameObject glowOn(const SceneObject& model, const std::string& boneName, const std::string& effect) {
  const GameObject bone = boneName.empty() || effect.empty() ? nullptr : Glows::FIND_BONE(model, boneName);
  return bone ? bone->find(effect.substr(effect.rfind('/') + 1) + "(Clone)") : nullptr;
}

// A number without a variant changes nothing, instead of hiding all of them.
void showVariant(const GameObject& glow, const char* tag, int variant) {
  const GameObject variants = glow ? glow->findByName(tag) : nullptr;
  if (!variants || !variants->child(variant)) return;
  for (int i = 0; i < variants->childCount(); ++i) variants->child(i)->setActive(i == variant);
}

// Works because a glow is a direct child of its bone. A missing glow gives an empty name.
std::string boneOf(const GameObject& glow) { return glow ? glow->parent()->name : ""; }

}  // namespace

// Takes a snapshot of the local transform. Null gives the default Offset: no object, no shift,
// scale 1.
SceneShowRoomItem::Offset SceneShowRoomItem::Offset::of(const GameObject& object) {
  return object ? Offset{object, object->localPosition(), object->localEuler(), object->localScale()} : Offset{};
}

void SceneShowRoomItem::Offset::apply() const {
  if (!object) return;
  object->setLocalPosition(Position);
  object->setLocalRotation(fromEuler(Rotation));
  object->setLocalScale(Scale);
}

// Entry 0 means "no item" and is put into both lists, so that an index in EquipItemNames also fits
// itemIds. A model without a unit keeps just this entry.
void SceneShowRoomItem::onAdded() {
  EquipItemNames = {"없음"};
  itemIds = {0};
  const std::string& model = object().name;
  selectHeroScript = StageUnitScript::ofFigure(model);
  if (!selectHeroScript) return;
  Name = selectHeroScript->name;
  // A figure whose name differs from the unit's prefab shows a skin, with the ID after the
  // underscore: "Figure_12" gives 12. The ID is 0 if no number can be read.
  if (model != selectHeroScript->prefab) skinId = parseInt(model.substr(model.find('_') + 1)).value_or(0);

  // A choice of items exists only for units of a hero kind with a default item, and consists of
  // the items that share its KindID.
  const TableRow<ItemScript> own = ItemScript::GET(selectHeroScript->default_item);
  if (own && Unit::isHeroDirectionKind(selectHeroScript->kind)) {
    IsExclusive = ItemTransfromScript::IS_PRIVATE_ITEM(own->ID);
    for (const TableRow<ItemScript>& each : ItemScript::GET_LIST()) {
      if (each->KindID != own->KindID) continue;
      EquipItemNames.push_back(format("{0}, {1}", each->ID, each->GetName()));
      itemIds.push_back(each->ID);
    }
  }

  const TableRow<SkinScript> skin = SkinScript::GET(skinId);
  if (!skin || skin->Rank != UIDefine::LEGENDARY) return;
  ExistItem = IsExclusive = hasSkinGlow = true;
  Glows::SET_EFFECT_SKIN(object(), skinId, 0);
  // Comes after SET_EFFECT_SKIN, since glowOn finds only glows that already hang on their bones.
  SetEffectObject(Glows::GET_SKIN(skinId));
}

// ---- Items

void SceneShowRoomItem::SelectItem() {
  // The index is tested before the script is read: a model without a unit has a null script, but
  // also no index except 0.
  if (SelectItemIndex != 0) equip(ItemTransfromScript::GET_PART(selectHeroScript->id));
}

void SceneShowRoomItem::EquipItem() { SelectItem(); }

// Equips the selected item. An exclusive item is part of the model: it is only made visible and gets its glows, so
// `item` stays empty.
void SceneShowRoomItem::equip(ItemTransfromScript::Part to) {
  if (SelectItemIndex == 0) return;
  // Must happen before `item` and the glows are overwritten below, as takeOff finds the old
  // objects through them.
  takeOff();
  part = to;
  itemId = itemIds.at(std::size_t(SelectItemIndex));
  item = Offset::of(ItemTransfromScript::EQUIP_ITEM(&object(), selectHeroScript->id, ItemScript::GET(itemId).get(),
                                                    part, !hasSkinGlow));
  ExistItem = item.object || IsExclusive;
  if (!hasSkinGlow && ItemTransfromScript::IS_PRIVATE_ITEM(itemId)) SetEffectObject(Glows::GET_ITEM(itemId));
}

// Stops before the glows if they come from the skin, because these must outlast every change of
// item.
void SceneShowRoomItem::takeOff() {
  destroy(item.object);
  if (hasSkinGlow) return;
  destroy(EffectL.object);
  destroy(EffectR.object);
}

void SceneShowRoomItem::DestroyEquipItemsObject() {
  takeOff();
  // Without an item, only the glow of a skin is left to edit.
  ExistItem = hasSkinGlow;
  SelectItemIndex = 0;
}

bool SceneShowRoomItem::clickSave() const {
  if (SelectItemIndex == 0 || !item.object || !ItemTransfromScript::IS_INIT()) return false;
  // SET gets the object and not the vectors of the Offset, so edits are saved only once
  // UpdateTransform has applied them. They are stored for the part that was equipped last.
  ItemTransfromScript::SET(*item.object, selectHeroScript->id, selectHeroScript->prefab, part);
  ItemTransfromScript::SAVE();
  return true;
}

// ---- Glows

void SceneShowRoomItem::SetEffectObject(const Glows* entry) {
  // Without an entry, the previous Offsets stay as they are.
  if (!entry) return;
  EffectL = Offset::of(glowOn(object(), entry->left_bone_name, entry->left_effect_name));
  EffectR = Offset::of(glowOn(object(), entry->right_bone_name, entry->right_effect_name));
}

void SceneShowRoomItem::EffectLOn(int variant) const { showVariant(EffectL.object, "TagItemEffectL", variant); }
void SceneShowRoomItem::EffectROn(int variant) const { showVariant(EffectR.object, "TagItemEffectR", variant); }

// Saves nothing if the model has no glow, as an empty entry would replace the saved one.
bool SceneShowRoomItem::clickEffectSave() const {
  const GameObject &left = EffectL.object, &right = EffectR.object;
  if ((!left && !right) || !Glows::IS_INIT()) return false;
  // The same two glows are stored under the skin's ID if they come from the skin, otherwise under
  // the ID of the equipped item.
  if (hasSkinGlow)
    Glows::SET_SKIN_DATA(left, right, skinId, boneOf(left), boneOf(right));
  else
    Glows::SET_ITEM_DATA(left, right, itemId, boneOf(left), boneOf(right));
  Glows::SAVE();
  return true;
}
