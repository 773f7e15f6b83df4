#include "data/tables/stage_unit_script.h"

#include <algorithm>

#include "app/game_master.h"
#include "core/assets/object_pool.h"
#include "core/tables/lang.h"
#include "core/tables/text_numbers.h"
#include "core/ui/zq_color.h"
#include "data/tables/item_kind_script.h"
#include "data/tables/item_script.h"
#include "data/tables/pattern_script.h"
#include "engine/base/fields.h"
#include "engine/base/format.h"
#include "engine/data/pictures.h"

using engine::nameOf;
using engine::Ref;
using engine::Sprite;

namespace {

const TableFile<StageUnitScript> file("unit", {.checksum = true});
TableIndex<std::string> models;

constexpr int focusOnARace = 10, focusOnAUnit = 50;  // percent of extra damage
const TextNumber ofARace("focusOnARace", focusOnARace), ofAUnit("focusOnAUnit", focusOnAUnit);
const TextNumber firstSkill("firstNewSkillRank", StageUnitScript::REQ_RANK_ADDITIONAL_SKILL1);
const TextNumber secondSkill("secondNewSkillRank", StageUnitScript::REQ_RANK_ADDITIONAL_SKILL2);

Unit::RACE raceOf(const std::string& focus) {
  if (focus == "HISTORY") return Unit::RACE::HISTORY;
  if (focus == "MITHOLOGY") return Unit::RACE::MYTHOLOGY;  // spelled like this in the tables
  if (focus == "LITERATURE") return Unit::RACE::LITERATURE;
  return Unit::RACE::INVALID;
}

// Returns the list's value for a rank. A server may send any number, so the rank is clamped.
auto atRank(const auto& list, int rank) { return list[std::size_t(std::clamp(rank, 0, int(list.size()) - 1))]; }

Ref<Sprite> sprite(const std::string& path) { return ObjectPool::Instance()->loadingprefabs->getSprite(path); }

}  // namespace

void StageUnitScript::read(Cells& row) {
  row.read(id, 0);
  row.text(name, "name");
  row.read(sex);
  row.read(chain_kind);
  row.read(resistance);
  row.read(focus, 32);
  focusRace = raceOf(focus);
  row.read(kind);
  row.read(race);
  row.read(hero_atk_type);
  row.read(feature);
  row.read(pattern_id, 0);
  if (pattern_id != 0 && !row.isAlone() && !PatternScript::GET(pattern_id))
    row.report("PATTERN_ID: " + std::to_string(pattern_id), "WRONG PATTERN");
  row.read(stage, 0, 110);
  row.read(defence_kind);
  row.read(prefab, 32);
  row.read(default_item, 0, 999);
  if (default_item == 0 && Unit::isHeroDirectionKind(kind)) throw TableError(name + ": default_item is 0");
  row.read(size, 0, 9);
  row.text(hero_speech, "hero_speech");  // lines, separated by ";"
  row.read(hero_dec_group, 0, 999);
  readStats(row);
  readSkills(row);
  row.read(drop_buff, 0, 9999);
  row.read(solo_drop_buff, 0, 9999);
  row.read(bomb);
  row.read(bomb_timer, 0, 99);
  row.read(death_damage, 0, 9999);
  row.read(death_damage_range, 0, 99);
  row.read(special_drop, 0);
}

void StageUnitScript::readStats(Cells& row) {
  row.read(hero_hp, 0, 999999.9f);
  for (float* stat : {&hero_atk, &hero_def, &hero_atk_speed, &hero_move_speed, &hero_critical, &hero_critical_damage,
                      &hero_random_damage, &hero_regen_hp, &hero_break_regen_hp})
    row.read(*stat, 0, 9999.9f);
  row.read(hero_level, -999, 999);
  row.read(hero_hp_value, 0, 99999.9f);
  row.read(hero_atk_value, 0, 999);
  for (float* value : {&hero_def_value, &hero_atk_speed_value, &hero_move_speed_value, &hero_critical_value,
                       &hero_critical_damage_value, &hero_random_damage_value, &hero_regen_hp_value,
                       &hero_break_regen_hp_value, &hero_move_range_value})
    row.read(*value, 0, 99);
}

void StageUnitScript::readSkills(Cells& row) {
  using GROUP = HeroSkill::GROUP;
  // Only skills with a text key have names that players can see; the names of the others are for the authors of the
  // table.
  struct Column {
    GROUP group;
    const char* text;
  };
  constexpr Column columns[] = {
      {GROUP::FULL, nullptr},          {GROUP::FULL, nullptr},       {GROUP::FULL, nullptr},
      {GROUP::FULL, "skill3_name"},    {GROUP::FULL, "skill4_name"}, {GROUP::FULL, "skill5_name"},
      {GROUP::PASSIVE, "skill6_name"}, {GROUP::CHAIN, nullptr},
  };
  for (std::size_t i = 0; i < skills.size(); ++i) {
    if (columns[i].text)
      row.text(skills[i].SkillName, columns[i].text);
    else
      row.read(skills[i].SkillName, 64);
    skills[i].InitSkill(row, columns[i].group);
    if (i == 0) checkReach(row);
  }
}

void StageUnitScript::checkReach(const Cells& row) const {
  constexpr float meleeReach = 5;
  const HeroSkill& attack = skills.front();
  if (attack.Type != HeroSkill::TYPE::NORMAL) return;
  const bool fits =
      IsMelee() ? attack.Value2 <= meleeReach || !IsAttackTypeCheckKind(kind) : attack.Value2 >= meleeReach;
  if (!fits)
    row.report("HERO_ATK_TYPE: " + nameOf(hero_atk_type) + " SKILL0_DISTANCE: " + engine::toText(attack.Value2),
               "NOT ALLOWED");
}

void StageUnitScript::rowsRead() {
  models.clear();
  for (std::size_t i = 0; i < GET_LIST().size(); ++i) models.add(GET_LIST()[i]->prefab, i);
}

TableRow<StageUnitScript> StageUnitScript::GET(const std::string& model) {
  const int place = IS_INIT() ? models.find(model) : -1;
  return place < 0 ? nullptr : GET_LIST()[std::size_t(place)];
}

TableRow<StageUnitScript> StageUnitScript::ofFigure(const std::string& name) {
  const std::string model = name.substr(0, name.find("(Clone)"));
  const TableRow<StageUnitScript> unit = GET(model);
  return unit ? unit : GET(model.substr(0, model.rfind('_')));
}

std::string StageUnitScript::GET_BASIC_ABILITY_TITLES() {
  return Lang::MSG("Hp") + "\n" + Lang::MSG("Attack") + "\n" + Lang::MSG("Defence") + "\n" + Lang::MSG("AttackSpeed") +
         "\n" + Lang::MSG("MoveSpeed");
}

int StageUnitScript::GetSuperMonsterRank(int summonRank) { return atRank(SUMMON_RANK, summonRank); }
int StageUnitScript::GetChallengeRank() { return atRank(CHALLENGE_RANK, GameMaster::Instance()->SelectedStageNow); }

bool StageUnitScript::IsAttackTypeCheckKind(Unit::KIND kind) {
  return kind != Unit::KIND::OBJECT_DONTDESTROY && kind != Unit::KIND::SUPERMONSTER &&
         kind != Unit::KIND::SUPERMONSTER_PARTS;
}

bool StageUnitScript::IsMelee() const {
  return hero_atk_type == Unit::HERO_ATK_TYPE::MELEE || hero_atk_type == Unit::HERO_ATK_TYPE::MELEE_SEQUENCE;
}

bool StageUnitScript::IsSequenceAttack() const {
  return hero_atk_type == Unit::HERO_ATK_TYPE::MELEE_SEQUENCE || hero_atk_type == Unit::HERO_ATK_TYPE::RANGE_SEQUENCE;
}

float StageUnitScript::GetSize(int raidRank) const {
  return kind == Unit::KIND::SUPERMONSTER ? size * atRank(summonRankScale, raidRank) : size;
}

EntranceKind StageUnitScript::GetSpecialMoveDirection() const {
  const bool swings = prefab == "amazonh" || prefab == "amazonb";
  return swings ? EntranceKind::VINE : EntranceKind::NONE;
}

Ref<Sprite> StageUnitScript::GetHeroImage(int skin_id) const {
  return sprite("hero/" + prefab + (skin_id == 0 ? "" : "_" + std::to_string(skin_id)));
}
Ref<Sprite> StageUnitScript::GetFloorImage() const { return sprite("race/floor_" + std::to_string(int(race))); }

Ability StageUnitScript::GetAbilityForUI(int rank) const {
  const auto at = [rank](float base, float value) { return std::max(1.0f, base + float(rank) * value); };
  return {
      .Hp = at(hero_hp, hero_hp_value),
      .Atk = at(hero_atk, hero_atk_value),
      .Def = at(hero_def, hero_def_value),
      .AtkSpeed = at(hero_atk_speed, hero_atk_speed_value),
      .MoveSpeed = at(hero_move_speed, hero_move_speed_value),
      .CriticalRate = hero_critical,
      .CriticalDamage = hero_critical_damage,
  };
}

int StageUnitScript::GetPower(const Ability& of) {
  // Limits the power, so that the sum of a line-up fits an int whatever ranks a server sends.
  constexpr float most = 1e8f;
  const float power = of.Hp * 0.4f + of.Atk * 4.0f + of.Def * 4.0f + of.AtkSpeed * 27.5f + of.MoveSpeed * 0.8f +
                      of.CriticalRate * 7.68f + of.CriticalDamage * 0.24f + of.RandomDamage * 10.14f + of.Regen * 1.6f +
                      of.BreakRegen * 0.4f;
  return int(std::clamp(power, -most, most));
}

float StageUnitScript::GetFocusTargetValue(const StageUnitScript& enemyScript) const {
  const bool isOfARace = focusRace != Unit::RACE::INVALID;
  if (isOfARace ? enemyScript.race != focusRace : enemyScript.prefab != focus) return 1;
  return 1 + float(isOfARace ? focusOnARace : focusOnAUnit) / 100;
}

TableRow<ItemKindScript> StageUnitScript::GetItemKindScript() const {
  const TableRow<ItemScript> item = ItemScript::GET(default_item);
  return item ? ItemKindScript::GET(item->KindID) : nullptr;
}

std::string StageUnitScript::GetAtkTypeString() const {
  return Lang::MSG(IsMelee() ? "HERO_ATK_TYPE_MELEE" : "HERO_ATK_TYPE_RANGE");
}
std::string StageUnitScript::GetFeatureString() const { return Lang::MSG("HERO_FEATURE_" + nameOf(feature)); }

std::string StageUnitScript::raceColor() const {
  switch (race) {
    case Unit::RACE::HISTORY: return ZQColor::RACE_HTML_HISTORY;
    case Unit::RACE::MYTHOLOGY: return ZQColor::RACE_HTML_MYTHOLOGY;
    case Unit::RACE::LITERATURE: return ZQColor::RACE_HTML_LITERATURE;
    default: return "#FFFFFFFF";
  }
}
std::string StageUnitScript::GetRaceTextWithColor() const {
  return "<color=" + raceColor() + ">" + Lang::MSG(nameOf(race)) + "</color>";
}
engine::Color StageUnitScript::GetRaceColor() const { return engine::Color::parse(raceColor()).value(); }
