// Components that are too small for files of their own.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"

class LoadingPrefabs;

// A number that is changed in steps of 1, without limits.
class NumericStepper : public engine::Component {
  COMPONENT(NumericStepper, engine::Component)

  void ChangeNum(bool isPlus);
  OPERATIONS(ChangeNum)

  engine::Ref<engine::Text> _text;
  int _num = 0;
  FIELDS(_text, _num)
};

// Hides another object whenever its own object is shown.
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

  // Returns the first icon if there is none of that name.
  engine::Ref<engine::Sprite> getTendencyIconsIcon(const std::string& name) const;

  std::vector<engine::Ref<engine::Sprite>> tendencyIcons;
  FIELDS(tendencyIcons)
};

class ThumbnailManager : public engine::Component {
  COMPONENT(ThumbnailManager, engine::Component)

  // Returns a unit's face by the name of its object, e.g. "marenBoss(Clone)".
  engine::Ref<engine::Sprite> getThumbnail(const std::string& name);

 private:
  engine::Ref<LoadingPrefabs> cache;
};

// The log of another platform. It does nothing here.
struct iOSLogger {
  static void Print(const std::string&) {}
};
