#include "modes/campaign/drops/drop_item_popup_manager.h"

#include "core/tables/lang.h"
#include "data/player/hero_data.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/skin_script.h"
#include "data/tables/spray_script.h"
#include "data/tables/stage_data_script.h"
#include "engine/base/format.h"
#include "engine/scene/world.h"
#include "engine/ui/gauge.h"
#include "engine/ui/image.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "heroes/inventory/mod_panel.h"
#include "heroes/inventory/spray_panel.h"
#include "lobby/ui_view_manager.h"
#include "modes/campaign/world/world_stage.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "modes/war_island/defence/defence_manager.h"
#include "rules/conquest.h"

using namespace engine;

REGISTER(DropItem)
REGISTER(DropItemPopupManager)

namespace {

constexpr std::array pieceThresholds{5, 10, 20, 30};  // numbers of opened super balls

bool isSkinMissing(bool isLegendary) {
  return std::ranges::any_of(SkinScript::GET_LIST(), [isLegendary](const TableRow<SkinScript>& skin) {
    return skin->SpecialDrop == 0 && (skin->Rank >= UIDefine::LEGENDARY) == isLegendary &&
           !UserData::Instance()->IsOwnSkin(skin->ID);
  });
}

Ref<DropItemPopupManager> thePopup() { return findFirst<DropItemPopupManager>(SceneObject::Search::All); }

}  // namespace

void DropItem::SetData(const DropRow& row) {
  showPicture(row.type);
  dropRateText->setText(row.chanceText());
  if (row.type == DropRow::MOD) {
    modPanel->SetData(ModPanel::IMAGE, row.id, false);
    SetText(modPanel->Script->GetNameWithColor(), modPanel->Script->GetBuffStrings());
  } else if (row.type == DropRow::ITEM) {
    const TableRow<ItemScript> item = ItemScript::GET(row.id);
    itemImage->setSprite(item->GetImage());
    SetText(item->GetNameWithColor(), item->GetAbilityText(false));
  } else if (row.type == DropRow::SPRAY) {
    const TableRow<SprayScript> spray = SprayScript::GET(row.id);
    sprayPanel->SetData(spray, true);
    SetText(spray->ColorName, "");
  } else {
    SetText(row.name, "");
  }
}

void DropItem::showPicture(DropRow::DROP_TYPE type) const {
  modPanel->object().setActive(type == DropRow::MOD);
  itemImage->object().setActive(type == DropRow::ITEM);
  sprayPanel->object().setActive(type == DropRow::SPRAY);
  legendaryItemImage->setActive(type == DropRow::RANK_ITEM);
  heroSkinImage->setActive(type >= DropRow::HERO);
  for (const int each : {DropRow::HERO, DropRow::SKIN, DropRow::LEGEND_SKIN})
    heroSkinImage->child(each - DropRow::HERO)->setActive(each == type);
}

void DropItem::SetText(const std::string& name, std::string desc) const {
  if (desc.ends_with('\n')) desc.pop_back();
  nameText->setText(name);
  descText->setText(desc);
  descText->object().setActive(!desc.empty());
}

bool DropItemPopupManager::isShown() { return bool(findFirst<DropItemPopupManager>()); }

void DropItemPopupManager::hide() {
  if (isShown()) thePopup()->object().setActive(false);
}

Ref<DropItemPopupManager> DropItemPopupManager::show(const std::string& subject, DropRows rows) {
  const Ref<DropItemPopupManager> popup = thePopup();
  if (!popup) return nullptr;
  popup->object().setActive(true);
  popup->shownIn = UIViewManager::Instance()->NowView();
  popup->Subject->setText(subject);
  popup->SuperballPanel->setActive(false);
  popup->Rows->setRows<DropItem>(std::move(rows));
  popup->Rows->setVertical(1);
  return popup;
}

// Closes with its view. The popup lets presses beside it through, so the player can leave the view while it is open.
void DropItemPopupManager::onFrame() {
  if (UIViewManager::Instance()->NowView() != shownIn) object().setActive(false);
}

void DropItemPopupManager::SetWorldDropPopup(const StageDataScript& stage) {
  show(WorldStage::progressOnMap(stage, "[{0}] ") + stage.Name, worldDrops(stage, WorldStage::challengeLevel(stage)));
}

void DropItemPopupManager::SetLeagueDropPopup() { show(Lang::MSG("DROP_LEAGUE"), leagueDrops()); }

void DropItemPopupManager::SetDefenceDropPopup() {
  show(Lang::MSG("DEFENCE"), defenceDrops(DefenceManager::nextStartRound()));
}

void DropItemPopupManager::SetSummonDropPopup() {
  show(Lang::MSG("SUMMON"), summonDrops(UserRecord::Instance()->SummonID, UserRecord::Instance()->SummonRank));
}

void DropItemPopupManager::SetConquestDropPopup() {
  show(Lang::MSG("CONQUEST"), summonDrops(conquest::king, ConquestPartyManager::Instance()->rank + 1));
}

void DropItemPopupManager::SetBallSuperDropPopup() {
  const MissingPrizes missing{!HeroData::OWNS_ALL(), isSkinMissing(false), isSkinMissing(true)};
  const Ref<DropItemPopupManager> popup = show(Lang::MSG("DROP_POPUP_SUPER_BALL"), superBallDrops(missing));
  if (popup && missing.hero) popup->showPieces(UIDataManager::Instance()->SuperBallOpenCount);
}

void DropItemPopupManager::showPieces(int opened) const {
  const auto stage = std::size_t(std::ranges::upper_bound(pieceThresholds, opened) - pieceThresholds.begin());
  const float share = clamp01(float(opened) / float(pieceThresholds.back()));
  SuperballPanel->setActive(true);
  for (std::size_t i = 1; i < PieceImages.size(); ++i) PieceImages[i]->setActive(i == stage);
  PieceGauge->setFill(share);
  PieceGaugeText->setText(format("{0:0}%", 100 * share));
  PieceDesc->setText(Lang::MSG("SUPERBALL_PIECE_DESC" + std::to_string(stage)));
}
