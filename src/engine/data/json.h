// Converts records to JSON and back, by the field names of FIELDS and in their order. Unknown keys are ignored. Fields
// whose key is missing keep their value; empty optionals aren't written.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/fields.h"

namespace engine {

struct JsonStyle {
  bool names = false;     // writes enumerations as names instead of numbers; both can be read
  bool readable = false;  // a line for each entry
};

std::string toJson(const Type& type, const void* value, const JsonStyle& style = {});
template <class T>
std::string toJson(const T& value, const JsonStyle& style = {}) {
  return toJson(typeOf<T>(), &value, style);
}

// The place and reason of an error ("rows[3].id: not a number"); empty if there was none.
struct JsonError {
  std::string text;
  explicit operator bool() const { return !text.empty(); }
};
// After an error, `value` may be partly changed.
JsonError readJson(std::string_view text, const Type& type, void* value);

// After an error, `value` is unchanged.
template <class T>
JsonError fromJson(std::string_view text, T& value) {
  T read = value;
  JsonError error = readJson(text, typeOf<T>(), &read);
  if (!error) value = std::move(read);
  return error;
}

}  // namespace engine
