// Stands on each model of the show room: fits items to its hands and glows to its bones, and saves where they sit.
#pragma once

#include <string>
#include <vector>

#include "battle/fx/item_transfrom_script.h"
#include "core/base/game_object.h"
#include "core/tables/table.h"
#include "engine/base/math.h"

class ItemEffectTransfromScript;
class StageUnitScript;

class SceneShowRoomItem : public engine::Component {
  COMPONENT(SceneShowRoomItem, engine::Component)

  // Something that hangs on a bone, and its local pose as it is being edited.
  struct Offset {
    GameObject object;
    engine::Vec3 Position{0}, Rotation{0}, Scale{1};

    static Offset of(const GameObject& object);
    void apply() const;
  };

  TableRow<StageUnitScript> selectHeroScript;  // none when the model is no unit's
  std::string Name;
  int skinId = 0;
  int SelectItemIndex = 0;  // in EquipItemNames, whose first is no item
  std::vector<std::string> EquipItemNames;
  bool ExistItem = false, IsExclusive = false;
  Offset item, EffectL, EffectR;

  // These do nothing while no item is chosen.
  void SelectItem();
  void EquipItem();
  void EquipLeftHand() { equip(ItemTransfromScript::Left); }
  void EquipRightHand() { equip(ItemTransfromScript::Right); }
  void EquipBone() { equip(ItemTransfromScript::Bone); }
  void DestroyEquipItemsObject();

  void UpdateTransform() const { item.apply(); }
  void UpdateEffectTransformL() const { EffectL.apply(); }
  void UpdateEffectTransformR() const { EffectR.apply(); }
  // Shows one of a glow's three variants, from 0.
  void EffectLOn(int variant) const;
  void EffectROn(int variant) const;

  // False when there is nothing to save.
  bool clickSave() const;
  bool clickEffectSave() const;

  void onAdded() override;

 private:
  void equip(ItemTransfromScript::Part to);
  void takeOff();
  void SetEffectObject(const ItemEffectTransfromScript* entry);

  std::vector<int> itemIds;  // beside EquipItemNames
  int itemId = 0;
  ItemTransfromScript::Part part = ItemTransfromScript::Left;
  bool hasSkinGlow = false;
};
