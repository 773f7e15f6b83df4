#include "heroes/inventory/mod_recommend_popup.h"

#include "core/tables/lang.h"
#include "core/ui/variable_screen.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/tables/mod_script.h"
#include "engine/base/collate.h"
#include "engine/ui/text.h"
#include "heroes/inventory/mod_panel.h"

using namespace engine;

REGISTER(ModRecommendPopup)

namespace {

// What a mod is compared by, the most important first.
auto meritOf(const ModScript& mod, BuffScript::DIVISION division) {
  const auto fits = [&](int place) {
    const TableRow<BuffScript> buff = mod.GetBuff(place);
    return buff && buff->Division == division;
  };
  return std::tuple(fits(0), mod.Rank, fits(1), fits(2));
}

bool isBetter(const ModScript& mod, const ModScript& other, BuffScript::DIVISION division) {
  const auto merit = meritOf(mod, division), othersMerit = meritOf(other, division);
  return merit != othersMerit ? merit > othersMerit : sortsBefore(mod.GetName(), other.GetName());
}

}  // namespace

TableRow<ModScript> bestModFor(const HeroData& hero, int slot, BuffScript::DIVISION division) {
  TableRow<ModScript> best;
  for (const auto& [id, count] : UserData::Instance()->GetAllMods()) {
    const TableRow<ModScript> mod = ModScript::GET(id);
    if (ModScript::IsEnableEquip(mod->Rank, hero, slot) && (!best || isBetter(*mod, *best, division))) best = mod;
  }
  return best;
}

void ModRecommendPopup::OpenPopup(int hero, int slot, EquipAction action) {
  heroData = HeroData::GET(hero);
  if (!heroData) return;
  modSlotIndex = slot;
  equipAction = std::move(action);
  SetView(SELECT_DIVISION, "MOD_RECOMMEND_SPEECH_1");
  object().get<VariableScreen>()->Show();
}

void ModRecommendPopup::SetView(VIEW_KIND view, const char* speech) {
  luluSpeech->setText(Lang::MSG(speech));
  SelectDivision->setActive(view == SELECT_DIVISION);
  Mod->setActive(view == MOD_RECOMMEND || view == NO_RECOMMEND);
  NoMod->setActive(view == NO_MOD);
  YesNoButton->setActive(view == MOD_RECOMMEND);
  OKButton->setActive(view == NO_RECOMMEND || view == NO_MOD);
}

void ModRecommendPopup::ClickModDivision(int i) {
  const BuffScript::DIVISION division = BuffScript::DIVISION(i);
  if (const TableRow<ModScript> best = bestModFor(*heroData, modSlotIndex, division))
    SetRecommend(best, division);
  else
    SetView(NO_MOD, "MOD_RECOMMEND_SPEECH_5");
}

void ModRecommendPopup::SetRecommend(const TableRow<ModScript>& mod, BuffScript::DIVISION division) {
  const TableRow<ModScript> worn = ModScript::GET(heroData->ModID.at(std::size_t(modSlotIndex)));
  // The replaced mod is lost, and may be the one that the last advice gave for the same wish.
  const auto merit = [&](const ModScript& one) { return std::pair(one.GetDivision() == division, one.Rank); };
  if (worn && merit(*worn) >= merit(*mod)) {
    showMod(*worn);
    return SetView(NO_RECOMMEND, "MOD_RECOMMEND_SPEECH_4");
  }
  recommendMod = mod;
  showMod(*mod);
  SetView(MOD_RECOMMEND, mod->GetDivision() == division ? "MOD_RECOMMEND_SPEECH_2" : "MOD_RECOMMEND_SPEECH_3");
}

void ModRecommendPopup::showMod(const ModScript& mod) {
  modPanel->SetData(ModPanel::NAME, mod.ID, false);
  modBuffText->setText(mod.GetBuffStrings());
}

void ModRecommendPopup::ClosePopup() { object().get<VariableScreen>()->Done(); }

void ModRecommendPopup::OnClickEquip() {
  ClosePopup();
  equipAction(*recommendMod);
}
