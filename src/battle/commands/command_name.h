// The id under which commands address an object: "pc", "heromanager", or for units "0", "1", … in the order of placing.
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/component.h"

class CommandName : public engine::Component {
  COMPONENT(CommandName, engine::Component)

  static constexpr std::string_view nobody = "null";
  // `nobody` for none, and for an object without a name.
  static std::string_view of(const engine::Ref<engine::SceneObject>& go);

  std::string id;
};
