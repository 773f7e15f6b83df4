/*
 * Handles field values whose types are known only at run time through a Type: it replaces
 * references inside nested values, and reads and writes integers of different sizes as 64-bit
 * numbers. It also checks field names for duplicates, extracts enum names from compiler text and
 * parses integer keys.
 */
#include "engine/base/fields.h"

#include <charconv>
#include <set>
#include <stdexcept>

namespace engine {

void redirect(void* value, const Type& type, const std::function<Object*(Object*)>& map) {
  // Skips whole subtrees that can't hold a reference.
  if (!type.references) return;
  switch (type.kind) {
    case Kind::Reference:
      // If `map` returns nullptr, the reference stays as it is.
      if (Object* counterpart = map(type.target(value))) type.refer(value, counterpart);
      break;
    case Kind::Constant:
      if (Ref<Object>* ref = std::get_if<Ref<Object>>(static_cast<Argument*>(value)))
        if (Object* counterpart = map(ref->get())) *ref = counterpart;
      break;
    case Kind::Record:
      for (const Field& field : type.fields()) redirect(field.at(value), field.type(), map);
      break;
    case Kind::List:
    case Kind::Map:
    case Kind::Optional:
      for (std::size_t i = 0; i < type.count(value); ++i) redirect(type.item(value, i), type.element(), map);
      break;
    default: break;
  }
}

namespace detail {

namespace {

template <class Number>
bool writeAs(void* value, std::int64_t number, bool beyondSigned) {
  if constexpr (std::is_same_v<Number, std::uint64_t>) {
    // With `beyondSigned`, `number` holds the bits of a value above the signed range: 2^64 - 1
    // arrives as -1. Only this type can hold such values; a plain negative number is refused.
    if (!beyondSigned && number < 0) return false;
  } else {
    // A number that doesn't fit leaves the value untouched, such as 300 for 8 bits.
    if (beyondSigned || !std::in_range<Number>(number)) return false;
  }
  *static_cast<Number*>(value) = Number(number);
  return true;
}

// Calls `call` with a zero of the integer type that `type` describes by its size and sign.
template <class Call>
auto asInteger(const Type& type, const Call& call) {
  switch (type.size) {
    case 1: return type.isSigned ? call(std::int8_t()) : call(std::uint8_t());
    case 2: return type.isSigned ? call(std::int16_t()) : call(std::uint16_t());
    case 4: return type.isSigned ? call(std::int32_t()) : call(std::uint32_t());
    default: return type.isSigned ? call(std::int64_t()) : call(std::uint64_t());
  }
}

}  // namespace

Fields withUniqueKeys(Fields fields) {
  std::set<std::string_view> keys;
  for (const Field& field : fields)
    if (!keys.insert(field.name).second) throw std::logic_error("two fields are called " + std::string(field.name));
  return fields;
}

std::int64_t readInteger(const void* value, const Type& type) {
  // An unsigned 64-bit value above the signed maximum comes out negative, with the same bits.
  return asInteger(type, [value](auto number) { return std::int64_t(*static_cast<const decltype(number)*>(value)); });
}

bool writeInteger(void* value, const Type& type, std::int64_t number, bool beyondSigned) {
  return asInteger(type, [&](auto as) { return writeAs<decltype(as)>(value, number, beyondSigned); });
}

// Parses the list of values as the compiler writes it: "... = {Kind::A, Kind::B, (Kind)2}; ...". Values without a name
// are written as casts.
std::vector<EnumName> namesFrom(std::string_view spelled, std::int64_t first) {
  // The names are views into `spelled`, so its text must outlive them.
  std::vector<EnumName> names;
  // Depending on the compiler, the list is in braces or in angle brackets.
  constexpr std::string_view opening = "values = ";
  spelled.remove_prefix(spelled.find(opening) + opening.size());
  spelled = spelled.substr(1, spelled.rfind(spelled.front() == '{' ? '}' : '>') - 1);
  // The value rises for unnamed entries too. With `first` 0, the example gives A = 0 and B = 1,
  // and skips 2.
  for (std::int64_t value = first; !spelled.empty(); ++value) {
    const std::size_t end = std::min(spelled.find(", "), spelled.size());
    std::string_view name = spelled.substr(0, end);
    spelled.remove_prefix(std::min(end + 2, spelled.size()));
    if (const std::size_t scope = name.rfind("::"); scope != name.npos) name.remove_prefix(scope + 2);
    if (name.find(')') == name.npos) names.push_back({name, value});  // leaves out "(Kind)7"
  }
  return names;
}

bool parseKey(std::string_view text, std::int64_t& number) {
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The whole text must be a number, so "", "12x" and numbers beyond 64 bits are refused. `number`
  // may have changed even then: "12x" sets it to 12.
  return error == std::errc() && end == text.data() + text.size();
}

}  // namespace detail

}  // namespace engine
