#include "data/tables/stage_data_script.h"

#include "core/assets/resources.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/spray_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/data/pictures.h"

using engine::Ref;
using engine::Sprite;

namespace {
const TableFile<StageDataScript> file("stage_data", {.checksum = true});
}

void StageDataScript::read(Cells& row) {
  row.read(ID, 0);
  row.text(Name, "name");
  row.text(Tip, "tip");
  row.read(BossName, 0, 9999);
  row.text(BossDesc, "boss_desc");
  row.read(Hero, 0, 9999);
  row.read(HeroID);
  for (std::string& ranks : ChallengeValue) row.read(ranks, 32);
  row.read(Kind);
  row.read(LinkUnit);
  row.read(SubStageCount, 0);
  row.read(Env);
  EnvValue.fill(1);  // 1: no effect
  for (float& value : EnvValue) row.read(value, 0);
}

TableRow<StageUnitScript> StageDataScript::shownUnit() const {
  return StageUnitScript::GET(LinkUnit >= 1 ? LinkUnit : HeroID);
}

Ref<Sprite> StageDataScript::GetHeroImage() const {
  const TableRow<StageUnitScript> unit = shownUnit();
  return unit ? unit->GetHeroImage(0) : nullptr;
}

Unit::RACE StageDataScript::GetRace() const {
  const TableRow<StageUnitScript> unit = shownUnit();
  return unit ? unit->race : Unit::RACE::INVALID;
}

Ref<Sprite> StageDataScript::GetEnvImage() const {
  return Resources::Load<Sprite>("stage/stage_env_" + std::to_string(Env));
}

engine::Color StageDataScript::GetDropSprayColor() const { return dropSpray ? dropSpray->NewColor : engine::Color(); }

void StageDataScript::AddDropItem(const TableRow<ItemScript>& item) const { dropItems.push_back(item->ID); }
void StageDataScript::AddDropMod(const TableRow<ModScript>& mod) const { dropMods.push_back(mod->ID); }
void StageDataScript::AddDropSpray(const TableRow<SprayScript>& spray) const {
  if (dropSpray) throw TableError("a second spray drops in stage " + std::to_string(ID));
  dropSpray = spray;
}
