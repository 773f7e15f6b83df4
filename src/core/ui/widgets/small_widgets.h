// Components of a line or two.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"

class LoadingPrefabs;

// Counts up and down without limits.
class NumericStepper : public engine::Component {
  COMPONENT(NumericStepper, engine::Component)

  void ChangeNum(bool isPlus);
  OPERATIONS(ChangeNum)

  engine::Ref<engine::Text> _text;
  int _num = 0;
  FIELDS(_text, _num)
};

// Hides another object whenever its own is shown.
class SwitchComponent : public engine::Component {
  COMPONENT(SwitchComponent, engine::Component)

  GameObject otherGo;
  FIELDS(otherGo)

  void onEnabled() override;
};

// Opens the game's home page.
class OpenURL : public engine::Component {
  COMPONENT(OpenURL, engine::Component)

  void Click();
  OPERATIONS(Click)
};

class TendencyImgManager : public engine::Component {
  COMPONENT(TendencyImgManager, engine::Component)

  engine::Ref<engine::Sprite> getTendencyIconsIcon(const std::string& name) const;  // else the first of them

  std::vector<engine::Ref<engine::Sprite>> tendencyIcons;
  FIELDS(tendencyIcons)
};

class ThumbnailManager : public engine::Component {
  COMPONENT(ThumbnailManager, engine::Component)

  // The face of a unit, by the name of its object: "marenBoss(Clone)".
  engine::Ref<engine::Sprite> getThumbnail(const std::string& name);

 private:
  engine::Ref<LoadingPrefabs> cache;
};

// The console of a phone that this platform isn't.
struct iOSLogger {
  static void Print(const std::string&) {}
};
