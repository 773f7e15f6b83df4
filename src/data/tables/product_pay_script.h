// Prices of the shop's products, by country.
#pragma once

#include <string>
#include <vector>

#include "core/tables/table.h"

class ProductPayScript : public Table<ProductPayScript, std::string> {
 public:
  std::string code;  // "US"
  std::string currency_unit;
  std::vector<float> price;  // of products 1, 2, 3 ...

  // Returns the price in the device's country, "USD 4.99". Countries without prices use those of the US.
  static std::string GET_PRICE(int id);

  std::string key() const { return code; }
  void read(Cells& row);
};
