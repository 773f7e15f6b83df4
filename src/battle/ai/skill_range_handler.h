// Indicator of a skill's area on the ground: follows its unit, fades in and out, and then returns to the pool.
#pragma once

#include "core/base/game_object.h"
#include "engine/base/math.h"

class SkillRangeHandler : public engine::Component {
  COMPONENT(SkillRangeHandler, engine::Component)

  // A bar's template has `bar` and `edges`, a wedge's or a disc's `disc`, `rim` and `edges`. Shapes point along the
  // object's z axis.
  engine::Ref<engine::LineRenderer> bar;
  engine::Ref<engine::RingRenderer> disc, rim;
  engine::Ref<engine::LineRenderer> edges;
  FIELDS(bar, disc, rim, edges)

  void SetLine(float width, float length);
  void SetFan(float degrees, float radius);
  void SetCircle(float radius) { SetFan(360, radius); }
  void SetTeam(bool isBlue);

  // An aimed indicator begins at the unit's front, any other at the unit's centre.
  void addRange(const GameObject& unit, float eulerY, bool isAimed);
  void removeRange() { isLeaving = true; }
  void turnOff();

  void onFrame() override;

 private:
  void follow();
  void place(float eulerY);
  void paint();

  GameObject attacker;
  engine::Ref<engine::CanvasGroup> layer;  // the player's options hide all indicators of a side through this group
  engine::Color color;
  float opacity = 0;  // rises and falls as the indicator fades in and out
  bool beginsAtFront = false;
  bool isLeaving = false;
};
