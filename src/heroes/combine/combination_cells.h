// The rows and slots of the combination popup. They show what is picked, and report presses by events.
#pragma once

#include "core/base/game_object.h"
#include "engine/base/event.h"
#include "heroes/combine/picking.h"

class RewardPicture;

// A row of the source list. Its events carry the row's index.
class PopupCombinationSourceData : public engine::Component {
  COMPONENT(PopupCombinationSourceData, engine::Component)

  static inline engine::Event<int> OnClickAddAction, OnClickRemoveAction, OnClickAllAction;

  void SetData(const Picking& picking, int index);
  void OnClickMinus() { OnClickRemoveAction(row); }
  void OnClickPlus() { OnClickAddAction(row); }
  void OnClickAll() { OnClickAllAction(row); }
  OPERATIONS(OnClickMinus, OnClickPlus, OnClickAll)

  engine::Ref<RewardPicture> Picture;
  engine::Ref<engine::Text> nameText, countText, selectedCountText;
  engine::Ref<engine::Button> Minus, Plus, All;
  GameObject Select, allCheckImage;
  FIELDS(Picture, nameText, countText, selectedCountText, Minus, Plus, All, Select, allCheckImage)

 private:
  int row = 0;
};

// A row of the basket.
class PopupCombinationDestinationData : public engine::Component {
  COMPONENT(PopupCombinationDestinationData, engine::Component)

  void SetData(const Picking::SourceData& source);

  engine::Ref<RewardPicture> Picture;
  engine::Ref<engine::Text> NameText, CountText;
  FIELDS(Picture, NameText, CountText)
};

// One of the four slots of a combination.
class PopupCombinationItem : public engine::Component {
  COMPONENT(PopupCombinationItem, engine::Component)

  static inline engine::Event<int> OnclickAction;

  void SetData(const Picking::SourceData* source);  // nullptr: empties the slot
  void RemoveItem() { OnclickAction(index); }
  OPERATIONS(RemoveItem)

  int index = 0;
  engine::Ref<RewardPicture> Picture;
  FIELDS(index, Picture)
};
