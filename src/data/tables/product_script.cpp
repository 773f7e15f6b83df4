#include "data/tables/product_script.h"

#include <algorithm>

#include "data/tables/product_pay_script.h"

namespace {
const TableFile<ProductScript> file("product");
}

void ProductScript::read(Cells& row) {
  row.read(id);
  row.read(code);
  row.read(kind);
  row.text(title, "title");
  row.text(description, "description");
  row.read(super_ball);
  row.read(super_pass);
  for (std::string* content : {&hero, &skin, &mod, &item}) row.read(*content);
  int state = 1;
  row.read(state);
  active = state == 1;
  if (!active) row.leaveOut();
}

TableRow<ProductScript> ProductScript::GET(Kind kind) {
  const auto product =
      std::ranges::find_if(GET_LIST(), [&](const TableRow<ProductScript>& row) { return row->kind == kind; });
  return product == GET_LIST().end() ? nullptr : *product;
}

std::string ProductScript::GetPriceString() const { return ProductPayScript::GET_PRICE(id); }
