// The overlay of the power-saving mode: the time, the device's state, the results of repeated battles, and a slider
// that ends the mode.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "engine/ui/slider.h"

class ResultUIData;
namespace engine {
class List;
}

// Slider that moves only if the drag begins on its handle, so that touches in a pocket change nothing.
class DraggedSlider : public engine::Slider {
  COMPONENT(DraggedSlider, engine::Slider)

  GameObject handle;
  FIELDS_WITH(engine::Slider, handle)

  void draw(engine::Painter&) const override {}
  void onPointerDown(const engine::PointerEvent& event) override;
  void onDrag(const engine::PointerEvent& event) override;

 private:
  bool isGrabbed = false;
};

class BatterySavingMode : public engine::Component {
  COMPONENT(BatterySavingMode, engine::Component)
  using Label = engine::Ref<engine::Text>;

  static constexpr float MAX_VALUE = 360, HALF_VALUE = 180;

  void SetActive(bool isActive);  // false: fades out
  void init(const std::vector<engine::SharedRef<ResultUIData>>& results);

  Label TitleText, RepeatCount, TimeText, DateText, BatteryText, WifiText, Why;
  engine::Ref<engine::List> RepeatUiScroll;
  GameObject NoRepeatBattle, IconOpen, LineLeft, LineRight;
  std::vector<GameObject> BatteryLevelImage;
  engine::Ref<DraggedSlider> Icon;
  FIELDS(TitleText, RepeatCount, TimeText, DateText, BatteryText, WifiText, Why, RepeatUiScroll, NoRepeatBattle,
         IconOpen, LineLeft, LineRight, BatteryLevelImage, Icon)

  void onCreated() override;
  void onFrame() override;

 private:
  void showStatus();
  void MoveIcon(float value);
  void IconMoveStop(float value);
  engine::Sequence restoreIconPos();
  engine::Sequence Glow();

  engine::SequenceHandle coGlow, returning;
  double statusDue = 0;  // real time of the next update
};

class BatterySavingBattleResult : public engine::Component {
  COMPONENT(BatterySavingBattleResult, engine::Component)

  static constexpr float COLOR_ALPHA = 0.9f;  // with a lower value, grey text on black is illegible
  void SetData(const engine::SharedRef<ResultUIData>& result);

  engine::Ref<engine::Text> Title, Result;
  std::vector<engine::Ref<engine::Text>> Reward;
  FIELDS(Title, Result, Reward)
};
