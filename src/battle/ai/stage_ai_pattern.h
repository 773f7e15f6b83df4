// Target rules: which of its enemies a unit prefers. A rule returns the candidates that fit it best, and the caller
// chooses among them. ENEMY_HAS_ITEM returns boxes instead.
#pragma once

#include "battle/units/units.h"
#include "core/base/game_object.h"
#include "data/tables/pattern_script.h"
#include "engine/base/math.h"

class StageAIHandler;

class StageAIPattern {
 public:
  // `result` is cleared first, and must not be the list of candidates.
  static void findTargets(const GameObject& unit, const Units& candidates, PatternScript::TARGET rule, Units& result);

  // Order of units by one of their values, as `chooser` sees them. Without a chooser, all distances are 0, and attack
  // and defence don't depend on the opponent.
  struct Order {
    double (*value)(const StageAIHandler& unit, const StageAIHandler* chooser);
    bool isDescending;
    bool isByTenths = false;  // the target rule treats values within the same tenth as equal

    double key(const StageAIHandler& unit, const StageAIHandler* chooser) const {  // the least comes first
      return isDescending ? -value(unit, chooser) : value(unit, chooser);
    }
    // Returns the unit that comes first in this order; of equal ones, the first in the list. nullptr if the list is
    // empty.
    GameObject first(const Units& units, const GameObject& chooser = {}) const;
  };
  // nullptr if the rule doesn't order units by a value.
  static const Order* orderOf(PatternScript::TARGET rule);

  static const Order distanceAscending, distanceDescending;
  static const Order basemaxhpDescending;
  static const Order currenthpAscending, currenthpDescending;  // by the share of hit points that is left
  static const Order movingspeedAscending, movingspeedDescending;
  static const Order baseatkspeedAscending, baseatkspeedDescending;
  static const Order normalatkdamageAscending, normalatkdamageDescending;
  static const Order basedefAscending, basedefDescending;
  static const Order baseatkAscending, baseatkDescending;
  static const Order baseatkAndAtkspeedAscending, baseatkAndAtkspeedDescending;
  static const Order basemaxhpAndbasedefAscending, basemaxhpAndbasedefDescending;
  static const Order BaseCriticalRateAscending, BaseCriticalRateDescending;
};
