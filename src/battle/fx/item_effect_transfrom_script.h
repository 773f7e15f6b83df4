// Table row: the glow effects of an item, or of a legendary skin's weapon, and the bones that they are attached to.
#pragma once

#include <string>
#include <string_view>

#include "core/base/game_object.h"
#include "engine/base/fields.h"

class ItemEffectTransfromScript {
 public:
  int item_id = 0;                               // the item's ImageID; 0 for a skin
  int skin_id = 0;                               // 0 for an item
  std::string left_bone_name, left_effect_name;  // empty: no effect there
  std::string right_bone_name, right_effect_name;
  float left_postion_x = 0, left_postion_y = 0, left_postion_z = 0;
  float left_rotation_x = 0, left_rotation_y = 0, left_rotation_z = 0;  // degrees
  float left_scale_x = 1, left_scale_y = 1, left_scale_z = 1;
  float right_postion_x = 0, right_postion_y = 0, right_postion_z = 0;
  float right_rotation_x = 0, right_rotation_y = 0, right_rotation_z = 0;
  float right_scale_x = 1, right_scale_y = 1, right_scale_z = 1;
  FIELDS(item_id, skin_id, left_bone_name, left_effect_name, right_bone_name, right_effect_name, left_postion_x,
         left_postion_y, left_postion_z, left_rotation_x, left_rotation_y, left_rotation_z, left_scale_x, left_scale_y,
         left_scale_z, right_postion_x, right_postion_y, right_postion_z, right_rotation_x, right_rotation_y,
         right_rotation_z, right_scale_x, right_scale_y, right_scale_z)

  static bool INIT();
  static bool IS_INIT();
  // Return nullptr if there is no glow. The pointer is valid until the table changes.
  static const ItemEffectTransfromScript* GET_ITEM(int itemId);
  static const ItemEffectTransfromScript* GET_SKIN(int skinId);

  // Sets the level of the glows that are part of a model: 0 to 2, or -1 for none.
  static void SET_EFFECT_PUBLIC(engine::SceneObject& model, int itemEffectIndex);
  // Attach the glows of an exclusive item, or of a legendary skin, to the hero's bones.
  static void SET_EFFECT_ITEM(engine::SceneObject& hero, int itemId);
  static void SET_EFFECT_SKIN(engine::SceneObject& hero, int skinId, int itemEffectIndex);
  // Finds a bone by name. Hidden parts of the model are left out, such as the weapons that it doesn't carry now.
  static GameObject FIND_BONE(const engine::SceneObject& hero, std::string_view name);

  // For the editor: replace or add an entry, with the current transforms of the effects. `left` and `right` may be
  // nullptr.
  static void SET_ITEM_DATA(const GameObject& left, const GameObject& right, int itemId, const std::string& leftBone,
                            const std::string& rightBone);
  static void SET_SKIN_DATA(const GameObject& left, const GameObject& right, int skinId, const std::string& leftBone,
                            const std::string& rightBone);
  static void SAVE();
};
