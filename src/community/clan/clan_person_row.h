// A name in a list of a clan's people.
#pragma once

#include <functional>
#include <string>

#include "core/base/game_object.h"
#include "core/ui/zq_color.h"

class ClanPersonRow : public engine::Component {
  COMPONENT(ClanPersonRow, engine::Component)

  struct Person {
    std::string nickname;
    ZQColor::Color color = ZQColor::NORMAL;
    std::string role;  // the key of a word beside the name; most have none
    bool isSelected = false;
    std::function<void()> whenPressed;
  };
  void SetData(const Person& person);

  void OnClick();
  OPERATIONS(OnClick)

  engine::Ref<engine::Text> Nickname, Role;
  GameObject Highlight;
  FIELDS(Nickname, Role, Highlight)

 private:
  std::function<void()> whenPressed;
};
