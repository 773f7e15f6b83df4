#include "battle/commands/command_name.h"

#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(CommandName)

std::string_view CommandName::of(const GameObject& go) {
  const Ref<CommandName> name = go ? go->get<CommandName>() : nullptr;
  return name ? std::string_view(name->id) : nobody;
}
