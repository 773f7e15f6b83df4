#include "engine/base/fields.h"

#include <charconv>

namespace engine {

void redirect(void* value, const Type& type, const std::function<Object*(Object*)>& map) {
  if (!type.references) return;
  switch (type.kind) {
    case Kind::Reference:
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

// "... = {Kind::A, Kind::B, (Kind)2}; ..." as the compiler spells a list of values: one without a name is a cast.
std::vector<EnumName> namesFrom(std::string_view spelled, std::int64_t first) {
  std::vector<EnumName> names;
  spelled.remove_prefix(spelled.find('{') + 1);
  spelled = spelled.substr(0, spelled.find('}'));
  for (std::int64_t value = first; !spelled.empty(); ++value) {
    const std::size_t end = std::min(spelled.find(", "), spelled.size());
    std::string_view name = spelled.substr(0, end);
    spelled.remove_prefix(std::min(end + 2, spelled.size()));
    if (name.starts_with('(')) continue;
    if (const std::size_t scope = name.rfind("::"); scope != name.npos) name.remove_prefix(scope + 2);
    names.push_back({name, value});
  }
  return names;
}

bool parseKey(std::string_view text, std::int64_t& number) {
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size();
}

}  // namespace detail

}  // namespace engine
