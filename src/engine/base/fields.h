// Reflection: FIELDS(title, rows, (closeButton, "close")) inside a class lists its fields. Templates, JSON records,
// saved files, copies and the developer tools use these lists. A Type describes how to read and change a value whose
// C++ type isn't known at compile time.
#pragma once

#include <array>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "engine/base/macros.h"
#include "engine/base/math.h"
#include "engine/base/ordered_map.h"
#include "engine/base/ref.h"

namespace engine {

enum class Kind : std::uint8_t {
  Flag,
  Int,    // 1 to 8 bytes, signed or not
  Float,  // 4 or 8 bytes
  Text,
  Enum,       // a number whose values have names
  Numbers,    // several floats: Vec2, Vec3, Vec4, Quat
  Written,    // converted by its writeText and readText: colours, dates
  Reference,  // Ref<T>
  List,
  Map,       // text or number keys
  Optional,  // std::optional
  Record,    // a struct with FIELDS
  Constant,  // an Argument
};

// The constant argument of an operation that is called by a control, a clip's event or a delayed call.
using Argument = std::variant<std::monostate, bool, int, float, std::string, Ref<Object>>;

struct Type;

struct Field {
  std::string_view name;
  const Type& (*type)();
  void* (*at)(void* owner);
};
using Fields = std::vector<Field>;

struct EnumName {
  std::string_view name;
  std::int64_t value;
};

struct Type {
  Kind kind;
  std::uint8_t size = 0;    // bytes of an Int, Float or Enum; floats of Numbers
  bool isSigned = false;    // Int and Enum
  bool references = false;  // may contain a Ref, at any depth
  void (*assign)(void* to, const void* from) = nullptr;

  const Fields& (*fields)() = nullptr;                // Record
  const std::vector<EnumName>& (*names)() = nullptr;  // Enum
  std::string (*write)(const void*) = nullptr;        // Written
  bool (*read)(void*, std::string_view) = nullptr;    // Written; false: invalid, value unchanged
  Object* (*target)(const void*) = nullptr;           // Reference
  bool (*refer)(void*, Object*) = nullptr;            // Reference; false: not of this type
  const std::type_info* refersTo = nullptr;           // Reference

  const Type& (*element)() = nullptr;                      // List, Map, Optional
  std::size_t (*count)(const void*) = nullptr;             // List, Map, Optional (0 or 1)
  bool (*resize)(void*, std::size_t) = nullptr;            // List, Optional; Map only to 0; false: not possible
  void* (*item)(void*, std::size_t) = nullptr;             // List, Map, Optional
  std::string (*key)(const void*, std::size_t) = nullptr;  // Map
  void* (*insert)(void*, std::string_view key) = nullptr;  // Map; nullptr if the key is invalid
};

template <class T>
const Type& typeOf();

// Only the values from -1 to this limit minus 1 have names. Larger enumerations specialise it beside their declaration.
template <class E>
inline constexpr int enumNamesBelow = 128;

// Replaces each reference in `value` by the object that `map` returns for its target; nullptr leaves it as it is.
void redirect(void* value, const Type& type, const std::function<Object*(Object*)>& map);

namespace detail {

// These read and write any integer or enumeration. Writing returns false if the number doesn't fit the type.
std::int64_t readInteger(const void* value, const Type& type);
bool writeInteger(void* value, const Type& type, std::int64_t number, bool beyondSigned);

template <class E, E... values>
constexpr std::string_view spelled() {
  return __PRETTY_FUNCTION__;
}
std::vector<EnumName> namesFrom(std::string_view spelled, std::int64_t first);

template <class E>
const std::vector<EnumName>& enumNames() {
  static const std::vector<EnumName> names = []<int... i>(std::integer_sequence<int, i...>) {
    return namesFrom(spelled<E, E(i - 1)...>(), -1);
  }(std::make_integer_sequence<int, enumNamesBelow<E> + 1>());
  return names;
}

}  // namespace detail

// Returns the name of an enumeration's value, or its number if it has none.
template <class E>
  requires std::is_enum_v<E>
std::string nameOf(E value) {
  for (const EnumName& e : detail::enumNames<E>())
    if (e.value == std::int64_t(value)) return std::string(e.name);
  return std::to_string(std::int64_t(value));
}
template <class E>
  requires std::is_enum_v<E>
std::optional<E> enumNamed(std::string_view name) {
  for (const EnumName& e : detail::enumNames<E>())
    if (e.name == name) return E(e.value);
  return {};
}

// A type that is kept as text in a field has these two functions, declared beside it.
inline std::string writeText(const Color& color) { return "#" + color.toHexWithAlpha(); }
inline bool readText(std::string_view text, Color& color) {
  const std::optional<Color> read = Color::parse(text);
  if (read) color = *read;
  return read.has_value();
}

template <class T>
concept Written = requires(const T& from, T& to) {
  { writeText(from) } -> std::same_as<std::string>;
  { readText(std::string_view(), to) } -> std::same_as<bool>;
};
template <class T>
concept HasFields = requires(Fields& fields) { T::template listFields<T>(fields); };

namespace detail {
// Returns `fields`; throws if two have the same key, as one value would be lost.
Fields withUniqueKeys(Fields fields);
}  // namespace detail

// The fields of a record, beginning with those of a base class that FIELDS_WITH names.
template <class T>
const Fields& fieldsOf() {
  static const Fields fields = [] {
    Fields list;
    T::template listFields<T>(list);
    return detail::withUniqueKeys(std::move(list));
  }();
  return fields;
}

namespace detail {

template <class T>
void assign(void* to, const void* from) {
  *static_cast<T*>(to) = *static_cast<const T*>(from);
}

template <class T>
Type basic(Kind kind, std::size_t size = 0) {
  Type type{kind};
  type.size = std::uint8_t(size);
  if constexpr (std::is_copy_assignable_v<T>) type.assign = assign<T>;  // not for assets, which can't be copied
  return type;
}

template <class T>
concept ListLike = requires(T& list) {
  typename T::value_type;
  list.size();
  { list[std::size_t(0)] } -> std::same_as<typename T::value_type&>;
} && !std::same_as<T, std::string>;

template <class T>
concept MapLike = requires(T& map, const typename T::key_type& key) {
  typename T::mapped_type;
  map[key];
};

template <class T>
struct IsOrderedMap : std::false_type {};
template <class K, class V>
struct IsOrderedMap<OrderedMap<K, V>> : std::true_type {
  using Key = K;
  using Value = V;
};

template <class T>
struct IsRef : std::false_type {};
template <class T>
struct IsRef<Ref<T>> : std::true_type {
  using Target = T;
};

template <class T>
struct IsOptional : std::false_type {};
template <class T>
struct IsOptional<std::optional<T>> : std::true_type {
  using Value = T;
};

template <class T>
struct IsArray : std::false_type {};
template <class T, std::size_t n>
struct IsArray<std::array<T, n>> : std::true_type {};

bool parseKey(std::string_view text, std::int64_t& number);

template <class K>
std::optional<K> keyFrom(std::string_view text) {
  if constexpr (std::is_same_v<K, std::string>) {
    return std::string(text);
  } else {
    if constexpr (std::is_enum_v<K>)
      if (const std::optional<K> named = enumNamed<K>(text)) return named;
    std::int64_t number;
    if (!parseKey(text, number)) return {};
    return K(number);
  }
}
template <class K>
std::string keyText(const K& key) {
  if constexpr (std::is_same_v<K, std::string>) {
    return key;
  } else {
    return std::to_string(std::int64_t(key));
  }
}

template <class Map, class Key, class Value>
Type mapType() {
  Type type = basic<Map>(Kind::Map);
  type.element = typeOf<Value>;
  type.references = typeOf<Value>().references;
  type.count = [](const void* map) { return static_cast<const Map*>(map)->size(); };
  type.resize = [](void* map, std::size_t count) {
    if (count == 0) static_cast<Map*>(map)->clear();
    return count == 0;
  };
  type.item = [](void* map, std::size_t i) -> void* {
    return &std::next(static_cast<Map*>(map)->begin(), std::ptrdiff_t(i))->second;
  };
  type.key = [](const void* map, std::size_t i) {
    return keyText<Key>(std::next(static_cast<const Map*>(map)->begin(), std::ptrdiff_t(i))->first);
  };
  type.insert = [](void* map, std::string_view text) -> void* {
    const std::optional<Key> key = keyFrom<Key>(text);
    return key ? &(*static_cast<Map*>(map))[*key] : nullptr;
  };
  return type;
}

template <class T>
Type makeType() {
  if constexpr (std::is_same_v<T, bool>) {
    return basic<T>(Kind::Flag);
  } else if constexpr (std::is_same_v<T, std::string>) {
    return basic<T>(Kind::Text);
  } else if constexpr (std::is_same_v<T, Argument>) {
    Type type = basic<T>(Kind::Constant);
    type.references = true;
    return type;
  } else if constexpr (std::is_floating_point_v<T>) {
    return basic<T>(Kind::Float, sizeof(T));
  } else if constexpr (std::is_integral_v<T>) {
    Type type = basic<T>(Kind::Int, sizeof(T));
    type.isSigned = std::is_signed_v<T>;
    return type;
  } else if constexpr (std::is_enum_v<T>) {
    Type type = basic<T>(Kind::Enum, sizeof(T));
    type.isSigned = std::is_signed_v<std::underlying_type_t<T>>;
    type.names = enumNames<T>;
    return type;
  } else if constexpr (std::is_same_v<T, Vec2> || std::is_same_v<T, Vec3> || std::is_same_v<T, Vec4> ||
                       std::is_same_v<T, Quat>) {
    return basic<T>(Kind::Numbers, sizeof(T) / sizeof(float));
  } else if constexpr (Written<T>) {
    Type type = basic<T>(Kind::Written);
    type.write = [](const void* value) { return writeText(*static_cast<const T*>(value)); };
    type.read = [](void* value, std::string_view text) { return readText(text, *static_cast<T*>(value)); };
    return type;
  } else if constexpr (IsRef<T>::value) {
    using Target = typename IsRef<T>::Target;
    Type type = basic<T>(Kind::Reference);
    type.references = true;
    type.refersTo = &typeid(Target);
    type.target = [](const void* ref) -> Object* { return static_cast<const T*>(ref)->get(); };
    type.refer = [](void* ref, Object* object) {
      Target* target = dynamic_cast<Target*>(object);
      *static_cast<T*>(ref) = T(target);
      return target != nullptr || object == nullptr;
    };
    return type;
  } else if constexpr (IsOptional<T>::value) {
    using Value = typename IsOptional<T>::Value;
    Type type = basic<T>(Kind::Optional);
    type.element = typeOf<Value>;
    type.references = typeOf<Value>().references;
    type.count = [](const void* value) { return std::size_t(static_cast<const T*>(value)->has_value()); };
    type.resize = [](void* value, std::size_t count) {
      T& optional = *static_cast<T*>(value);
      if (count == 0) optional.reset();
      if (count > 0 && !optional) optional.emplace();
      return count <= 1;
    };
    type.item = [](void* value, std::size_t) -> void* { return &**static_cast<T*>(value); };
    return type;
  } else if constexpr (IsOrderedMap<T>::value) {
    return mapType<T, typename IsOrderedMap<T>::Key, typename IsOrderedMap<T>::Value>();
  } else if constexpr (MapLike<T>) {
    return mapType<T, typename T::key_type, typename T::mapped_type>();
  } else if constexpr (ListLike<T>) {
    using Value = typename T::value_type;
    Type type = basic<T>(Kind::List);
    type.element = typeOf<Value>;
    if constexpr (!HasFields<Value>)
      type.references = typeOf<Value>().references;
    else
      type.references = true;  // assumed, because a record may contain a list of its own type
    type.count = [](const void* list) { return static_cast<const T*>(list)->size(); };
    type.resize = [](void* list, std::size_t count) {
      if constexpr (IsArray<T>::value) {
        return count == static_cast<T*>(list)->size();
      } else {
        static_cast<T*>(list)->resize(count);
        return true;
      }
    };
    type.item = [](void* list, std::size_t i) -> void* { return &(*static_cast<T*>(list))[i]; };
    return type;
  } else {
    static_assert(HasFields<T>, "this type can't be a field: give it FIELDS, or writeText and readText");
    Type type = basic<T>(Kind::Record);
    type.fields = fieldsOf<T>;
    type.references = true;
    return type;
  }
}

}  // namespace detail

template <class T>
const Type& typeOf() {
  static const Type type = detail::makeType<T>();
  return type;
}

}  // namespace engine

#define ENGINE_FIELD(member, key)                                                      \
  list_.push_back({key, &engine::typeOf<std::remove_cvref_t<decltype(Self_::member)>>, \
                   [](void* owner_) -> void* { return &static_cast<Self_*>(owner_)->member; }});

// Used inside a class, after its members. The fields of a base class are included if it is a component, or if it is
// named by FIELDS_WITH.
#define FIELDS(...)                               \
  struct FieldsMark_ {};                          \
  template <class Self_>                          \
  static void listFields(engine::Fields& list_) { \
    ENGINE_EACH(ENGINE_FIELD, __VA_ARGS__)        \
    (void)list_;                                  \
  }
#define FIELDS_WITH(Base, ...)                    \
  struct FieldsMark_ {};                          \
  template <class Self_>                          \
  static void listFields(engine::Fields& list_) { \
    Base::template listFields<Self_>(list_);      \
    ENGINE_EACH(ENGINE_FIELD, __VA_ARGS__)        \
  }
