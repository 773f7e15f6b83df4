// Base of the cells for mods and items: a picture with a name and, in the inventories, how many the player has, whether
// it is new, and whether it is locked against splitting and combining.
#pragma once

#include "core/base/game_object.h"
#include "heroes/inventory/piece.h"

class InventoryCell : public engine::Component {
  COMPONENT(InventoryCell, engine::Component)

  enum TYPE { IMAGE = 0, NAME = 1, WITH_COUNT = 2 };

  virtual void SetData(TYPE type, int id, bool isForEquip) = 0;
  // Returns how many copies the player has; 0 if the cell is empty. While a hero is being equipped, no padlocks are
  // shown.
  int UpdateCount(bool isForEquip);
  void UpdateNewIcon();

  void initLock(TYPE type, int id);
  void ChangeLock();
  void SetLockForEquipPanel();
  OPERATIONS(ChangeLock)
  bool isLock = false;

  engine::Ref<engine::Image> MainImage;
  engine::Ref<engine::Text> NameText;
  GameObject New, Unlock, Lock;
  FIELDS(MainImage, NameText, New, Unlock, Lock)

 protected:
  // Updates everything except the picture.
  void describe(TYPE type, bool isForEquip);

 private:
  virtual Piece shown() const = 0;  // id 0: the cell is empty
  virtual void showAvailable(bool /*available*/) {}

  void showPadlock();
};
