// Shows one spray: its colour, its rank, how many the player has, and whether it is locked against splitting. A cell
// without a spray stands for the hero's own colours.
#pragma once

#include <functional>
#include <string>

#include "core/base/game_object.h"
#include "core/tables/table.h"

class SprayScript;

class SprayPanel : public engine::Component {
  COMPONENT(SprayPanel, engine::Component)

  // With `hide_panel` the cell is only a picture: no background, no padlock, no presses.
  void SetData(TableRow<SprayScript> spray, bool hide_panel);
  void SetCount();
  int ID() const;  // 0: no spray
  std::string Name() const;

  void initLock(int spray_id);
  void ChangeLock();

  void SetClickAction(std::function<void()> action) { clickAction = std::move(action); }
  void OnClick();
  OPERATIONS(OnClick)
  void Selected();
  void Deselected();

  engine::Ref<engine::Sprite> ColorToOriginal, ColorToColor;
  engine::Ref<engine::Image> swatch, Icon;
  engine::Ref<engine::Text> Count;
  GameObject Unlock, Lock, Border;
  FIELDS(ColorToOriginal, ColorToColor, (swatch, "Color"), Icon, Count, Unlock, Lock, Border)

 private:
  bool canBeLocked() const;
  void showPadlock(bool shown);
  void showAsPicture();

  TableRow<SprayScript> script;
  std::function<void()> clickAction;
  bool isLock = false;
};
