/*
 * Reads JSON piece by piece, so that an error costs only the entry or field that holds it.
 * `rescueJson` parses the text and hands a record to `rescueFields`, which descends into nested
 * records and tries the other fields through `isReadable`. That passes `rescueEntries` on to
 * `readValue`, so lists and maps further down are filtered entry by entry as well.
 */
#include "engine/data/json_rescue.h"

#include "engine/base/log.h"
#include "engine/base/utf16.h"
#include "engine/data/json_value.h"

namespace engine {

namespace {

bool isReadable(const JsonValue& from, const Type& type, void* value, const JsonSpecial& special) {
  try {
    readValue(from, type, value, special);
    return true;
  } catch (const JsonProblem& problem) {
    logWarning("left out: " + std::string(problem.what()));
    return false;
  }
}

bool rescueEntries(const JsonValue& from, const Type& type, void* value);

// Inside an entry everything must be right, but for the entries of its own lists.
const JsonSpecial rescueWithin = rescueEntries;

// Whether it was such a list or map. Others have fixed places, and stand or fall as a whole.
bool rescueEntries(const JsonValue& from, const Type& type, void* value) {
  if (type.kind == Kind::List && from.is_array() && type.resize(value, 0)) {
    std::size_t count = 0;
    for (const JsonValue& entry : from) {
      // The slot must exist before it can be read into. The second `resize` keeps it if `count`
      // was raised and drops it with its half-read content if not: with a bad second entry of
      // three, `count` goes 1, 1, 2.
      type.resize(value, count + 1);
      if (isReadable(entry, type.element(), type.item(value, count), rescueWithin)) ++count;
      type.resize(value, count);
    }
    return true;
  }
  if (type.kind == Kind::Map && from.is_object()) {
    // A failed read may leave a half-filled entry in the map, so this pass only finds out which
    // entries are readable. The map is then emptied and filled from those alone. A key for which
    // `insert` returns null is left out too.
    JsonValue readable = JsonValue::object();
    type.resize(value, 0);
    for (const auto& [key, entry] : from.items()) {
      void* const place = type.insert(value, key);
      if (place && isReadable(entry, type.element(), place, rescueWithin)) readable[key] = entry;
    }
    type.resize(value, 0);
    for (const auto& [key, entry] : readable.items())
      readValue(entry, type.element(), type.insert(value, key), rescueWithin);
    return true;
  }
  return false;
}

void rescueFields(const JsonValue& from, const Type& type, void* value) {
  for (const Field& field : type.fields()) {
    const auto entry = from.find(field.name);
    // A missing field isn't an error and keeps its value.
    if (entry == from.end()) continue;
    if (field.type().kind == Kind::Record && entry->is_object())
      rescueFields(*entry, field.type(), field.at(value));
    else
      isReadable(*entry, field.type(), field.at(value), rescueWithin);
  }
}

}  // namespace

void rescueJson(std::string_view text, const Type& type, void* value) {
  try {
    const JsonValue from = parseJson(toUtf8(toUtf16(text)));
    if (type.kind == Kind::Record && from.is_object())
      rescueFields(from, type, value);
    else
      isReadable(from, type, value, rescueWithin);
  } catch (const JsonProblem& problem) {
    logWarning(problem.what());
  }
}

}  // namespace engine
