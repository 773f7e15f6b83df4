// Lulu tells the player what most likely cost the battle. So far she says the same after every defeat, and her page,
// which takes the place of the heroes, is blank.
#pragma once

#include <memory>
#include <vector>

#include "core/base/game_object.h"

class HeroData;
class ResultUIData;

class ResultUILuluAdvice : public engine::Component {
  COMPONENT(ResultUILuluAdvice, engine::Component)

  void InitUI(std::shared_ptr<ResultUIData> data, const std::vector<std::shared_ptr<HeroData>>& heroes);
  bool IsInit() const { return resultData != nullptr; }
  void SetAdvicePage();
  void SetAdvicePageLuluDesc();  // her words alone

  GameObject UnitPanel;
  engine::Ref<engine::Text> DefeatHelpTitle, DefeatHelpDesc;
  FIELDS(UnitPanel, DefeatHelpTitle, DefeatHelpDesc)

 private:
  std::shared_ptr<ResultUIData> resultData;
};
