// The id under which commands address an object: "pc", "heromanager", or for units "0", "1", … in the order of placing.
#pragma once

#include <string>
#include <string_view>

#include "core/base/game_object.h"

class CommandName : public engine::Component {
  COMPONENT(CommandName, engine::Component)

  static constexpr std::string_view nobody = "null";
  // Returns `nobody` for nullptr, and for an object without an id.
  static std::string_view of(const GameObject& go);

  std::string id;

  void onAdded() override;
};
