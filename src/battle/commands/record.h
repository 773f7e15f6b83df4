// Records give names to a command's values. A record is a plain struct. Its fields, in their order, are the values of
// the command's line in the battle log. `command` is the type that it is sent as; where several commands share a
// record, the sender names the type.
#pragma once

#include <cstddef>
#include <tuple>
#include <type_traits>
#include <utility>

#include "core/base/game_object.h"

namespace commands {

// A flag that the battle log writes as 0 or 1, not as False or True.
class Digit {
 public:
  constexpr Digit(bool isSet = false) : isSet_(isSet) {}
  constexpr operator bool() const { return isSet_; }

 private:
  bool isSet_;
};

// A unit that the battle log writes as the number `nobody`, not as "null", if it is nullptr.
template <int nobody>
struct UnitOr {
  UnitOr(GameObject named = nullptr) : unit(std::move(named)) {}
  GameObject unit;
};

template <class T>
concept Record = std::is_aggregate_v<T> && std::is_class_v<T>;

namespace detail {

struct Anything {
  template <class T>
  operator T() const;
};

template <class T, class... Values>
consteval std::size_t fieldCount() {
  if constexpr (requires { T{Values()..., Anything()}; })
    return fieldCount<T, Values..., Anything>();
  else
    return sizeof...(Values);
}

}  // namespace detail

// References to the fields, in their order.
template <class T>
  requires Record<std::remove_const_t<T>>
constexpr auto fieldsOf(T& record) {
  constexpr std::size_t count = detail::fieldCount<std::remove_const_t<T>>();
  static_assert(count <= 7, "a longer record needs a line here");
  if constexpr (count == 0) {
    return std::tie();
  } else if constexpr (count == 1) {
    auto& [a] = record;
    return std::tie(a);
  } else if constexpr (count == 2) {
    auto& [a, b] = record;
    return std::tie(a, b);
  } else if constexpr (count == 3) {
    auto& [a, b, c] = record;
    return std::tie(a, b, c);
  } else if constexpr (count == 4) {
    auto& [a, b, c, d] = record;
    return std::tie(a, b, c, d);
  } else if constexpr (count == 5) {
    auto& [a, b, c, d, e] = record;
    return std::tie(a, b, c, d, e);
  } else if constexpr (count == 6) {
    auto& [a, b, c, d, e, f] = record;
    return std::tie(a, b, c, d, e, f);
  } else {
    auto& [a, b, c, d, e, f, g] = record;
    return std::tie(a, b, c, d, e, f, g);
  }
}

}  // namespace commands
