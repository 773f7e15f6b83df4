/*
 * Feeds small tables of products and prices in as text and checks what the lookups return. The
 * second test changes the device's country between lookups, so a price has to be chosen at the
 * call and not when the table is loaded.
 */
#include "core/tables/lang.h"
#include "data/tables/product_pay_script.h"
#include "data/tables/product_script.h"
#include "game_test.h"

namespace {

struct ProductTest : GameTest {
  bool loadProducts(const std::string& text) {
    content->add("product", text);
    return ProductScript::INIT();
  }
};

}  // namespace

TEST_F(ProductTest, TableKeepsOnlySoldProducts) {
  ASSERT_TRUE(
      loadProducts("1,pass,0,0,0,0,86400,0,0,0,0,1\n2,old,1,0,0,5,0,0,0,0,0,0\n3,old,1,0,0,6,0,0,0,0,0,1\n"
                   "4,new,1,0,0,7,0,0,0,0,0,1\n5,new,1,0,0,8,0,0,0,0,0,2\n"));
  // The last column decides: rows 1, 3 and 4 have 1 there and stay, rows 2 (0) and 5 (2) are
  // dropped. So "old" can only mean row 3.
  EXPECT_EQ(ProductScript::GET_LIST().size(), 3u);
  EXPECT_EQ(ProductScript::GET("old")->super_ball, 6);
  EXPECT_EQ(ProductScript::GET(ProductScript::SuperBallPack1)->id, 3);
  EXPECT_EQ(ProductScript::GET_SUPER_PASS()->super_pass, 86400);
  EXPECT_FALSE(ProductScript::GET(ProductScript::package_wedding));
  // Two rows on sale share a name, so loading fails.
  EXPECT_FALSE(loadProducts("1,pass,0,0,0,0,0,0,0,0,0,1\n2,pass,1,0,0,0,0,0,0,0,0,1\n"));
}

TEST_F(ProductTest, PricesDependOnCountry) {
  Lang::Instance()->GetPatchMsg();  // loads the format of numbers
  content->add("product_pay", "US,USD,4.99,3.50\r\nKR,KRW,5500\r\n");
  ASSERT_TRUE(ProductPayScript::INIT());
  std::string& country = engine::device().facts.country;
  EXPECT_EQ(ProductPayScript::GET_PRICE(1), "USD 4.99");
  EXPECT_EQ(ProductPayScript::GET_PRICE(2), "USD 3.5");
  country = "KR";
  EXPECT_EQ(ProductPayScript::GET_PRICE(1), "KRW 5,500");
  EXPECT_EQ(ProductPayScript::GET_PRICE(2), "");  // not sold in this country
  // PT has no row and falls back to the US prices.
  country = "PT";
  EXPECT_EQ(ProductPayScript::GET_PRICE(1), "USD 4.99");
  EXPECT_EQ(ProductPayScript::GET_PRICE(0), "");
}
