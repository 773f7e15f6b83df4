// Records to JSON and back, by the field names of FIELDS and in their order. Unknown keys are ignored, missing ones
// keep their value; an optional tells absent from empty.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/fields.h"

namespace engine {

struct JsonStyle {
  bool names = false;     // enumerations as names; reading takes both
  bool readable = false;  // a line for each entry
};

std::string toJson(const Type& type, const void* value, const JsonStyle& style = {});
template <class T>
std::string toJson(const T& value, const JsonStyle& style = {}) {
  return toJson(typeOf<T>(), &value, style);
}

// What is wrong and where ("rows[3].id: not a number"); empty when all is well.
struct JsonError {
  std::string text;
  explicit operator bool() const { return !text.empty(); }
};
// Changes `value` also when an error comes late.
JsonError readJson(std::string_view text, const Type& type, void* value);

// All or nothing: after an error `value` is as it was.
template <class T>
JsonError fromJson(std::string_view text, T& value) {
  T read = value;
  JsonError error = readJson(text, typeOf<T>(), &read);
  if (!error) value = std::move(read);
  return error;
}

}  // namespace engine
