// Where a hero's model carries its item.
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
  std::string name;  // of the hero's model: heroes that share one share the entry
  Part part = Left;
  float postionX = 0, postionY = 0, postionZ = 0;
  float rotationX = 0, rotationY = 0, rotationZ = 0;  // degrees
  float scaleX = 1, scaleY = 1, scaleZ = 1;
  FIELDS(hero_id, name, part, postionX, postionY, postionZ, rotationX, rotationY, rotationZ, scaleX, scaleY, scaleZ)

  static bool INIT();
  static bool IS_INIT();
  static const std::vector<ItemTransfromScript>& GET_LIST();
  // A hero without an entry: zero, zero, one, and the left hand.
  static engine::Vec3 GET_POSITION(int hero_id);
  static engine::Vec3 GET_ROTATION(int hero_id);
  static engine::Vec3 GET_SCALE(int hero_id);
  static Part GET_PART(int hero_id);

  // For the editor: a hero's entry is replaced, or added; the second takes it from where an item has been put.
  static void SET(const ItemTransfromScript& entry);
  static void SET(const engine::SceneObject& item, int heroId, const std::string& heroName, Part part);
  static void SAVE();

  // An exclusive item: its model is a part of the hero's, and is switched on instead of attached.
  static bool IS_PRIVATE_ITEM(int itemId);
  static std::vector<int> GET_ITEM_ID_BY_KIND(int itemKind);  // the pictures of that kind's exclusive items
  // Puts the item into the hero's hand and returns what hangs there; none when nothing was attached. A hero who keeps
  // the weapon of his skin (`IsChangeItem` false) only gets the item's glow. `item` may be none.
  static GameObject EQUIP_ITEM(const GameObject& hero, int heroId, const ItemScript* item, Part part,
                               bool IsChangeItem);
};
