#include "battle/commands/command_parameters.h"

#include "battle/commands/command_manager.h"
#include "battle/commands/command_name.h"
#include "engine/base/format.h"
#include "engine/base/number.h"

using namespace engine;

std::string CommandParameters::asText(int index) const {
  if (index >= size()) return {};
  const auto& value = values_[std::size_t(index)];
  if (const GameObject* unit = std::get_if<GameObject>(&value)) return std::string(CommandName::of(*unit));
  if (const std::string* text = std::get_if<std::string>(&value)) return *text;
  if (const float* real = std::get_if<float>(&value)) return toText(*real);
  if (const bool* flag = std::get_if<bool>(&value)) return toText(*flag);
  return std::to_string(std::get<int>(value));
}

int CommandParameters::asInt(int index) const {
  const int* whole = index < size() ? std::get_if<int>(&values_[std::size_t(index)]) : nullptr;
  return whole ? *whole : parseInt(asText(index)).value_or(0);
}

float CommandParameters::asFloat(int index) const {
  const float* real = index < size() ? std::get_if<float>(&values_[std::size_t(index)]) : nullptr;
  return real ? *real : parseFloat(asText(index)).value_or(0);
}

GameObject CommandParameters::asUnit(int index) const {
  const GameObject* unit = index < size() ? std::get_if<GameObject>(&values_[std::size_t(index)]) : nullptr;
  return unit ? *unit : CommandManager::Instance()->getTarget(asText(index));
}
