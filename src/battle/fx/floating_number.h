// The numbers that rise over a unit when it is hit or healed, and the word for a miss. They come from the pool, follow
// their unit until they have faded, and go back by themselves.
#pragma once

#include "core/base/game_object.h"
#include "engine/base/math.h"

class FloatingNumber : public engine::Component {
  COMPONENT(FloatingNumber, engine::Component)

  void onCreated() override;
  void onFrameEnd() override;

 protected:
  void setNumber(int number, const char* sign, float scale);
  // Places the number `height` above `anchor`, shifted by `randomPos` on the screen, and starts its animation, which
  // runs in real time for a chain attack.
  void follow(const GameObject& anchor, float height, engine::Vec3 randomPos, bool isChainSkill);
  bool endsWithAnchor = false;  // removes the text when its anchor is hidden

 private:
  struct Following {
    GameObject anchor;
    float height = 0;
    bool isChainSkill = false;
    float age = 0;
    engine::Vec2 start{0};
  };
  engine::Vec2 spot() const;  // where on the screen the anchor is now

  engine::Ref<engine::Rectangle> place;
  engine::Ref<engine::CanvasGroup> group;  // fades the number out
  engine::Ref<engine::Animator> animator;
  engine::Ref<engine::Text> digits;
  engine::Color ownColor;
  Following following;
};

class DamageFontHandler : public FloatingNumber {
  COMPONENT(DamageFontHandler, FloatingNumber)
  void Show(int number, const GameObject& unit, bool isChainSkill);
};

class MissFontHandler : public FloatingNumber {
  COMPONENT(MissFontHandler, FloatingNumber)
  void Show(const GameObject& unit);
};

// Shows restored hit points.
class StrengthFontHandler : public FloatingNumber {
  COMPONENT(StrengthFontHandler, FloatingNumber)
  void Show(int number, const GameObject& unit);
};
