// The portrait of a hero on the colour of its race, with rank, tech and the sign of the enemies that it prefers. Used
// in line-ups and in the slots of a battle.
#pragma once

#include <functional>
#include <vector>

#include "core/base/game_object.h"
#include "engine/base/math.h"

class HeroData;

class HeroPRT : public engine::Component {
  COMPONENT(HeroPRT, engine::Component)
  using Hero = engine::SharedRef<HeroData>;
  using Graphics = std::vector<engine::Ref<engine::Graphic>>;

  void SetData(Hero hero_data, bool with_face);  // nullptr: an empty card
  void UpdateData();
  const Hero& GetHeroData() const { return heroData; }
  bool IsEmpty() const { return !heroData; }

  void SetClickAction(std::function<void()> click_action);  // without an action, presses go to the parent
  void OnClick();
  OPERATIONS(OnClick)
  void Selected() { showBorder(true); }
  void Unselected() { showBorder(false); }

  void SetBlackAndWhite(const engine::Ref<engine::Material>& mat);
  void SetNormal() { SetBlackAndWhite(nullptr); }
  void SetColor(bool isBlack);  // true: dimmed
  Graphics GetGraphics() const;

  engine::Ref<engine::Graphic> Background;
  engine::Ref<engine::Image> Pattern, FaceImage;
  engine::Ref<engine::Text> RankText, TechText;
  FIELDS(Background, Pattern, FaceImage, RankText, TechText)

  void onCreated() override;

 private:
  void OnEndUpgradeEffectEvent(const Hero& hero_data, bool succeed);
  void showBorder(bool shown);

  Hero heroData;
  std::function<void()> clickAction;
  std::vector<engine::Color> graphicColors;  // the colours before dimming; empty while not dimmed
};
