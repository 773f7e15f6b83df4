// Products that the shop sells for real money: the super pass, packs of super balls, and packages for special
// occasions.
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

  int id = 0;        // also the index of its price, from 1
  std::string code;  // the product's id in the store
  Kind kind = SuperPass;
  std::string title;
  std::string description;
  int super_ball = 0;
  int super_pass = 0;                 // seconds
  std::string hero, skin, mod, item;  // other contents of a package
  bool active = false;                // inactive products are excluded from the table

  using Table::GET;
  static TableRow<ProductScript> GET(Kind kind);  // returns the first product of the kind
  static TableRow<ProductScript> GET_SUPER_PASS() { return GET(SuperPass); }

  std::string GetPriceString() const;
  int passDays() const { return super_pass / 86'400; }

  std::string key() const { return code; }
  void read(Cells& row);
};
