#include "heroes/inventory/mod_view.h"

#include "core/base/id_list.h"
#include "core/tables/lang.h"
#include "data/player/user_data.h"
#include "data/tables/mod_script.h"
#include "data/tables/ranked.h"
#include "engine/base/format.h"
#include "heroes/combine/popup_combination.h"
#include "heroes/inventory/division_view.h"
#include "heroes/inventory/mod_detail.h"
#include "heroes/inventory/mod_recommend_popup.h"

using namespace engine;

REGISTER(ModView)

namespace {

constexpr int superDivision = BuffScript::MAX;

bool isUsedUp(int id) { return Piece{Piece::Kind::Mod, id}.owned() == 0; }

}  // namespace

void ModView::onCreated() {
  InventoryView::onCreated();
  listen(PopupCombination::ResultActionMod, &ModView::reset);
  listen(PopupCombination::ResultActionHero, &ModView::heroesCombined);
}

ModDetail& ModView::detail() const { return static_cast<ModDetail&>(*Detail); }

void ModView::InitAction(const std::string& data) {
  std::vector<int> heroAndSlot = splitPlaces(data);
  heroAndSlot.resize(2);
  beginFor(heroAndSlot[0]);
  detail().SetEquipIndex(heroAndSlot[1]);
  modRecommendButton->setActive(isEquipping());
  modRecommendPopup->ClosePopup();
  openFirstTab();
}

bool ModView::isSlotFilled() const { return isEquipping() && detail().isSlotFilled(); }

void ModView::captionDivisions() {
  const UserData& user = *UserData::Instance();
  for (int i = 0; i < BuffScript::MAX; ++i)
    setCaption(tabOf(i), Lang::MSG(format("BUFF_DIVISION_{0}", i)), user.GetModCount(BuffScript::DIVISION(i)));
  setCaption(tabOf(superDivision), Lang::MSG("BLUEPRINT"), user.GetModCountForSuper());
}

void ModView::showDivision(int division) {
  std::vector<int> ids = division == superDivision ? ModScript::GET_SUPERS(true)
                                                   : ModScript::GET_DIVISIONS(BuffScript::DIVISION(division), true);
  std::erase_if(ids, isUsedUp);
  Cells->SetData(std::move(ids), isEquipping());
}

void ModView::sort(std::vector<int>& ids) const { sortByRank<ModScript>(ids); }
void ModView::afterEquip() { Cells->drop(isUsedUp); }

void ModView::OnClickSuperMods() { OnClickDivisionButton(superDivision); }

void ModView::OnClickRecommendView() {
  modRecommendPopup->OpenPopup(heroIDForEquip, detail().GetEquipIndex(), [this](const ModScript& mod) {
    select(mod.ID);
    detail().EquipMod(mod);
  });
}
