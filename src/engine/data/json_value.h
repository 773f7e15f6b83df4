// Reads parsed JSON into fields, for callers that work with a JSON document themselves.
#pragma once

#include <nlohmann/json.hpp>

#include "engine/base/fields.h"

namespace engine {

using JsonValue = nlohmann::ordered_json;

struct JsonProblem : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Throws a JsonProblem if the text isn't valid JSON. Comments are allowed, for files written by hand.
JsonValue parseJson(std::string_view text);

// Reads `from` into `value`; throws a JsonProblem that names the place of the error. `special` is called first for each
// value and returns true if it has handled it, as templates do for references and bindings.
using JsonSpecial = std::function<bool(const JsonValue& from, const Type& type, void* value)>;
void readValue(const JsonValue& from, const Type& type, void* value, const JsonSpecial& special = {});

}  // namespace engine
