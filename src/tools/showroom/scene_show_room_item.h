// Component of each model in the show room. Attaches items and glows to the model's bones, and saves their transforms.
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

  // Object attached to a bone, and its local transform while it is edited.
  struct Offset {
    GameObject object;
    engine::Vec3 Position{0}, Rotation{0}, Scale{1};

    static Offset of(const GameObject& object);
    void apply() const;
  };

  TableRow<StageUnitScript> selectHeroScript;  // null if the model doesn't belong to a unit
  std::string Name;
  int skinId = 0;
  int SelectItemIndex = 0;  // index in EquipItemNames; 0: no item
  std::vector<std::string> EquipItemNames;
  bool ExistItem = false, IsExclusive = false;
  Offset item, EffectL, EffectR;

  // `SelectItem` and the Equip functions do nothing if no item is selected.
  void SelectItem();
  void EquipItem();
  void EquipLeftHand() { equip(ItemTransfromScript::Left); }
  void EquipRightHand() { equip(ItemTransfromScript::Right); }
  void EquipBone() { equip(ItemTransfromScript::Bone); }
  void DestroyEquipItemsObject();

  void UpdateTransform() const { item.apply(); }
  void UpdateEffectTransformL() const { EffectL.apply(); }
  void UpdateEffectTransformR() const { EffectR.apply(); }
  // Show one of the three variants of a glow, numbered from 0.
  void EffectLOn(int variant) const;
  void EffectROn(int variant) const;

  // These return false if there is nothing to save, or if the saved file couldn't be read.
  bool clickSave() const;
  bool clickEffectSave() const;

  void onAdded() override;

 private:
  void equip(ItemTransfromScript::Part to);
  void takeOff();
  void SetEffectObject(const ItemEffectTransfromScript* entry);

  std::vector<int> itemIds;  // same order as EquipItemNames
  int itemId = 0;
  ItemTransfromScript::Part part = ItemTransfromScript::Left;
  bool hasSkinGlow = false;
};
