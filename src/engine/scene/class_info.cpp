/*
 * Keeps the table of component classes, finds classes, fields and operations by name, and converts
 * operation arguments. Registration objects fill the table through registerClass during static
 * initialisation; findClass and allClasses read it without a lock. When an operation is called,
 * ArgumentAs turns its argument into the type of the parameter by way of number(), numberNamedIn()
 * or text().
 */
#include "engine/scene/class_info.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>
#include <unordered_map>

#include "engine/base/format.h"
#include "engine/base/log.h"

namespace engine {

namespace {

struct Registry {
  std::unordered_map<std::string, const ClassInfo*> byName;
  std::unordered_map<std::string, std::vector<const ClassInfo*>> byLastName;
};

// Built on first use, because registrations in other .cpp files can run before the statics of this
// one are initialised.
Registry& registry() {
  static Registry instance;
  return instance;
}

std::string lastName(const std::string& name) {
  const std::size_t scope = name.rfind("::");
  return scope == name.npos ? name : name.substr(scope + 2);
}

template <class List>
auto findNamed(const List& list, std::string_view name) {
  // If several have that name, the last wins, so that a class can override an entry of its base.
  const auto found = std::find_if(list.rbegin(), list.rend(), [name](const auto& entry) { return entry.name == name; });
  // The result points into `list`, so it lasts only as long as the list does.
  return found == list.rend() ? nullptr : &*found;
}

}  // namespace

const Field* ClassInfo::field(std::string_view fieldName) const { return findNamed(fields(), fieldName); }
const Operation* ClassInfo::operation(std::string_view operationName) const {
  return findNamed(operations(), operationName);
}

const ClassInfo* findClass(std::string_view name) {
  std::string wanted(name);
  for (std::size_t dot; (dot = wanted.find('.')) != wanted.npos;) wanted.replace(dot, 1, "::");
  const Registry& known = registry();
  if (const auto exact = known.byName.find(wanted); exact != known.byName.end()) return exact->second;
  // The keys here have no scope, so a partly scoped name such as "UI::FxSSUpFade" misses and goes
  // on to the search by ending.
  const auto alike = known.byLastName.find(wanted);
  if (alike == known.byLastName.end()) {
    // Outer scopes may be left out: "UI::FxSSUpFade" finds "Vask::Fx::UI::FxSSUpFade".
    for (const auto& [full, info] : known.byName)
      if (full.ends_with("::" + wanted)) return info;
    return nullptr;
  }
  // The front is the class that registered first, an order that can vary between .cpp files.
  if (alike->second.size() > 1) logWarning("several classes are called " + wanted + ": name its scope as well");
  return alike->second.front();
}

std::vector<const ClassInfo*> allClasses() {
  std::vector<const ClassInfo*> all;
  for (const auto& [name, info] : registry().byName) all.push_back(info);
  std::ranges::sort(all, {}, &ClassInfo::name);
  return all;
}

namespace detail {

void registerClass(const ClassInfo& info) {
  Registry& known = registry();
  // The first class of a full name wins. A repeated one is left out of both maps, so it can't make
  // its last name look ambiguous.
  if (known.byName.emplace(info.name, &info).second) known.byLastName[lastName(info.name)].push_back(&info);
}

double ArgumentAs::number() const {
  if (const bool* flag = std::get_if<bool>(&argument)) return *flag;
  if (const int* whole = std::get_if<int>(&argument)) return *whole;
  if (const float* real = std::get_if<float>(&argument)) return *real;
  // Stays 0 for an empty argument, a reference or text that doesn't start with a number; "12px"
  // gives 12.
  double read = 0;
  if (const std::string* text = std::get_if<std::string>(&argument))
    std::from_chars(text->data(), text->data() + text->size(), read);
  return read;
}

// Returns `number()` if one of the names has that value. Other numbers throw, because operations use enumerations as
// indices.
std::int64_t ArgumentAs::numberNamedIn(const std::vector<EnumName>& names) const {
  // Compared as a double, so that 1.5 matches no name instead of being cut to 1.
  const double given = number();
  for (const EnumName& e : names)
    if (double(e.value) == given) return e.value;
  throw std::out_of_range("no value is called " + text() + " here");
}

std::string ArgumentAs::text() const {
  return std::visit(
      [](const auto& value) -> std::string {
        if constexpr (std::is_constructible_v<FormatArgument, decltype(value)>)
          return toText(value);
        else
          return "";  // empty, or a reference
      },
      argument);
}

}  // namespace detail

}  // namespace engine
