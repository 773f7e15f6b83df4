#include "shop/relay_station_today_hero.h"

#include "core/ui/fade.h"
#include "core/ui/ui_define.h"
#include "data/player/hero_data.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_data.h"
#include "data/tables/skin_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/image.h"
#include "engine/ui/panel.h"
#include "engine/ui/pointer.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(RelayStationTodayHero)

namespace {

// Index: slot.
constexpr std::array<Vec2, 5> DEFAULT_POS{{{-128, 38}, {-64, 23}, {0, 8}, {64, 23}, {128, 38}}};
constexpr std::array<float, 5> DEFAULT_ALPHA{0, 0.5f, 1, 0.5f, 0};
constexpr std::array<float, 5> restScale{0.6f, 0.75f, 1, 0.75f, 0.6f};
constexpr std::size_t middle = 2;

constexpr float swipeLength = 100;  // pixels

}  // namespace

RelayStationTodayHero::Entry RelayStationTodayHero::entry(std::size_t index) const {
  if (index == 0) {
    const HeroData& hero = *HeroData::GET(TodayHeroId);
    return {hero.GetName(true), hero.UNIT_SCRIPT->prefab, UIDataManager::Instance()->TodayHeroPrice, hero.IsOwn};
  }
  const SkinScript& skin = *SkinScript::GET(TodayHeroSkinIdList.at(index));
  const int price = skin.Rank == UIDefine::LEGENDARY ? thing::todaysPriceOfALegend : thing::todaysPrice;
  return {skin.GetNameWithColor(), skin.GetFace(), price, UserData::Instance()->IsOwnSkin(skin.ID)};
}

void RelayStationTodayHero::UpdateData() {
  const UIDataManager& offer = *UIDataManager::Instance();
  coMove.stop();
  TodayHeroId = HeroData::GET(offer.TodayHeroID) ? offer.TodayHeroID : 0;
  TodayHeroIndex = 0;
  TodayHeroSkinIdList.clear();
  if (TodayHeroId != 0) {
    TodayHeroSkinIdList.push_back(0);
    for (const TableRow<SkinScript>& skin : SkinScript::GET_LIST_FROM_HERO(TodayHeroId))
      if (skin->SpecialDrop == 0) TodayHeroSkinIdList.push_back(skin->ID);
  }
  showRow();
  showTexts();
  const double left = toSeconds(offer.TodayHeroExpirationTime - Date::utcNow());
  TodayCountdown->setText(TodayHeroId == 0 ? "" : UIDefine::COUNTDOWN_STRING(std::max(left, 0.0), true, false));
}

void RelayStationTodayHero::showRow() {
  for (std::size_t slot = 0; slot < DEFAULT_POS.size(); ++slot) {
    // Unsigned: a negative index becomes larger than any entry.
    const std::size_t index = TodayHeroIndex + slot - middle;
    const bool isTaken = index < TodayHeroSkinIdList.size();
    Image& figure = *TodayHeroImage.at(slot);
    figure.object().setActive(isTaken);
    if (isTaken) figure.setSprite(StageUnitScript::GET(TodayHeroId)->GetHeroImage(TodayHeroSkinIdList[index]));
    place(slot, slot, 0);
  }
  TodayHeroPrev->setActive(TodayHeroIndex > 0);
  TodayHeroNext->setActive(TodayHeroIndex + 1 < TodayHeroSkinIdList.size());
}

void RelayStationTodayHero::showTexts() {
  const Entry shown = TodayHeroId != 0 ? entry(TodayHeroIndex) : Entry();
  TodayHeroName->setText(shown.name);
  TodayHeroPrice->setText(UIDefine::TEXT_WITH_COUNT("", shown.price));
  TodayHeroPrice->object().parent()->setActive(TodayHeroId != 0 && !shown.isOwn);
  TodayHeroOwn->object().setActive(shown.isOwn);
  TodayHeroOwn->object().parent()->get<Panel>()->setStyle(shown.isOwn ? "button" : "reward");
}

void RelayStationTodayHero::place(std::size_t slot, std::size_t toward, float share) {
  Image& figure = *TodayHeroImage.at(slot);
  figure.rectangle().setAnchoredPosition(glm::mix(DEFAULT_POS[slot], DEFAULT_POS[toward], share));
  figure.object().setLocalScale(Vec3(std::lerp(restScale[slot], restScale[toward], share)));
  figure.setAlpha(std::lerp(DEFAULT_ALPHA[slot], DEFAULT_ALPHA[toward], share));
}

void RelayStationTodayHero::OnClickTodayHeroPrev() {
  if (!coMove.running() && TodayHeroIndex > 0) coMove = start(slide(-1));
}

void RelayStationTodayHero::OnClickTodayHeroNext() {
  if (!coMove.running() && TodayHeroIndex + 1 < TodayHeroSkinIdList.size()) coMove = start(slide(1));
}

Sequence RelayStationTodayHero::slide(int step) {
  TodayHeroIndex += std::size_t(step);
  co_await over(1 / SPEED, [=, this](float share) {
    for (std::size_t slot = 0; slot < DEFAULT_POS.size(); ++slot)
      if (const std::size_t toward = slot - std::size_t(step); toward < DEFAULT_POS.size()) place(slot, toward, share);
  });
  showRow();
  showTexts();
}

void RelayStationTodayHero::onPointerDown(const PointerEvent& event) { startPosition = event.pixel; }

void RelayStationTodayHero::onPointerUp(const PointerEvent& event) {
  const float moved = event.pixel.x - startPosition.x;
  if (moved > swipeLength) return OnClickTodayHeroPrev();
  if (moved < -swipeLength) return OnClickTodayHeroNext();
  if (event.over && (event.over->name == "PurchaseButton" || event.over->name == "TodayHeroButton")) OnClickTodayHero();
}

void RelayStationTodayHero::OnClickTodayHero() {
  if (TodayHeroId != 0) OnClickTodayHeroAction();
}
