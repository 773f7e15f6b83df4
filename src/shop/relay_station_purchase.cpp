// The purchase of today's hero and its skins.
#include <algorithm>
#include <ranges>

#include "community/book/book_view.h"
#include "core/base/id_list.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/popup_message.h"
#include "core/ui/zq_color.h"
#include "data/player/hero_data.h"
#include "data/player/hero_requests.h"
#include "data/player/user_data.h"
#include "data/tables/skin_script.h"
#include "engine/base/format.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "heroes/hero_face.h"
#include "lobby/top_panel.h"
#include "lobby/ui_view_manager.h"
#include "rules/errors.h"
#include "shop/relay_station_today_hero.h"
#include "shop/relay_station_view.h"
#include "shop/shop_requests.h"

using namespace engine;

namespace {

std::string priceText(int price) { return "x " + ZQColor::SetColorHtml(ZQColor::YELLOW, written(price)); }

void warn(const std::string& why) { PopupMessage::MSG_WARNING({}, why); }

bool isPayable(int price) {
  if (price <= UserData::Instance()->BallSuper) return true;
  warn(Lang::ERROR_MSG(int(Error::NotEnoughSuperBalls)));
  return false;
}

std::string receiptOf(const TodayHeroPurchase& reply) {
  std::string names;
  if (const auto hero = HeroData::GET(reply.hero_id)) addName(names, hero->GetName(true));
  for (const int id : splitIds(reply.skin_id).value_or(std::vector<int>()))
    if (const TableRow<SkinScript> skin = SkinScript::GET(id)) addName(names, skin->GetNameWithColor());
  return Lang::MSG("RELAYSTATION_TODAY_SUCCEED") + "\n" + names;
}

}  // namespace

void RelayStationView::OnclickTodayHero() {
  if (!TopPanel::Instance->CheckStandardTime(true)) return;
  showDetail({TodayHeroDetailPanel});
  HeroRecord::Request(whileAlive([this, hero = HeroData::GET(TodayHero->TodayHeroId)] {
    TodayHeroTopRank->setText(hero->GetTopRankRecordText());
  }));
  for (const auto& face : TodayHeroSkinListConetnt->children()) face->setActive(false);
  heroFaceSelected.assign(TodayHero->TodayHeroSkinIdList.size(), false);
  for (std::size_t entry = 0; entry < heroFaceSelected.size(); ++entry) showFace(entry);
  // Without a skin to buy, both buttons would do the same.
  const auto isMissing = [this](std::size_t entry) { return !TodayHero->entry(entry).isOwn; };
  const bool hasSkins = std::ranges::any_of(std::views::iota(std::size_t(1), heroFaceSelected.size()), isMissing);
  TodayHeroDetailPanel->findByName("HeroOnly")->setActive(isMissing(0) && hasSkins);
  showTotal();
}

void RelayStationView::showFace(std::size_t entry) {
  GameObject cell = TodayHeroSkinListConetnt->child(int(entry));
  if (!cell) {
    cell = copy(TodayHeroSkinFace, TodayHeroSkinListConetnt);
    cell->name = "Face" + std::to_string(entry);
  }
  const RelayStationTodayHero::Entry offer = TodayHero->entry(entry);
  cell->setActive(true);
  cell->find("Name")->get<Text>()->setText(offer.name);
  cell->find("Price/Text")->get<Text>()->setText(offer.isOwn ? Lang::MSG("OWN") : priceText(offer.price));
  cell->find("Price/Ball")->setActive(!offer.isOwn);
  cell->find("Mask")->setActive(offer.isOwn);
  cell->get<Button>()->setInteractable(!offer.isOwn);

  const Ref<HeroFace> face = cell->get<HeroFace>();
  face->SetData(HeroData::GET(TodayHero->TodayHeroId)->UNIT_SCRIPT->race, offer.face);
  face->SetClickAction([this, face, entry] { OnClickTodayHeroFace(*face, entry); });
  heroFaceSelected[entry] = !offer.isOwn && (entry == 0 || entry == TodayHero->TodayHeroIndex);
  heroFaceSelected[entry] ? face->Selected() : face->Deselected();
}

void RelayStationView::OnClickTodayHeroFace(HeroFace& face, std::size_t entry) {
  heroFaceSelected[entry].flip();
  heroFaceSelected[entry] ? face.Selected() : face.Deselected();
  showTotal();
}

int RelayStationView::calculrationTodayHeroPrice() const {
  int total = 0;
  for (std::size_t entry = 0; entry < heroFaceSelected.size(); ++entry)
    if (heroFaceSelected[entry]) total += TodayHero->entry(entry).price;
  return total;
}

void RelayStationView::showTotal() {
  const int total = calculrationTodayHeroPrice();
  TodayHeroAllPrice->setText(priceText(total));
  const bool isTooDear = total > UserData::Instance()->BallSuper;
  TodayHeroDetailPanel->findByName("TooDear")->setActive(isTooDear);
  TodayHeroBuyButton->setInteractable(total > 0);
  TodayHeroBuyButton->setStyle(isTooDear ? "button" : "spend");
}

void RelayStationView::OnClickBuyTodayHero() {
  if (!TopPanel::Instance->CheckStandardTime(true)) return;
  if (!TodayHero->entry(0).isOwn && !heroFaceSelected[0]) return warn(Lang::MSG("TODAY_HERO_BUY_ERROR"));
  const int total = calculrationTodayHeroPrice();
  if (total == 0 || !isPayable(total)) return;

  std::vector<int> skins;
  for (std::size_t entry = 1; entry < heroFaceSelected.size(); ++entry)
    if (heroFaceSelected[entry]) skins.push_back(TodayHero->TodayHeroSkinIdList[entry]);
  purchaseForTodayHero(TodayHero->TodayHeroId, joinIds(skins));
}

void RelayStationView::OnClickPurchaseForTodayHero() {
  if (!TopPanel::Instance->CheckStandardTime(true)) return;
  const int id = TodayHero->TodayHeroId;
  if (id == 0 || TodayHero->entry(0).isOwn) {
    PopupMessage::MSG({}, "", Lang::MSG("RELAYSTATION_TODAY_INVALID"));
    return;
  }
  if (!isPayable(TodayHero->entry(0).price)) return;
  PopupMessage::QUESTION({}, "", format(Lang::MSG("TODAY_HERO_BUY_QUESTION"), TodayHero->entry(0).name), "", true,
                         whileAlive([this, id] { purchaseForTodayHero(id, ""); }));
}

void RelayStationView::purchaseForTodayHero(int heroId, const std::string& skinIds) {
  TodayHeroPurchase::Request(heroId, skinIds, whileAlive([this](const TodayHeroPurchase& reply) {
                               if (!reply.IsSucceed()) return;
                               PopupMessage::MSG({}, "", receiptOf(reply));
                               if (TodayHeroDetailPanel->activeInTree()) OnClickBuyCancel();
                               TodayHero->UpdateData();
                               setSuperballPiece();
                             }));
}

void RelayStationView::OnClickHeroTopRank() {
  UIViewManager::Instance()->PushView(View::book, BookView::BuildInitData(TodayHero->TodayHeroId, true, 0));
}
