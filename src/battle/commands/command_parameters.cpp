#include "battle/commands/command_parameters.h"

#include <stdexcept>

#include "battle/commands/command_manager.h"
#include "battle/commands/command_name.h"
#include "engine/base/format.h"
#include "engine/base/number.h"

using namespace engine;

void CommandParameters::add(int value) { push({.kind = Kind::Int, .whole = value, .real = float(value)}); }
void CommandParameters::add(float value) { push({.kind = Kind::Float, .whole = truncated(value), .real = value}); }
void CommandParameters::add(bool value) { push({.kind = Kind::Bool, .whole = value, .real = float(value)}); }
void CommandParameters::add(const GameObject& unit) { push({.kind = Kind::Unit, .unit = unit}); }

void CommandParameters::add(Vec3 value) {
  add(value.x);
  add(value.y);
  add(value.z);
}

// Ids are kept as what they stand for, which needs no room of its own and reads back as the same text.
void CommandParameters::add(std::string_view text) {
  if (text == CommandName::nobody) return add(nullptr);
  if (const auto number = parseInt(text); number && std::to_string(*number) == text) return add(*number);
  push({.kind = Kind::Text, .whole = int(texts_.size())});
  texts_.emplace_back(text);
}

int CommandParameters::asInt(int index) const {
  const Value& value = at(index);
  return value.kind == Kind::Text ? parseInt(asText(index)).value_or(0) : value.whole;
}

float CommandParameters::asFloat(int index) const {
  const Value& value = at(index);
  return value.kind == Kind::Text ? parseFloat(asText(index)).value_or(0) : value.real;
}

bool CommandParameters::asBool(int index) const {
  const Value& value = at(index);
  return value.kind == Kind::Text ? asText(index) == "True" : value.whole != 0;
}

std::string CommandParameters::asText(int index) const {
  const Value& value = at(index);
  switch (value.kind) {
    case Kind::Int: return std::to_string(value.whole);
    case Kind::Float: return toText(value.real);
    case Kind::Bool: return toText(value.whole != 0);
    case Kind::Text: return texts_[std::size_t(value.whole)];
    case Kind::Unit: return std::string(CommandName::of(value.unit));
    case Kind::Missing: break;
  }
  return {};
}

GameObject CommandParameters::asUnit(int index) const {
  const Value& value = at(index);
  if (value.kind == Kind::Int || value.kind == Kind::Text) return CommandManager::Instance()->getTarget(asText(index));
  return value.unit;
}

void CommandParameters::push(const Value& value) {
  if (size_ == capacity) throw std::length_error("too many parameters for a command");
  values_[std::size_t(size_++)] = value;
}

const CommandParameters::Value& CommandParameters::at(int index) const {
  static const Value missing;
  return index >= 0 && index < size_ ? values_[std::size_t(index)] : missing;
}
