#include "server/record_text.h"

#include <algorithm>
#include <map>

#include "engine/base/utf16.h"
#include "engine/data/json.h"
#include "engine/data/json_rescue.h"
#include "engine/data/json_value.h"

using namespace engine;

namespace {

// Where a field's type has changed, each version finds what it could read last: the other's lies beside, under this
// name.
std::string unreadName(std::string_view field) { return std::string(field) + "?"; }

JsonValue parse(std::string_view text) {
  try {
    return parseJson(text);
  } catch (const JsonProblem&) {
    return parseJson(toUtf8(toUtf16(text)));  // bytes that are no letters cost themselves alone
  }
}

bool reads(const JsonValue& from, const Field& field, void* record, std::string& problem) {
  try {
    readValue(from, field.type(), field.at(record));
    return true;
  } catch (const JsonProblem& what) {
    problem = std::string(field.name) + what.what();
    return false;
  }
}

// Whatever can be read, and what can't be beside it.
std::string readFields(JsonValue& from, const Type& type, void* record) {
  std::string problem, ignored;
  for (const Field& field : type.fields()) {
    const auto entry = from.find(field.name);
    if (entry == from.end() || reads(*entry, field, record, problem)) continue;
    JsonValue value = *entry;
    JsonValue& unread = from[unreadName(field.name)];
    if (!unread.is_null() && reads(unread, field, record, ignored))
      from[std::string(field.name)] = unread;
    else
      rescueJson(value.dump(), field.type(), field.at(record));
    from[unreadName(field.name)] = std::move(value);
  }
  return problem;
}

const Field* fieldOf(const Type& type, std::string_view name) {
  const auto field = std::ranges::find(type.fields(), name, &Field::name);
  return field == type.fields().end() ? nullptr : &*field;
}

// An entry of a list is known again by its first field. Where several share that, their order tells.
class Entries {
 public:
  explicit Entries(const Type& element) : first_(element.fields().front().name) {}

  struct Name {
    std::string first;
    std::size_t number;
  };
  Name nameOf(const JsonValue& entry) {
    const auto first = entry.find(first_);
    std::string text = first == entry.end() ? "" : first->dump();
    const std::size_t number = seen_[text]++;
    return {std::move(text), number};
  }

 private:
  const std::string first_;
  std::map<std::string, std::size_t> seen_;
};

JsonValue restOf(const JsonValue& from, const Type& type, void* value);

void add(JsonValue& rest, const std::string& name, JsonValue inner) {
  if (!inner.is_null()) rest[name] = std::move(inner);
}

JsonValue restOfRecord(const JsonValue& from, const Type& type, void* record) {
  JsonValue rest;
  for (const auto& [name, entry] : from.items()) {
    const Field* const field = fieldOf(type, name);
    add(rest, name, field ? restOf(entry, field->type(), field->at(record)) : entry);
  }
  return rest;
}

JsonValue restOfList(const JsonValue& from, const Type& type, void* list) {
  const std::size_t count = type.count(list);
  if (type.element().kind != Kind::Record || count != from.size()) return {};
  const bool hasFixedPlaces = !type.resize(list, count + 1);
  if (!hasFixedPlaces) type.resize(list, count);
  Entries entries(type.element());
  JsonValue rest;
  for (std::size_t i = 0; i < count; ++i) {
    const Entries::Name name = hasFixedPlaces ? Entries::Name{"", i} : entries.nameOf(from[i]);
    JsonValue inner = restOf(from[i], type.element(), type.item(list, i));
    if (!inner.is_null()) rest[name.first][std::to_string(name.number)] = std::move(inner);
  }
  return rest;
}

// Only of what was read: the text's form is that of the type.
JsonValue restOf(const JsonValue& from, const Type& type, void* value) {
  if (type.kind == Kind::Record && from.is_object()) return restOfRecord(from, type, value);
  if (type.kind == Kind::List && from.is_array()) return restOfList(from, type, value);
  if (type.kind == Kind::Optional && type.count(value) > 0) return restOf(from, type.element(), type.item(value, 0));
  JsonValue rest;
  if (type.kind == Kind::Map && from.is_object() && type.count(value) == from.size())
    for (const auto& [key, entry] : from.items())
      if (void* const place = type.insert(value, key)) add(rest, key, restOf(entry, type.element(), place));
  return rest;
}

void putBack(const JsonValue& rest, const Type& type, JsonValue& into);

void putBackInto(JsonValue& from, const std::string& name, const JsonValue& rest, const Type& type) {
  if (const auto entry = from.find(name); entry != from.end()) putBack(rest, type, *entry);
}

void putBackList(const JsonValue& rest, const Type& element, JsonValue& list) {
  Entries entries(element);
  for (std::size_t i = 0; i < list.size(); ++i) {
    const Entries::Name name = entries.nameOf(list[i]);
    for (const auto& [first, number] : {name, Entries::Name{"", i}})
      if (const auto alike = rest.find(first); alike != rest.end())
        if (const auto inner = alike->find(std::to_string(number)); inner != alike->end())
          putBack(*inner, element, list[i]);
  }
}

// What the record no longer has, such as a hero who was given away, takes its rest along.
void putBack(const JsonValue& rest, const Type& type, JsonValue& into) {
  if (type.kind == Kind::Optional) return putBack(rest, type.element(), into);
  if (type.kind == Kind::List) return putBackList(rest, type.element(), into);
  for (const auto& [name, inner] : rest.items()) {
    const Field* const field = type.kind == Kind::Record ? fieldOf(type, name) : nullptr;
    if (type.kind == Kind::Map)
      putBackInto(into, name, inner, type.element());
    else if (field)
      putBackInto(into, name, inner, field->type());
    else
      into[name] = inner;
  }
}

}  // namespace

RecordText readRecord(std::string_view text, const Type& type, void* record) {
  RecordText read;
  try {
    JsonValue from = parse(text);
    if (type.kind == Kind::Record && from.is_object())
      read.problem = readFields(from, type, record);
    else
      readValue(from, type, record);
    read.own = toJson(type, record);
    if (read.own != text)
      if (const JsonValue rest = restOf(from, type, record); !rest.is_null()) read.rest = rest.dump();
  } catch (const JsonProblem& problem) {
    read.isReadable = false;
    read.problem = problem.what();
  }
  return read;
}

std::string withRest(std::string text, const std::string& rest, const Type& type) {
  if (rest.empty()) return text;
  JsonValue whole = parse(text);
  putBack(parseJson(rest), type, whole);
  return whole.dump();
}
