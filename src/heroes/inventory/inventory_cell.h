// What the cells of mods and of items share: a picture with a name and, in the inventories, how many the player has,
// whether it is new and whether it is locked against splitting and combining.
#pragma once

#include "core/base/game_object.h"
#include "heroes/inventory/piece.h"

class InventoryCell : public engine::Component {
  COMPONENT(InventoryCell, engine::Component)

  enum TYPE { IMAGE = 0, NAME = 1, WITH_COUNT = 2 };

  virtual void SetData(TYPE type, int id, bool isForEquip) = 0;
  // How many the player has; 0 for a cell that shows nothing. While a hero is being equipped there are no padlocks.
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
  // All but the picture.
  void describe(TYPE type, bool isForEquip);

 private:
  virtual Piece shown() const = 0;  // with the id 0: none
  virtual void showAvailable(bool /*available*/) {}

  void showPadlock();
};
