/*
 * Reads one row of prices per country and writes a product's price with its currency.
 */
#include "data/tables/product_pay_script.h"

#include "core/tables/written.h"
#include "engine/device/device.h"

namespace {
const TableFile<ProductPayScript> file("product_pay");
}

void ProductPayScript::read(Cells& row) {
  row.read(code);
  // All cells after this one are prices, so rows may differ in length.
  row.read(currency_unit);
  while (!row.atEnd()) row.read(price.emplace_back());
}

std::string ProductPayScript::GET_PRICE(int id) {
  TableRow<ProductPayScript> prices = GET(engine::device().facts.country);
  if (!prices) prices = GET("US");
  // Ids start at 1, the vector at 0. A product beyond the end of the row gets an empty text.
  if (!prices || id < 1 || id > int(prices->price.size())) return "";
  return prices->currency_unit + " " + written(prices->price[std::size_t(id - 1)], "#,##0.##");
}
