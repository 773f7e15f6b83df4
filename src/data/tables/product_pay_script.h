// What the products cost, by country.
#pragma once

#include <string>
#include <vector>

#include "core/tables/table.h"

class ProductPayScript : public Table<ProductPayScript, std::string> {
 public:
  std::string code;  // "US"
  std::string currency_unit;
  std::vector<float> price;  // of product 1, 2, 3 ...

  // In the country of the device, "USD 4.99"; countries without prices of their own have those of the US.
  static std::string GET_PRICE(int id);

  std::string key() const { return code; }
  void read(Cells& row);
};
