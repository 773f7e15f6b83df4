// Table row: where a hero's model holds its item.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "engine/base/fields.h"

class ItemScript;

class ItemTransfromScript {
 public:
  enum Part : int { Auto, Left, Right, Bone };

  int hero_id = 0;
  std::string name;  // name of the hero's model; heroes with the same model share the entry
  Part part = Left;
  float postionX = 0, postionY = 0, postionZ = 0;
  float rotationX = 0, rotationY = 0, rotationZ = 0;  // degrees
  float scaleX = 1, scaleY = 1, scaleZ = 1;
  FIELDS(hero_id, name, part, postionX, postionY, postionZ, rotationX, rotationY, rotationZ, scaleX, scaleY, scaleZ)

  static bool INIT();
  static bool IS_INIT();
  static const std::vector<ItemTransfromScript>& GET_LIST();
  // Defaults for a hero without an entry: position and rotation 0, scale 1, left hand.
  static engine::Vec3 GET_POSITION(int hero_id);
  static engine::Vec3 GET_ROTATION(int hero_id);
  static engine::Vec3 GET_SCALE(int hero_id);
  static Part GET_PART(int hero_id);

  // For the editor: replace or add a hero's entry. The second function takes the transform from `item`.
  static void SET(const ItemTransfromScript& entry);
  static void SET(const engine::SceneObject& item, int heroId, const std::string& heroName, Part part);
  static void SAVE();

  // Whether the item belongs to one hero only. Its model is then part of the hero's, and is shown instead of attached.
  static bool IS_PRIVATE_ITEM(int itemId);
  static std::vector<int> GET_ITEM_ID_BY_KIND(int itemKind);  // ImageIDs of that kind's exclusive items
  // Puts the item into the hero's hand and returns the attached object; nullptr if nothing was attached. With
  // `IsChangeItem` false the hero keeps the weapon of his skin, and only gets the item's glow. `item` may be nullptr.
  static GameObject EQUIP_ITEM(const GameObject& hero, int heroId, const ItemScript* item, Part part,
                               bool IsChangeItem);
};
