#include "battle/fx/item_effect_transfrom_script.h"

#include <algorithm>
#include <optional>

#include "battle/fx/item_transfrom_script.h"
#include "battle/fx/json_table.h"
#include "core/resources.h"
#include "data/item_script.h"
#include "data/skin_script.h"
#include "engine/scene/world.h"

using namespace engine;
using Script = ItemEffectTransfromScript;

namespace {

const JsonTable<Script> table("item_effect_transfrom", Script::INIT);
std::optional<std::vector<Script>> entries;

// The first of several alike.
const Script* find(int Script::*field, int id) {
  if (!entries || id <= 0) return nullptr;
  const auto entry = std::ranges::find(*entries, id, field);
  return entry == entries->end() ? nullptr : &*entry;
}

// Below a tag a model has one child for each level of its glow.
void showLevel(const SceneObject& model, std::string_view tag, int level) {
  const Ref<SceneObject> levels = model.findByName(tag);
  for (int i = 0; levels && i < levels->childCount(); ++i) levels->child(i)->setActive(i == level);
}

struct Glow {
  const std::string &bone, &effect;
  const char* tag;
  Vec3 position, rotation, scale;
};

void SET_EFFECT(const SceneObject& hero, int level, const Glow& glow) {
  if (glow.bone.empty() || glow.effect.empty()) return;
  const Ref<SceneObject> bone = Script::FIND_BONE(hero, glow.bone);
  const Ref<SceneObject> effect = bone ? Resources::Load<SceneObject>(glow.effect) : nullptr;
  if (!effect) return;
  const Ref<SceneObject> instance = copy(effect, bone);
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

}  // namespace

bool Script::INIT() {
  entries = table.read();
  // An entry with an item's id is the item's, whatever skin it names.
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

Ref<SceneObject> Script::FIND_BONE(const SceneObject& hero, const std::string& name) { return hero.findByName(name); }
