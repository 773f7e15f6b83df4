// Small independent widgets for the battle screen.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "engine/ui/slider.h"

// Shows the remaining time of a buff: one digit, and in the last second its tenths.
class DescBuffTimerHandler : public engine::Component {
  COMPONENT(DescBuffTimerHandler, engine::Component)

  std::vector<engine::Ref<engine::Sprite>> nos;  // digits from 0 to 9
  engine::Ref<engine::Image> time;
  std::vector<engine::Ref<engine::Image>> times;  // zero, point, tenths
  FIELDS(nos, time, times)

  void setTimer(float sec);
  OPERATIONS(setTimer)
};

// Overlays of a skill's icon: a frame, or a glow if the skill is passive; the number of missing points when it is five
// or lower; and a flare when the skill is used.
class SkillIconEffectHandler : public engine::Component {
  COMPONENT(SkillIconEffectHandler, engine::Component)

  engine::Ref<engine::Image> border;
  GameObject fullEff, passiveEff;
  engine::Ref<engine::Text> count;
  FIELDS(border, fullEff, passiveEff, count)

  void setPassive(bool isOn);
  void setActive();
  void showCount(int cur, int tot);
  void setSkillUseEffect();
  void turnOff();
  void turnOffDie();

 private:
  void turnoffFullEffect();
};

// Shows how much gold, stones and souls have been picked up in a stage.
class ResourcePanel : public engine::Component {
  COMPONENT(ResourcePanel, engine::Component)

  engine::Ref<engine::Text> goldText, stoneText, soulText;
  engine::Ref<engine::Image> goldImg, stoneImg, soulImg;
  std::vector<engine::Ref<engine::Sprite>> stoneSprites;  // history, mythology, literature
  std::vector<GameObject> itemEatEffacts;                 // gold, soul, stone
  FIELDS(goldText, stoneText, soulText, goldImg, stoneImg, soulImg, stoneSprites, itemEatEffacts)

  void AddReSource(int type, int num);  // 1 is gold, 2 souls, 3 to 5 are stones

  void onStarted() override;

 private:
  void count(int& counter, int num, std::size_t flash);
  void showCounts() const;
  static engine::Sequence EatBlink(GameObject flash);

  int goldCount = 0, stoneCount = 0, soulCount = 0;
  std::array<engine::SequenceHandle, 3> blinks;
};

// Text log that scrolls to its newest line.
class BattleLog : public engine::Component {
  COMPONENT(BattleLog, engine::Component)

  engine::Ref<engine::ScrollBar> _scrollBar;
  GameObject _scrollView, _logPreb;  // the scrolled content, and a hidden line to copy
  float _scrollBarWidth = 8;
  int _yPadding = 5, _xPadding = 5;
  FIELDS(_scrollBar, _scrollView, _logPreb, _scrollBarWidth, _yPadding, _xPadding)

  void AddLog(const std::string& text);
  void SetHeight(bool isFold);  // folded: the lines stack upward, out of sight
  void TestAdd(const std::string& text);
  OPERATIONS(SetHeight)

  void onCreated() override;

 private:
  std::vector<GameObject> _logs;  // the oldest first
  float _scrollViewWidth = 0;
};

// Physics material of characters: no bounce, full friction.
struct CharacterPhysicMaterial {
  enum class Combine { Average, Minimum, Multiply, Maximum };
  struct Surface {
    float bounciness, staticFriction, dynamicFriction;
    Combine bounceCombine, frictionCombine;
  };

  static Surface getPhysicMaterial() { return {0, 1, 1, Combine::Minimum, Combine::Maximum}; }
};
