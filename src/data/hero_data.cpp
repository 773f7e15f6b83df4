#include "data/hero_data.h"

#include "data/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/base/random.h"

using engine::format;

HeroData::HeroData(const HeroInfo& user_hero_info, bool)
    : UNIT_SCRIPT(StageUnitScript::GET(user_hero_info.id)), info(user_hero_info) {}

std::string HeroData::GetFace() const {
  if (!UNIT_SCRIPT) return "";
  return info.skin > 0 ? UNIT_SCRIPT->prefab + "_" + std::to_string(info.skin) : UNIT_SCRIPT->prefab;
}

std::string HeroData::GetShoutSound() const { return GetShoutSound(engine::randomInt(1, 3)); }
int HeroData::GetDefenceKind() const { return UNIT_SCRIPT->defence_kind; }

std::string HeroData::sound(const char* kind) const { return format("{0}_{1}", kind, UNIT_SCRIPT->prefab); }
std::string HeroData::sound(const char* kind, int number) const {
  return format("{0}_{1}_{2}", kind, UNIT_SCRIPT->prefab, number);
}
