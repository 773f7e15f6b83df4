#include "battle/commands/command_name.h"

#include "core/base/by_object.h"
#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(CommandName)

namespace {

ByObject<CommandName> names;

}  // namespace

void CommandName::onAdded() { names.add(*this); }

std::string_view CommandName::of(const GameObject& go) {
  const CommandName* const name = names.of(go);
  return name ? std::string_view(name->id) : nobody;
}
