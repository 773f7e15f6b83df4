// What is seen while power is saved: the time, the device's state, the run's results, and a handle to get out.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "engine/ui/slider.h"

class ResultUIData;
namespace engine {
class List;
}

// Only a drag that begins on its handle moves it, so that a touch in the pocket changes nothing.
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

  void SetActive(bool isActive);  // it fades out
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
  double statusDue = 0;  // real time
};

class BatterySavingBattleResult : public engine::Component {
  COMPONENT(BatterySavingBattleResult, engine::Component)

  static constexpr float COLOR_ALPHA = 0.9f;  // any fainter, the grey can't be read on the black
  void SetData(const engine::SharedRef<ResultUIData>& result);

  engine::Ref<engine::Text> Title, Result;
  std::vector<engine::Ref<engine::Text>> Reward;
  FIELDS(Title, Result, Reward)
};
