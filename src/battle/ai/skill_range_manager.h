// Shows on the ground what a skill is about to hit, in the colour of the caster's side: a bar, a wedge or a disc.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "data/tables/hero_skill.h"

class SkillRangeHandler;

// A unit has one indicator at most: a new one takes the place of the old.
class SkillRangeManager : public engine::Component {
  COMPONENT(SkillRangeManager, engine::Component)

  // The values are those of the skill: width and length, angle and radius, or the radius alone.
  void SetRange(const GameObject& unit, float eulerY, HeroSkill::TYPE shape, float value1, float value2);
  void SetRangeBombType(const GameObject& unit);  // shows the reach of the unit's explosion for a moment
  void RemoveRange(const GameObject& unit);       // fades the indicator out
  void DirectRemoveRange(const GameObject& unit);
  void RemoveAllRange();

  void onFrame() override;

 private:
  struct Range {
    GameObject unit;
    engine::Ref<SkillRangeHandler> indicator;
    float remainTime;
  };

  engine::Ref<SkillRangeHandler> GetRange(const GameObject& unit, HeroSkill::TYPE shape);
  engine::Ref<SkillRangeHandler> takeRange(const GameObject& unit);

  std::vector<Range> ranges;
};
