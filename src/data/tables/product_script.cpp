/*
 * Reads the products, drops the inactive ones and finds products by kind. It also supplies the
 * numbers of super balls in two packages for use in texts.
 */
#include "data/tables/product_script.h"

#include <algorithm>

#include "core/tables/text_numbers.h"
#include "data/tables/product_pay_script.h"

namespace {

const TableFile<ProductScript> file("product");

// Gives 0 if no product of this kind is in the table, for example because it is inactive.
int superBallsOf(ProductScript::Kind kind) {
  const TableRow<ProductScript> product = ProductScript::GET(kind);
  return product ? product->super_ball : 0;
}
const TextNumber starter("starterSuperBalls", [] { return superBallsOf(ProductScript::package_starter); });
const TextNumber wedding("fairSuperBalls", [] { return superBallsOf(ProductScript::package_wedding); });

}  // namespace

void ProductScript::read(Cells& row) {
  row.read(id);
  row.read(code);
  row.read(kind);
  row.text(title, "title");
  row.text(description, "description");
  row.read(super_ball);
  row.read(super_pass);
  // Must come after both amounts are read, as it puts them into the text. The pass is given in
  // whole days: 2,592,000 seconds become 30.
  description = withRowNumbers(description, {super_ball, passDays()});
  for (std::string* content : {&hero, &skin, &mod, &item}) row.read(*content);
  int state = 1;
  row.read(state);
  // Any state other than 1 excludes the product.
  active = state == 1;
  if (!active) row.leaveOut();
}

TableRow<ProductScript> ProductScript::GET(Kind kind) {
  // Searches by kind, as the table's key is the code; the result is null if there is none.
  const auto product =
      std::ranges::find_if(GET_LIST(), [&](const TableRow<ProductScript>& row) { return row->kind == kind; });
  return product == GET_LIST().end() ? nullptr : *product;
}

std::string ProductScript::GetPriceString() const { return ProductPayScript::GET_PRICE(id); }
