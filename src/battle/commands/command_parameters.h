// The values of a command or of a unit's state, given as a record or one by one: {attacker, position, 2.5f, true}. A
// Vec3 counts as three floats; a unit is written as its command id.
#pragma once

#include <concepts>
#include <string>
#include <type_traits>
#include <variant>
#include <vector>

#include "battle/commands/record.h"
#include "core/base/game_object.h"
#include "engine/base/math.h"

class CommandParameters {
 public:
  CommandParameters() = default;
  template <class First, class... Rest>
    requires(!std::same_as<First, CommandParameters>)
  CommandParameters(const First& first, const Rest&... rest) {
    add(first);
    (add(rest), ...);
  }

  void add(int value) { values_.emplace_back(value); }
  void add(float value) { values_.emplace_back(value); }
  void add(bool value) { values_.emplace_back(value); }
  void add(const std::string& text) { values_.emplace_back(text); }
  void add(const char* text) { values_.emplace_back(text); }
  void add(const GameObject& unit) { values_.emplace_back(unit); }
  void add(std::nullptr_t) { add(GameObject()); }
  void add(engine::Vec3 value) {
    for (const float part : {value.x, value.y, value.z}) add(part);
  }
  template <class Enum>
    requires std::is_enum_v<Enum>
  void add(Enum value) {
    add(int(value));
  }
  void add(commands::Digit value) { add(int(value)); }
  template <int nobody>
  void add(const commands::UnitOr<nobody>& value) {
    value.unit ? add(value.unit) : add(nobody);
  }
  template <commands::Record Record>
  void add(const Record& record) {
    std::apply([&](const auto&... values) { (add(values), ...); }, commands::fieldsOf(record));
  }

  int size() const { return int(values_.size()); }
  bool isFloat(int index) const { return std::holds_alternative<float>(values_.at(std::size_t(index))); }

  // Each converts a value of any type. A value that is missing or can't be converted is read as 0, false, "" or
  // nullptr.
  int asInt(int index) const;
  float asFloat(int index) const;
  std::string asText(int index) const;  // a unit's command id; "null" for nullptr
  GameObject asUnit(int index) const;

  // Return all values as a record. withoutUnits leaves the record's units nullptr, and so needs no scene.
  template <commands::Record Record>
  Record as() const {
    return read<Record>({.findsUnits = true});
  }
  template <commands::Record Record>
  operator Record() const {
    return as<Record>();
  }
  template <commands::Record Record>
  Record withoutUnits() const {
    return read<Record>({.findsUnits = false});
  }

 private:
  struct Reading {
    bool findsUnits;
    int next = 0;
  };

  template <class Record>
  Record read(Reading reading) const {
    Record record;
    take(record, reading);
    return record;
  }
  template <commands::Record Record>
  void take(Record& record, Reading& reading) const {
    std::apply([&](auto&... values) { (take(values, reading), ...); }, commands::fieldsOf(record));
  }
  void take(int& value, Reading& reading) const { value = asInt(reading.next++); }
  void take(float& value, Reading& reading) const { value = asFloat(reading.next++); }
  void take(bool& value, Reading& reading) const { value = asText(reading.next++) == "True"; }
  void take(commands::Digit& value, Reading& reading) const { value = asInt(reading.next++) == 1; }
  void take(std::string& value, Reading& reading) const { value = asText(reading.next++); }
  void take(engine::Vec3& value, Reading& reading) const {
    for (float* const part : {&value.x, &value.y, &value.z}) take(*part, reading);
  }
  void take(GameObject& value, Reading& reading) const {
    const int index = reading.next++;
    if (reading.findsUnits) value = asUnit(index);
  }
  template <int nobody>
  void take(commands::UnitOr<nobody>& value, Reading& reading) const {
    take(value.unit, reading);
  }

  std::vector<std::variant<int, float, bool, std::string, GameObject>> values_;
};
