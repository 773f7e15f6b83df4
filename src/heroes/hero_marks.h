// Marks for a hero's way of fighting: which enemies it prefers, its place in a chain attack, its role and its reach.
//   { "name": "Marks", "use": "HeroMarks" }
#pragma once

#include <vector>

#include "core/base/game_object.h"

class StageUnitScript;

class HeroMarks : public engine::Component {
  COMPONENT(HeroMarks, engine::Component)

  void SetData(const StageUnitScript& unit);
  // Opens "HeroTypeInfoToolTip", the lobby's popup that explains the marks.
  void OnClickToolTip();
  OPERATIONS(OnClickToolTip)

  engine::Ref<engine::Image> PatternImage;
  engine::Ref<engine::Text> PatternName, PatternDesc;
  std::vector<GameObject> ChainKind;  // from Unit::CHAIN_KIND::FIRST on
  std::vector<GameObject> Feature;    // by Unit::FEATURE
  GameObject AttackMelee, AttackRange;
  FIELDS(PatternImage, PatternName, PatternDesc, ChainKind, Feature, AttackMelee, AttackRange)
};
