// The face of a hero on the colour of its race, as lists show it. Whoever owns the list takes the border off the face
// that was selected before, and paints marks and tint anew when it uses a face for another hero.
#pragma once

#include <functional>
#include <string>

#include "core/assets/resources.h"
#include "core/base/game_object.h"
#include "data/tables/unit.h"
#include "engine/data/pictures.h"

class HeroData;

class HeroFace : public engine::Component {
  COMPONENT(HeroFace, engine::Component)

  // By the key that a hero or a skin gives; without one the face of nobody.
  static engine::Ref<engine::Sprite> GET_FACE_SPRITE(const std::string& key);
  static std::string keyOf(int unit, int skin = 0);  // empty when there is no such unit

  void SetData(Unit::RACE race, const std::string& key);
  void SetData(engine::SharedRef<HeroData> hero_data);
  const engine::SharedRef<HeroData>& heroData() const { return hero; }
  // Also tells whether the hero is away on an exploration, or back with a reward.
  void RefeshHeroData();

  void SetClickAction(std::function<void()> action);  // without one a touch goes to what lies behind
  void OnClick();
  OPERATIONS(OnClick)
  void Selected();
  void Deselected();

  void ShowWithNormal();
  void ShowWithTransparent();  // dark, as a skin that the player doesn't own

  engine::Ref<engine::Image> Face;
  GameObject Border, Work, WorkReward;
  FIELDS(Face, Border, Work, WorkReward)

 private:
  engine::SharedRef<HeroData> hero;
  std::function<void()> clickAction;
};
