#include "battle/fx/item_transfrom_script.h"

#include <algorithm>
#include <optional>
#include <set>

#include "battle/fx/item_effect_transfrom_script.h"
#include "battle/fx/json_table.h"
#include "core/assets/object_pool.h"
#include "data/tables/item_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/layers.h"
#include "engine/scene/world.h"
#include "engine/view/renderer.h"

using namespace engine;

namespace {

const JsonTable<ItemTransfromScript> table("item_transfrom", ItemTransfromScript::INIT);
std::optional<std::vector<ItemTransfromScript>> entries;

const ItemTransfromScript* find(int heroId) {
  if (!entries) return nullptr;
  const auto own = std::ranges::find(*entries, heroId, &ItemTransfromScript::hero_id);
  if (own != entries->end()) return &*own;
  const TableRow<StageUnitScript> unit = StageUnitScript::GET(heroId);
  if (!unit) return nullptr;
  const auto alike = std::ranges::find(*entries, unit->prefab, &ItemTransfromScript::name);
  return alike != entries->end() && alike->hero_id != 0 ? &*alike : nullptr;
}

constexpr int lastCommonKind = 9;  // higher kinds belong to one hero each

std::string without(std::string name, std::string_view suffix) {
  if (const std::size_t at = name.find(suffix); at != name.npos) name.erase(at, suffix.size());
  return name;
}

// Returns the bone that holds the item. If the model has a second skeleton, it is the hand of that one.
GameObject boneFor(const SceneObject& hero, ItemTransfromScript::Part part) {
  const auto bone = [&hero](const std::string& name) { return ItemEffectTransfromScript::FIND_BONE(hero, name); };
  if (part == ItemTransfromScript::Bone) return bone("Bone001");
  if (part != ItemTransfromScript::Left && part != ItemTransfromScript::Right) return nullptr;
  const std::string hand = part == ItemTransfromScript::Right ? " R Hand" : " L Hand";
  const GameObject second = bone("Bip002" + hand);
  return second ? second : bone("Bip001" + hand);
}

void emptyHand(const SceneObject& bone) {
  for (int i = bone.childCount() - 1; i >= 0; --i)
    if (bone.child(i)->name.find("Finger") == std::string::npos) destroy(bone.child(i));
}

// Shows the item's weapon among those that are part of the model, in the item's material.
void equipExclusiveItem(SceneObject& hero, const ItemScript& item, const SceneObject& itemModel) {
  const std::string weapons = without(without(hero.name, "(Clone)"), "_ui") + "_weapon_";
  for (const int id : ItemTransfromScript::GET_ITEM_ID_BY_KIND(ItemScript::GET(item.ImageID)->KindID))
    if (const GameObject weapon = hero.find(weapons + std::to_string(id))) weapon->setActive(id == item.ImageID);

  const GameObject shown = hero.find(weapons + std::to_string(item.ImageID));
  if (!shown) return;
  ItemEffectTransfromScript::SET_EFFECT_PUBLIC(*shown, item.GetItemEffectIndex());
  const Ref<Renderer> own = shown->get<Renderer>(), items = itemModel.getInChildren<Renderer>();
  if (own && items) own->setMaterial(items->sharedMaterial);
}

// Attaches the item's grip, with the item below it, to the hand's bone. Returns the grip.
GameObject attach(const GameObject& itemModel, const GameObject& bone, int heroId) {
  const GameObject instance = copy(itemModel);
  const GameObject grip = instance->find("w001");
  if (grip) {
    if (const GameObject mesh = instance->find(itemModel->name)) mesh->setParent(grip, Keep::World);
    emptyHand(*bone);
    grip->setParent(bone);
    grip->setLocalPosition(ItemTransfromScript::GET_POSITION(heroId));
    grip->setLocalRotation(fromEuler(ItemTransfromScript::GET_ROTATION(heroId)));
    grip->setLocalScale(ItemTransfromScript::GET_SCALE(heroId));
    grip->setLayerOfTree(layerNamed("light_set"));
  }
  destroy(instance);
  return grip;
}

}  // namespace

bool ItemTransfromScript::INIT() {
  entries = table.read();
  if (!entries) return false;
  std::set<int> heroes;
  for (const ItemTransfromScript& entry : *entries)
    if (!heroes.insert(entry.hero_id).second) {
      table.complain("hero " + std::to_string(entry.hero_id) + " is there twice");
      entries.reset();
      return false;
    }
  return true;
}

bool ItemTransfromScript::IS_INIT() { return entries.has_value(); }

const std::vector<ItemTransfromScript>& ItemTransfromScript::GET_LIST() {
  static const std::vector<ItemTransfromScript> none;
  return entries ? *entries : none;
}

Vec3 ItemTransfromScript::GET_POSITION(int heroId) {
  const ItemTransfromScript* const entry = find(heroId);
  return entry ? Vec3(entry->postionX, entry->postionY, entry->postionZ) : Vec3(0);
}

Vec3 ItemTransfromScript::GET_ROTATION(int heroId) {
  const ItemTransfromScript* const entry = find(heroId);
  return entry ? Vec3(entry->rotationX, entry->rotationY, entry->rotationZ) : Vec3(0);
}

Vec3 ItemTransfromScript::GET_SCALE(int heroId) {
  const ItemTransfromScript* const entry = find(heroId);
  return entry ? Vec3(entry->scaleX, entry->scaleY, entry->scaleZ) : Vec3(1);
}

ItemTransfromScript::Part ItemTransfromScript::GET_PART(int heroId) {
  const ItemTransfromScript* const entry = find(heroId);
  return entry ? entry->part : Left;
}

void ItemTransfromScript::SET(const ItemTransfromScript& entry) {
  if (!entries) return;
  const auto old = std::ranges::find(*entries, entry.hero_id, &ItemTransfromScript::hero_id);
  (old != entries->end() ? *old : entries->emplace_back()) = entry;
}

void ItemTransfromScript::SET(const SceneObject& item, int heroId, const std::string& heroName, Part part) {
  const Vec3 at = item.localPosition(), turn = item.localEuler(), scale = item.localScale();
  SET({heroId, heroName, part, at.x, at.y, at.z, turn.x, turn.y, turn.z, scale.x, scale.y, scale.z});
}

// A table that could not be read is not overwritten.
void ItemTransfromScript::SAVE() {
  if (entries) table.write(*entries);
}

bool ItemTransfromScript::IS_PRIVATE_ITEM(int itemId) {
  const TableRow<ItemScript> item = ItemScript::GET(itemId);
  return item && item->KindID > lastCommonKind;
}

std::vector<int> ItemTransfromScript::GET_ITEM_ID_BY_KIND(int itemKind) {
  std::vector<int> pictures;
  for (const TableRow<ItemScript>& item : ItemScript::GET_LIST())
    if (item->KindID == itemKind && itemKind > lastCommonKind) pictures.push_back(item->ImageID);
  return pictures;
}

GameObject ItemTransfromScript::EQUIP_ITEM(const GameObject& hero, int heroId, const ItemScript* item, Part part,
                                           bool IsChangeItem) {
  if (!hero) return nullptr;
  const int level = item ? item->GetItemEffectIndex() : -1;
  if (!item || !IsChangeItem) {
    ItemEffectTransfromScript::SET_EFFECT_PUBLIC(*hero, level);
    return nullptr;
  }
  const GameObject itemModel =
      ObjectPool::Instance()->loadingprefabs->getPrefab("item_" + std::to_string(item->ImageID));
  if (!itemModel) return nullptr;
  if (IS_PRIVATE_ITEM(item->ImageID)) {
    equipExclusiveItem(*hero, *item, *itemModel);
    ItemEffectTransfromScript::SET_EFFECT_ITEM(*hero, item->ID);
    return nullptr;
  }
  const GameObject bone = boneFor(*hero, part == Auto ? GET_PART(heroId) : part);
  const GameObject grip = bone ? attach(itemModel, bone, heroId) : nullptr;
  if (grip) ItemEffectTransfromScript::SET_EFFECT_PUBLIC(*hero, level);
  return grip;
}
