// The face of a hero on the colour of its race, for lists. A click shows the border; removing that of the face selected
// before is up to the list. SetData leaves the border, the tint and the signs for explorations as they are.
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

  // Returns the face for a key from `keyOf`, HeroData::GetFace or SkinScript::GetFace; a neutral face if the key is
  // empty.
  static engine::Ref<engine::Sprite> GET_FACE_SPRITE(const std::string& key);
  static std::string keyOf(int unit, int skin = 0);  // empty if the unit doesn't exist

  void SetData(Unit::RACE race, const std::string& key);
  void SetData(engine::SharedRef<HeroData> hero_data);
  const engine::SharedRef<HeroData>& heroData() const { return hero; }
  // Also shows whether the hero is away on an exploration, or back with a reward.
  void RefeshHeroData();

  void SetClickAction(std::function<void()> action);  // without an action, presses go to the parent
  void OnClick();
  OPERATIONS(OnClick)
  void Selected();
  void Deselected();

  void ShowWithNormal();
  void ShowWithTransparent();  // dark, for skins that the player doesn't own

  engine::Ref<engine::Image> Face;
  GameObject Border, Work, WorkReward;
  FIELDS(Face, Border, Work, WorkReward)

 private:
  engine::SharedRef<HeroData> hero;
  std::function<void()> clickAction;
};
