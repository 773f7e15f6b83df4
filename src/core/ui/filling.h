// A screen that is filled again and again, by tabs or by a list beside it, wants only the replies to its last filling:
//
//   Filling filling{*this};                                                          a member
//   filling.begin();                                                                 whenever it shows something else
//   Ranking::Request(id, filling.whileCurrent([this](const Ranking& reply) { ... }));     dropped after the next begin
//
// A list that grows by pages asks for one at a time: `if (!filling.awaitsPage()) Page::Request(filling.page(...));`
#pragma once

#include <utility>

#include "engine/base/ref.h"

class Filling {
 public:
  explicit Filling(engine::Object& screen) : owner(screen) {}

  void begin() { ++number; }
  bool awaitsPage() const { return askedPage == number; }

  // The call is left out when the screen is gone, too.
  template <class Call>
  auto whileCurrent(Call later) const {
    return [this, screen = owner, asked = number, later = std::move(later)](auto&&... arguments) {
      if (screen && asked == number) later(arguments...);
    };
  }

  template <class Call>
  auto page(Call later) {
    askedPage = number;
    return whileCurrent([this, later = std::move(later)](auto&&... arguments) {
      askedPage = none;
      later(arguments...);
    });
  }

 private:
  static constexpr int none = -1;
  engine::Ref<engine::Object> owner;
  int number = 0, askedPage = none;
};
