#include "battle/fx/item_effect_transfrom_script.h"

#include <algorithm>
#include <optional>
#include <tuple>

#include "battle/fx/item_transfrom_script.h"
#include "battle/fx/json_table.h"
#include "core/assets/resources.h"
#include "data/tables/item_script.h"
#include "data/tables/skin_script.h"
#include "engine/scene/world.h"

using namespace engine;
using Script = ItemEffectTransfromScript;

namespace {

const JsonTable<Script> table("item_effect_transfrom", Script::INIT);
std::optional<std::vector<Script>> entries;

// Returns the first entry with this id; nullptr if there is none.
const Script* find(int Script::* field, int id) {
  if (!entries || id <= 0) return nullptr;
  const auto entry = std::ranges::find(*entries, id, field);
  return entry == entries->end() ? nullptr : &*entry;
}

// Shows one level of a glow. The object named `tag` has one child for each level.
void showLevel(const SceneObject& model, std::string_view tag, int level) {
  const GameObject levels = Script::FIND_BONE(model, tag);
  for (int i = 0; levels && i < levels->childCount(); ++i) levels->child(i)->setActive(i == level);
}

struct Glow {
  const std::string &bone, &effect;
  const char* tag;
  Vec3 position, rotation, scale;
};

void SET_EFFECT(const SceneObject& hero, int level, const Glow& glow) {
  if (glow.bone.empty() || glow.effect.empty()) return;
  const GameObject bone = Script::FIND_BONE(hero, glow.bone);
  const GameObject effect = bone ? Resources::Load<SceneObject>(glow.effect) : nullptr;
  if (!effect) return;
  const GameObject instance = copy(effect, bone);
  instance->setLocalPosition(glow.position);
  instance->setLocalRotation(fromEuler(glow.rotation));
  instance->setLocalScale(glow.scale);
  showLevel(*instance, glow.tag, level);
}

void hangGlows(const SceneObject& hero, int level, const Script& e) {
  SET_EFFECT(hero, level,
             {e.left_bone_name, e.left_effect_name, "TagItemEffectL",
              Vec3(e.left_postion_x, e.left_postion_y, e.left_postion_z),
              Vec3(e.left_rotation_x, e.left_rotation_y, e.left_rotation_z),
              Vec3(e.left_scale_x, e.left_scale_y, e.left_scale_z)});
  SET_EFFECT(hero, level,
             {e.right_bone_name, e.right_effect_name, "TagItemEffectR",
              Vec3(e.right_postion_x, e.right_postion_y, e.right_postion_z),
              Vec3(e.right_rotation_x, e.right_rotation_y, e.right_rotation_z),
              Vec3(e.right_scale_x, e.right_scale_y, e.right_scale_z)});
}

std::string templateOf(const SceneObject& effect) { return effect.name.substr(0, effect.name.find("(Clone)")); }

void store(Vec3 value, float& x, float& y, float& z) { std::tie(x, y, z) = std::tie(value.x, value.y, value.z); }

Script setData(const GameObject& left, const GameObject& right, const std::string& leftBone,
               const std::string& rightBone) {
  Script e;
  e.left_bone_name = leftBone;
  e.right_bone_name = rightBone;
  if (left) {
    e.left_effect_name = templateOf(*left);
    store(left->localPosition(), e.left_postion_x, e.left_postion_y, e.left_postion_z);
    store(left->localEuler(), e.left_rotation_x, e.left_rotation_y, e.left_rotation_z);
    store(left->localScale(), e.left_scale_x, e.left_scale_y, e.left_scale_z);
  }
  if (right) {
    e.right_effect_name = templateOf(*right);
    store(right->localPosition(), e.right_postion_x, e.right_postion_y, e.right_postion_z);
    store(right->localEuler(), e.right_rotation_x, e.right_rotation_y, e.right_rotation_z);
    store(right->localScale(), e.right_scale_x, e.right_scale_y, e.right_scale_z);
  }
  return e;
}

void replace(int Script::* field, int id, Script entry) {
  if (!entries || id <= 0) return;
  std::erase_if(*entries, [&](const Script& old) { return old.*field == id; });
  entry.*field = id;
  entries->push_back(std::move(entry));
}

}  // namespace

bool Script::INIT() {
  entries = table.read();
  // An entry with an item's id belongs to the item, whatever skin it names.
  if (entries)
    for (Script& entry : *entries)
      if (entry.item_id >= 1) entry.skin_id = 0;
  return IS_INIT();
}

bool Script::IS_INIT() { return entries.has_value(); }

const Script* Script::GET_ITEM(int itemId) {
  const TableRow<ItemScript> item = ItemScript::GET(itemId);
  return item ? find(&Script::item_id, item->ImageID) : nullptr;
}

const Script* Script::GET_SKIN(int skinId) { return find(&Script::skin_id, skinId); }

void Script::SET_EFFECT_PUBLIC(SceneObject& model, int itemEffectIndex) {
  for (const char* tag : {"TagItemEffectR", "TagItemEffectL", "TagHeroEffectR", "TagHeroEffectL"})
    showLevel(model, tag, itemEffectIndex);
}

void Script::SET_EFFECT_ITEM(SceneObject& hero, int itemId) {
  const Script* const entry = GET_ITEM(itemId);
  if (entry && ItemTransfromScript::IS_PRIVATE_ITEM(itemId))
    hangGlows(hero, ItemScript::GET(itemId)->GetItemEffectIndex(), *entry);
}

void Script::SET_EFFECT_SKIN(SceneObject& hero, int skinId, int itemEffectIndex) {
  const TableRow<SkinScript> skin = SkinScript::GET(skinId);
  const Script* const entry = GET_SKIN(skinId);
  if (entry && skin && skin->Rank == UIDefine::LEGENDARY) hangGlows(hero, itemEffectIndex, *entry);
}

// Only the parts must be active: the model itself may still be hidden before its entrance.
GameObject Script::FIND_BONE(const SceneObject& hero, std::string_view name) {
  if (hero.name == name) return hero.findByName(name);
  for (const auto& part : hero.children())
    if (const GameObject found = part->active() ? FIND_BONE(*part, name) : nullptr) return found;
  return nullptr;
}

void Script::SET_ITEM_DATA(const GameObject& left, const GameObject& right, int itemId, const std::string& leftBone,
                           const std::string& rightBone) {
  if (const TableRow<ItemScript> item = ItemScript::GET(itemId))
    replace(&Script::item_id, item->ImageID, setData(left, right, leftBone, rightBone));
}

void Script::SET_SKIN_DATA(const GameObject& left, const GameObject& right, int skinId, const std::string& leftBone,
                           const std::string& rightBone) {
  replace(&Script::skin_id, skinId, setData(left, right, leftBone, rightBone));
}

// Writes the items' entries first. A table that could not be read is not overwritten.
void Script::SAVE() {
  if (!entries) return;
  std::vector<Script> ordered = *entries;
  std::ranges::stable_partition(ordered, [](const Script& entry) { return entry.item_id > 0; });
  table.write(ordered);
}
