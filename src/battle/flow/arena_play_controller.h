// Base class for battles on one open field around the origin. They have no sections, nor the stories that belong to
// sections. Their end is sent as a command, so that a replay ends in the same way. The arena is round unless a mode
// overrides this.
#pragma once

#include "battle/flow/stage_play_controller.h"

class ArenaPlayController : public StagePlayController {
  COMPONENT(ArenaPlayController, StagePlayController)

  enum Outcome { Defeat = 0, Win = 1 };

  engine::Vec3 mapCenter{0};
  float mapRadius = 0;

  void init() override;  // sets no link unit
  void MoveMobsStartAI(const Units&) override {}
  void SetEventState(bool) override {}
  void PlayEvent(int, StageEventScript::SECTION_KIND) override {}

  bool IsInSectionRange(engine::Vec3 pos) const override;
  engine::Vec3 GetRandomPosition(const GameObject& unit, bool isIn, bool isCenter) const override;
  void commandPlayHeroScene(const commands::Ending& ending) override;

 protected:
  static constexpr float edgeMargin = 0.5f;  // width of the edge, where no unit is placed

  virtual engine::Vec2 halfSize() const { return engine::Vec2(mapRadius); }  // along x and z
  void sendOutcome(int outcome);

 private:
  bool hasOutcome = false;
};
