// Reading parsed JSON into fields, for the few places that look into a document themselves.
#pragma once

#include <nlohmann/json.hpp>

#include "engine/base/fields.h"

namespace engine {

using JsonValue = nlohmann::ordered_json;

struct JsonProblem : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Throws a JsonProblem for text that is no JSON; comments are allowed, for files written by hand.
JsonValue parseJson(std::string_view text);

// Throws a JsonProblem that names the place below `value`. `special` may take a value over: templates read references
// and bindings that way.
using JsonSpecial = std::function<bool(const JsonValue& from, const Type& type, void* value)>;
void readValue(const JsonValue& from, const Type& type, void* value, const JsonSpecial& special = {});

}  // namespace engine
