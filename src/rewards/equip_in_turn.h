// Gives a hero several things, one request after the other. One that is refused doesn't stop the rest.
//
//   std::vector<Equipping> steps{Equipping::mod(0, 201), Equipping::item(102)};
//   co_await equipInTurn(hero, steps);   // each step now tells how it went
#pragma once

#include <vector>

#include "engine/base/ref.h"
#include "engine/scene/sequence.h"

class HeroData;

struct Equipping {
  static Equipping item(int id) { return {itemSlot, id}; }
  static Equipping mod(int slot, int id) { return {slot, id}; }
  bool isItem() const { return slot == itemSlot; }

  static constexpr int itemSlot = -1;
  int slot = itemSlot;
  int id = 0;

  bool succeeded = false;
  int replaced = 0;  // what was in that place before; 0: nothing
};

// The steps must outlive it: a variable of the sequence that awaits it does.
engine::Sequence equipInTurn(engine::SharedRef<HeroData> hero, std::vector<Equipping>& steps);
