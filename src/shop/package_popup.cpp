/*
 * Fills the pages of the offers and switches between them. Each page sets its fixed texts when it
 * is created and those that depend on the player whenever it is enabled, so turning to a page also
 * refreshes it. PackagePopup asks the pages themselves whether their offer still applies, and
 * shows one at a time.
 */
#include "shop/package_popup.h"

#include <algorithm>

#include "core/base/time_util.h"
#include "core/tables/lang.h"
#include "data/player/user_data.h"
#include "engine/base/format.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "shop/product_texts.h"

using namespace engine;

REGISTER(IPackageProduct)
REGISTER(SuperPassPackage)
REGISTER(PackageStart)
REGISTER(PackageWedding)
REGISTER(PackagePopup)

void IPackageProduct::SetAwakeData() {
  // Without a row for this kind in the table, the price keeps the text it has.
  if (const TableRow<ProductScript> script = ProductScript::GET(kind())) Price->setText(script->GetPriceString());
}

void IPackageProduct::SetEnableData() {
  // The bool becomes the count, so the text ends in (0/1) before the purchase and (1/1) after it.
  BuyCount->setText(format("{0}({1}/1)", Lang::MSG("BUY"), int(IsAlreadyBuyPackage())));
}

bool IPackageProduct::IsAlreadyBuyPackage() const {
  const TableRow<ProductScript> script = ProductScript::GET(kind());
  // A product that is missing from the table counts as not bought.
  return script && !UserData::Instance()->isFirstPurchase(script->code);
}

void SuperPassPackage::SetEnableData() { DetailSuperPassRepurchase->setText(superPassText()); }

// Depends on the time, not on a purchase: once the pass has run out, the offer applies again.
bool SuperPassPackage::IsAlreadyBuyPackage() const { return UserData::Instance()->ValidSuperPassTime(); }

void PackageWedding::SetAwakeData() {
  IPackageProduct::SetAwakeData();
  Desc->setText(format(Lang::MSG("PACKAGE_WEDDING_DESC1"), GetEventPeriod()));
}

std::string PackageWedding::GetEventPeriod() const {
  return TimeUtil::ConverterUTCToTime("<time>2019-03-14 06:00:00Z</time> ~ <time>2019-05-29 02:00:00Z</time>");
}

Ref<PackagePopup> PackagePopup::find() {
  const GameObject popup = findPath("/UI/PopCanvas/PackagePopup");
  return popup ? popup->get<PackagePopup>() : Ref<PackagePopup>();
}

void PackagePopup::onCreated() { WithdrawalText->setText(withdrawalTerms()); }

void PackagePopup::Show() {
  open();
  // Negative only until a page has been chosen; after that the popup reopens on the same page.
  if (selectedPage < 0) SetFirstPage();
}

void PackagePopup::ShowWithCloseAction(Action action) {
  Show();
  closeAction = std::move(action);
}

void PackagePopup::SetFirstPage() {
  const auto page = std::ranges::find_if(PackagePanel, [](const auto& each) { return !each->IsAlreadyBuyPackage(); });
  // With a valid pass and no starter package yet, this opens page 1. If no offer applies any more,
  // it falls back to the super pass.
  OnClickBanner(page == PackagePanel.end() ? indexSuperpass : int(page - PackagePanel.begin()));
}

void PackagePopup::OnClickBanner(int index) {
  selectedPage = index;
  // Visits each page, so that the one shown before is switched off.
  for (int at = 0; const Ref<IPackageProduct>& page : PackagePanel) page->object().setActive(at++ == index);
  markChosen(PackageBannerButtons, index);
  // The terms may still be open from the previous page.
  WithdrawalClose();
}

void PackagePopup::OnClickWithdrawal() { WithdrawalPanel->setActive(true); }
void PackagePopup::WithdrawalClose() { WithdrawalPanel->setActive(false); }
