// The shop's packs of super balls and its super pass, with the panel for details.
#include <algorithm>

#include "core/assets/resources.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/ui_define.h"
#include "core/ui/variable_screen.h"
#include "core/ui/zq_color.h"
#include "data/player/user_data.h"
#include "data/tables/product_script.h"
#include "engine/base/format.h"
#include "engine/data/json.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "lobby/ui_view_manager.h"
#include "modes/campaign/drops/drop_item_popup_manager.h"
#include "shop/product_texts.h"
#include "shop/relay_station_view.h"

using namespace engine;

REGISTER(ProductInfo)

namespace {

// Up to this many packs fit on the shelf without scrolling.
constexpr std::size_t packsInSight = 6;

// Relies on the pack kinds being consecutive in the enumeration, with no other kind between them.
bool isPack(const ProductScript& product) {
  return product.kind >= ProductScript::SuperBallPack1 && product.kind <= ProductScript::SuperBallPack4;
}

bool isFirst(const ProductScript& product) { return UserData::Instance()->isFirstPurchase(product.code); }

Ref<Sprite> pictureOf(const ProductScript& pack) {
  // The kind's number is part of the picture's name, so renumbering the kinds requires renaming
  // the pictures.
  return Resources::Load<Sprite>("etc/product_ball_super_pack" + std::to_string(pack.kind));
}

}  // namespace

// The script must not be null. The picture is set only here, as it stays the same, while
// UpdateData can be repeated after a purchase.
void ProductInfo::init(const TableRow<ProductScript>& script) {
  productScript = script;
  ProductImage->setSprite(pictureOf(*script));
  UpdateData();
}

void ProductInfo::UpdateData() {
  First->setActive(isFirst(*productScript));
  Count->setText(format("x {0}", ZQColor::SetColorHtml(ZQColor::YELLOW, written(productScript->super_ball))));
  PriceText->setText(productScript->GetPriceString());
}

// Packs the wish to open certain details into text, which InitAction reads back when the view
// opens.
std::string RelayStationView::BuildInitData(bool isSuperpassBuy, bool isFirstBuy) {
  return toJson(InitData{isSuperpassBuy, isFirstBuy});
}

void RelayStationView::InitAction(const std::string& data) {
  ProductScrollView->setVertical(1);
  InitData initData;
  // With no data, or data that can't be read, the shop just shows its shelf.
  if (data.empty() || fromJson(data, initData)) return;
  // Cleared, so that the details don't open again when the player returns from another view.
  UIViewManager::Instance()->SaveData("");
  // If both flags are set, the pass wins.
  if (initData.isSuperpassBuy) return OnClickSuperpass();
  if (!initData.isFirstBuy) return;
  // Opens the first pack in the table's order that was never bought. If there is none, no details
  // open.
  for (const TableRow<ProductScript>& product : ProductScript::GET_LIST())
    if (isPack(*product) && isFirst(*product)) return OnClickProduct(product->code);
}

// Appends a cell for each pack without clearing the list, so a second call would show the packs
// twice.
void RelayStationView::initProducts() {
  for (const TableRow<ProductScript>& product : ProductScript::GET_LIST()) {
    if (!isPack(*product)) continue;
    const GameObject cell = copy(ProductPrototype, ProductGroup);
    cell->name = product->code;
    productInfoList.push_back(cell->get<ProductInfo>());
    productInfoList.back()->init(product);
    // Keeps a copy of the code, because the button is clicked long after the loop's variable is
    // gone.
    cell->get<Button>()->clicked.add(Ref<Object>(this), [this, code = product->code] { OnClickProduct(code); });
    // Comes last, so that the cell is already filled when it appears.
    cell->setActive(true);
  }
  // Adapts the shelf's height to the number of packs.
  const bool scrolls = productInfoList.size() > packsInSight;
  ProductScrollView->allow(false, scrolls);
  Rectangle& shelf = *ProductGroup->rectangle();
  // The height was made for six packs, so nine make the shelf 9 / 6 = 1.5 times as high. It is
  // scaled from its current height, which is another reason to do this only once.
  if (scrolls) shelf.setHeight(shelf.height() * float(productInfoList.size()) / packsInSight);
}

void RelayStationView::updateProducts() {
  for (const Ref<ProductInfo>& cell : productInfoList) cell->UpdateData();
}

void RelayStationView::UpdateSuperPass() {
  const TableRow<ProductScript> pass = ProductScript::GET_SUPER_PASS();
  // Without a pass in the table, the texts stay as they are.
  if (!pass) return;
  // This is how long a new pass lasts, taken from the product; the time left of the player's own
  // is part of superPassText.
  const std::string validity =
      format(Lang::MSG("SUPER_PASS_VALIDATION_DAY"), UIDefine::COUNTDOWN_STRING(pass->super_pass, false, true));
  SuperpassName->setText(pass->title);
  SuperpassPrice->setText(pass->GetPriceString());
  SuperpassValidationDay->setText(validity);
  DetailSuperPassPeriod->setText(validity);
  DetailSuperPassRepurchase->setText(superPassText());
}

// ---- Details

// Opens the panel for details with these parts. If it is open already, it isn't closed first, as the shop would be
// visible for a moment.
void RelayStationView::showDetail(std::initializer_list<GameObject> parts) {
  DropItemPopupManager::hide();
  BallOpenEffect->setActive(false);
  // Goes through all the panels, so whatever an earlier call had opened and isn't among the parts
  // is switched off.
  for (const GameObject& part : {DetailPanel, DetailProduct, DetailSuperPass, WithdrawalPanel, TodayHeroDetailPanel})
    part->setActive(std::ranges::count(parts, part) > 0);
  // Reads the state that the loop above has just set, so it must come after it.
  TitleText->setText(Lang::MSG(WithdrawalPanel->active() ? "WITHDRAWAL_TERMS" : "PRODUCT_BUY"));
  ProductDetail->get<VariableScreen>()->Show();
}

// The code must belong to a product in the table, as the result is used without a check.
void RelayStationView::OnClickProduct(const std::string& code) {
  selectedProduct = ProductScript::GET(code);
  const ProductScript& pack = *selectedProduct;
  showDetail({DetailPanel, DetailProduct});
  DetailPriceText->setText(pack.GetPriceString());
  DetailProductImage->setSprite(pictureOf(pack));
  const std::string wording = Lang::MSG(isFirst(pack) ? "SUPER_BALL_COUNT_FIST" : "SUPER_BALL_COUNT");
  // Both wordings receive the count and its double, for example 500 and 1000; which of them appear
  // is up to the language text.
  DetailProductRewardText->setText(format(wording, pack.super_ball, 2 * pack.super_ball));
}

void RelayStationView::OnClickSuperpass() {
  selectedProduct = ProductScript::GET_SUPER_PASS();
  // Leaves before the panel is touched, so without a pass in the table nothing opens.
  if (!selectedProduct) return;
  showDetail({DetailPanel, DetailSuperPass});
  DetailPriceText->setText(selectedProduct->GetPriceString());
  UpdateSuperPass();
}

void RelayStationView::OnClickBuyCancel() { ProductDetail->get<VariableScreen>()->Done(); }

// Returns to the plain shop: forgets the selection, and brings back the ball effect that
// showDetail had hidden, if there is a kind of ball to show.
void RelayStationView::resetDetailPanel() {
  selectedProduct = {};
  ProductDetail->setActive(false);
  BallOpenEffect->setActive(ballKind != BallKind::None);
}

// Leaves selectedProduct alone, so that closing the terms can lead back to the product.
void RelayStationView::OnClickWithdrawal() { showDetail({WithdrawalPanel}); }

void RelayStationView::OnClickWithdrawalClose() {
  // No selection means that the terms were opened from the shop itself, so the whole panel closes.
  if (!selectedProduct) return OnClickBuyCancel();
  // The pass has its own part of the panel, so it can't go through OnClickProduct, which shows a
  // pack's picture and count.
  if (selectedProduct->kind == ProductScript::SuperPass) return OnClickSuperpass();
  OnClickProduct(selectedProduct->code);
}
