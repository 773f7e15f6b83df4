#include "heroes/inventory/mod_panel.h"

#include "data/tables/mod_script.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(ModPanel)

void ModPanel::SetData(TYPE type, int mod_id, bool isForEquip) {
  const TableRow<ModScript> mod = mod_id == 0 ? nullptr : ModScript::GET(mod_id);
  if (!mod && mod_id != 0) return;
  Script = mod;
  showPictures();
  if (Effect) Effect->setText(Script ? Script->GetBuffStrings() : "");
  if (Script) return describe(type, isForEquip);
  NameText->setText("--");
  if (type == IMAGE) NameText->object().setActive(false);
}

void ModPanel::showPictures() {
  object().get<Image>()->setSprite(Script ? Backgrounds.at(Script->Rank) : Container);
  Division->object().setActive(Script != nullptr);
  MainImage->object().setActive(Script != nullptr);
  if (!Script) return;
  Division->setSprite(Divisions.at(std::size_t(Script->GetDivision())));
  MainImage->setSprite(Script->GetImage());
}

Piece ModPanel::shown() const { return {Piece::Kind::Mod, Script ? Script->ID : 0}; }
