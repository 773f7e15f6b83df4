// A row in a list of a clan's members or applicants.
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
    std::string role;  // key of a word beside the name; usually empty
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
