// What the shop sells for money: the super pass, packs of super balls, and packages for an occasion.
#pragma once

#include <string>

#include "core/tables/table.h"

class ProductScript : public Table<ProductScript, std::string> {
 public:
  enum Kind : int {
    SuperPass = 0,
    SuperBallPack1 = 1,
    SuperBallPack2 = 2,
    SuperBallPack3 = 3,
    SuperBallPack4 = 4,
    package_starter = 5,
    package_wedding = 6,
  };

  int id = 0;        // also the place of its price
  std::string code;  // how the store calls it
  Kind kind = SuperPass;
  std::string title;
  std::string description;
  int super_ball = 0;
  int super_pass = 0;                 // seconds
  std::string hero, skin, mod, item;  // what else is in it
  bool active = false;                // what isn't, never gets into the table

  using Table::GET;
  static TableRow<ProductScript> GET(Kind kind);  // the first of the kind
  static TableRow<ProductScript> GET_SUPER_PASS() { return GET(SuperPass); }

  std::string GetPriceString() const;
  int passDays() const { return super_pass / 86'400; }

  std::string key() const { return code; }
  void read(Cells& row);
};
