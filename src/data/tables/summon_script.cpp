/*
 * Fills a boss from its row of the table "summon" and answers questions about the loaded bosses.
 * Reading takes the cells in a fixed order, turns the words of the pattern into enum values
 * through one list of words, and reports rows that break the rules. The static queries walk the
 * loaded list. The pictures depend on a second table: the boss's id leads to its unit, whose
 * prefab gives the name.
 */
#include "data/tables/summon_script.h"

#include <algorithm>

#include "core/assets/resources.h"
#include "data/tables/stage_unit_script.h"
#include "engine/data/pictures.h"

using namespace engine;

namespace {

const TableFile<SummonScript> file("summon");

// The words aren't the numbers of the enum: "100" gives SKILL_RANDOM, whose value is 5, while "5"
// is an unknown word and gives ERROR.
constexpr std::pair<std::string_view, SummonScript::PATTERN> patternWords[] = {
    {"0", SummonScript::SKILL_0},      {"1", SummonScript::SKILL_1},      {"2", SummonScript::SKILL_2},
    {"3", SummonScript::SKILL_FIX},    {"4", SummonScript::SKILL_SELECT}, {"100", SummonScript::SKILL_RANDOM},
    {"MOVE", SummonScript::MOVE},      {"R45", SummonScript::RIGHT_45},   {"R90", SummonScript::RIGHT_90},
    {"R135", SummonScript::RIGHT_135}, {"TURN", SummonScript::TURN},      {"L45", SummonScript::LEFT_45},
    {"L90", SummonScript::LEFT_90},    {"L135", SummonScript::LEFT_135},
};

}  // namespace

void SummonPartInfo::read(Cells& row) {
  row.read(partId, 0, 9999);
  row.read(skillIndex, 0, StageUnitScript::chainSkill);
  row.read(deathEffect);
  row.read(deathDirection);
  row.read(deathDropRise);
  row.read(deathEffectTemplate, 32);
}

void SummonScript::read(Cells& row) {
  row.read(id, 0, 9999);
  row.read(dayWeek);
  row.read(kind);
  std::vector<std::string> words;
  row.read(words);
  patterns = SetPattern(words);
  // An unknown word stays in the list as ERROR, so one check after the conversion covers the whole
  // pattern.
  if (std::ranges::count(patterns, ERROR) > 0) row.report("patterns", "WRONG PATTERN");
  // All five parts are read, even unused ones, because the cells of the weather come after them.
  // Ids such as 7, 8, 0, 0, 0 pass the check below; 7, 0, 8, 0, 0 is reported as a gap.
  partsInfos.resize(PARTS_MAX);
  for (SummonPartInfo& part : partsInfos) part.read(row);
  // A part's index also selects its object in the boss's model and its stored hit points, so there must be no gap.
  if (!std::ranges::is_partitioned(partsInfos, [](const SummonPartInfo& part) { return part.partId != 0; }))
    row.report("parts", "GAP");
  row.read(envKind);
  row.read(envValue, 0, 1);
  row.read(light);
}

std::vector<int> SummonScript::units() const {
  // The boss comes first, then its parts in the order of the table: boss 50 with parts 51, 52, 0,
  // 0, 0 gives 50, 51, 52.
  std::vector<int> ids{id};
  for (const SummonPartInfo& part : partsInfos)
    if (part.partId != 0) ids.push_back(part.partId);
  return ids;
}

std::vector<int> SummonScript::GET_KEY_ALL() {
  std::vector<int> ids;
  for (const TableRow<SummonScript>& boss : GET_LIST()) ids.push_back(boss->id);
  return ids;
}

// Expects a real id: 0 would match the unused entries of any boss with fewer than five parts.
bool SummonScript::IsPartID(int id) {
  return std::ranges::any_of(GET_LIST(), [id](const TableRow<SummonScript>& boss) {
    return std::ranges::count(boss->partsInfos, id, &SummonPartInfo::partId) > 0;
  });
}

std::vector<SummonScript::PATTERN> SummonScript::SetPattern(const std::vector<std::string>& words) {
  std::vector<PATTERN> patterns;
  for (const std::string& word : words) patterns.push_back(GetPatternEnum(word));
  return patterns;
}

SummonScript::PATTERN SummonScript::GetPatternEnum(std::string_view word) {
  const auto known = std::ranges::find(patternWords, word, &std::pair<std::string_view, PATTERN>::first);
  return known == std::end(patternWords) ? ERROR : known->second;
}

Ref<Sprite> SummonScript::GetImage() const { return Resources::Load<Sprite>(picture()); }
Ref<Sprite> SummonScript::GetButtonImage() const { return Resources::Load<Sprite>(picture() + "_bt"); }

// A unit with the prefab "ogre" gives "summon/ogre", and its button "summon/ogre_bt". Without a
// row for the unit the name is empty.
std::string SummonScript::picture() const {
  const TableRow<StageUnitScript> unit = StageUnitScript::GET(id);
  return unit ? "summon/" + unit->prefab : "";
}
