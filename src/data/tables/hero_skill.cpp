/*
 * Reads the skill columns of a unit's row, checks that the buffs suit the targets, and answers
 * questions about the finished skill. InitSkill reads the sort and the target before the buffs,
 * because the checks depend on them. Buff1 and Buff2 are held against one column of buffRules and
 * MyBuff against the other. Misfits are reported with the row, and the buff stays in the skill.
 */
#include "data/tables/hero_skill.h"

#include <algorithm>

#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "data/tables/buff_kind.h"
#include "data/tables/buff_script.h"
#include "data/tables/skill_damage.h"
#include "data/tables/skill_tip_script.h"
#include "engine/base/fields.h"
#include "engine/base/format.h"

using engine::format;
using engine::nameOf;

namespace {

using Target = HeroSkill::TARGET;
using Kind = Unit::BUFF_KIND;

// FOR_SELF is stricter than FOR_FRIENDS: a skill with the target TEAM meets the second but not the
// first.
enum class Allowed { ALWAYS, FOR_ENEMIES, FOR_FRIENDS, FOR_SELF, NEVER };

// The targets that a skill must have for a kind of buff to make sense: as a buff for the targets, and as one for the
// caster. Kinds without a rule are always allowed.
struct BuffRule {
  Kind kind;
  Allowed onTargets, onCaster;
};
// For example, BUFF_STUN is accepted as Buff1 or Buff2 if the skill aims at enemies, but reported
// as MyBuff whatever the target. BUFF_CHARGE is the other way round: as MyBuff it needs a skill
// against enemies, as Buff1 or Buff2 one with the target SELF.
constexpr BuffRule buffRules[] = {
    {Kind::BUFF_KNOCK_DOWN, Allowed::FOR_ENEMIES, Allowed::NEVER},
    {Kind::BUFF_STUN, Allowed::FOR_ENEMIES, Allowed::NEVER},
    {Kind::BUFF_KNOCK_BACK, Allowed::FOR_ENEMIES, Allowed::NEVER},
    {Kind::BUFF_FEAR, Allowed::FOR_ENEMIES, Allowed::NEVER},
    {Kind::BUFF_SLEEP, Allowed::FOR_ENEMIES, Allowed::NEVER},
    {Kind::BUFF_SILENCE, Allowed::FOR_ENEMIES, Allowed::NEVER},
    {Kind::BUFF_PROVOKE, Allowed::FOR_ENEMIES, Allowed::NEVER},
    {Kind::BUFF_DONT_MOVE, Allowed::FOR_ENEMIES, Allowed::NEVER},
    {Kind::BUFF_COUNT_RESET, Allowed::FOR_ENEMIES, Allowed::NEVER},
    {Kind::BUFF_CHARGE, Allowed::FOR_SELF, Allowed::FOR_ENEMIES},
    {Kind::BUFF_COLLISION, Allowed::FOR_SELF, Allowed::FOR_ENEMIES},
    {Kind::BUFF_COLLISION2, Allowed::NEVER, Allowed::FOR_ENEMIES},
    {Kind::BUFF_PULLING, Allowed::FOR_SELF, Allowed::FOR_ENEMIES},
    {Kind::BUFF_PULLING2, Allowed::FOR_SELF, Allowed::FOR_ENEMIES},
    {Kind::BUFF_GET_COUNT_FIRST_ENEMY, Allowed::FOR_SELF, Allowed::ALWAYS},
    {Kind::BUFF_RATE_KNOCK_DOWN, Allowed::FOR_FRIENDS, Allowed::ALWAYS},
    {Kind::BUFF_SUPER_DEF, Allowed::FOR_FRIENDS, Allowed::ALWAYS},
    {Kind::BUFF_BAD_BUFF_IMMUNE, Allowed::FOR_FRIENDS, Allowed::ALWAYS},
    {Kind::BUFF_COUNT_MAX, Allowed::FOR_FRIENDS, Allowed::ALWAYS},
    {Kind::BUFF_DONT_TARGET, Allowed::FOR_FRIENDS, Allowed::ALWAYS},
    {Kind::BUFF_GET_COUNT_ENEMY, Allowed::FOR_FRIENDS, Allowed::ALWAYS},
    {Kind::BUFF_RATE_HP_DAMAGE_DRAIN, Allowed::FOR_FRIENDS, Allowed::ALWAYS},
    {Kind::BUFF_GET_REGEN_HP_TEAM_DIE, Allowed::FOR_FRIENDS, Allowed::ALWAYS},
    {Kind::BUFF_RATE_HP_DRAIN, Allowed::FOR_FRIENDS, Allowed::ALWAYS},
};

template <class T>
bool isOneOf(T value, std::initializer_list<T> values) {
  return std::ranges::count(values, value) > 0;
}

// Shares no target with IsEnemyTarget. One that is in neither list fails both FOR_ENEMIES and
// FOR_FRIENDS.
bool isFriendly(Target target) {
  return isOneOf(target, {Target::SELF, Target::TEAM, Target::SELF_AND_TEAM, Target::TEAM_LOW_HP});
}

bool fits(Allowed allowed, const HeroSkill& skill) {
  switch (allowed) {
    case Allowed::ALWAYS: return true;
    case Allowed::FOR_ENEMIES: return skill.IsEnemyTarget();
    case Allowed::FOR_FRIENDS: return isFriendly(skill.Target);
    case Allowed::FOR_SELF: return skill.Target == Target::SELF;
    case Allowed::NEVER: break;
  }
  return false;
}

// Reads a buff's id; nullptr if it is 0 or unknown.
TableRow<BuffScript> readBuff(Cells& row) {
  int id = 0;
  row.read(id, 0, 9999);
  const TableRow<BuffScript> buff = id > 0 && !row.isAlone() ? BuffScript::GET(id) : nullptr;
  if (id > 0 && !buff) row.report("BUFF: " + std::to_string(id), "NOT FOUND");
  return buff;
}

// `place` selects the column of the rule, and with it the wording of the report. An empty slot or
// a kind without a rule passes.
void checkBuff(const Cells& row, const HeroSkill& skill, const TableRow<BuffScript>& buff, Allowed BuffRule::* place) {
  if (!buff) return;
  const auto rule = std::ranges::find(buffRules, buff->Kind, &BuffRule::kind);
  if (rule == std::end(buffRules) || fits((*rule).*place, skill)) return;
  const char* where = place == &BuffRule::onCaster ? "MYBUFF TARGET: " : "BUFF12 TARGET: ";
  row.report("BUFF KIND: " + nameOf(buff->Kind), where + nameOf(skill.Target));
}

}  // namespace

// The group decides which columns exist: 14 cells for FULL, 8 for PASSIVE and 10 for the others.
// It must match the table, or the cells after the first difference end up in the wrong fields.
void HeroSkill::InitSkill(Cells& row, GROUP group) {
  row.read(Sort);
  if (group == GROUP::FULL) {
    row.read(LinkUnits, 32);
    // A single "0" stands for no linked units. Only join skills may have some, which can be judged
    // here because Sort has already been read.
    if (LinkUnits != std::vector<std::string>{"0"} && !isJoinSkill())
      row.report("SORT: " + nameOf(Sort), "HAVE LINKUNIT: " + LinkUnits.front());
    row.read(Moving);
    row.read(Loop, 0, 99.9f);
  }
  row.read(Target);
  row.read(Type);
  row.read(Value1, 0, 360);
  row.read(Value2, 0, 99);
  if (group == GROUP::FULL) row.read(BattlePoint, 0, 99);
  if (group != GROUP::PASSIVE) {
    row.read(Damage, 0, 9999);
    row.read(HitKind, 0, 99);
  }
  Buff1 = readBuff(row);
  checkBuff(row, *this, Buff1, &BuffRule::onTargets);
  Buff2 = readBuff(row);
  checkBuff(row, *this, Buff2, &BuffRule::onTargets);
  // Buff1 is also null if its id is unknown, so one wrong id there can lead to two reports.
  if (Buff2 && !Buff1) row.report("BUFF2: " + std::to_string(Buff2->ID), "BUFF1 == NULL");
  MyBuff = readBuff(row);
  checkBuff(row, *this, MyBuff, &BuffRule::onCaster);
}

bool HeroSkill::isActiveSkill() const {
  return isJoinSkill() || isOneOf(Sort, {SORT::ACTIVE, SORT::ACTIVE_FIXED_DAMAGE, SORT::ACTIVE_TIMER_AUTO});
}

// Compares positions in SORT, so a sort inserted between these two would count as a join skill,
// and through isActiveSkill as an active one.
bool HeroSkill::isJoinSkill() const {
  return SORT::ACTIVE_JOIN_HISTORY_HERO <= Sort && Sort <= SORT::ACTIVE_JOIN_LITERATURE_HERO;
}

// Each of the three races has one sort of its own. For other values, such as ALL, the answer is
// false even if this is a join skill.
bool HeroSkill::isJoinSkillAdd(Unit::RACE race) const {
  switch (race) {
    case Unit::RACE::HISTORY: return Sort == SORT::ACTIVE_JOIN_HISTORY_HERO;
    case Unit::RACE::MYTHOLOGY: return Sort == SORT::ACTIVE_JOIN_MYTHOLOGY_HERO;
    case Unit::RACE::LITERATURE: return Sort == SORT::ACTIVE_JOIN_LITERATURE_HERO;
    default: return false;
  }
}

bool HeroSkill::IsEnemyTarget() const {
  return isOneOf(Target, {TARGET::ENEMY, TARGET::TEAM_LOW_HP_ENEMY_ONE, TARGET::TEAM_LOW_HP_ENEMY_ALL});
}

// Overlaps with IsEnemyTarget: the two TEAM_LOW_HP_ENEMY targets are in both lists, while plain
// ENEMY is only in the other one.
bool HeroSkill::IsTargetNoRangeCheck() const {
  return isOneOf(Target,
                 {TARGET::SELF, TARGET::TEAM_LOW_HP, TARGET::TEAM_LOW_HP_ENEMY_ONE, TARGET::TEAM_LOW_HP_ENEMY_ALL});
}

// Only the caster's own buff decides; a charge in Buff1 or Buff2 doesn't count. MyBuff may be
// nullptr, so it is tested first.
bool HeroSkill::IsChargeOrCollisionSkill() const {
  return MyBuff && isOneOf(MyBuff->Kind, {Kind::BUFF_CHARGE, Kind::BUFF_CHARGE2, Kind::BUFF_CHARGE3,
                                          Kind::BUFF_COLLISION, Kind::BUFF_COLLISION2});
}

// With 3 points the name ends in " (3)", with 0 in " (P)".
std::string HeroSkill::GetSkillNameWithBattlePoint() const {
  return SkillName + (BattlePoint < 1 ? " (P)" : format(" ({0})", BattlePoint));
}

std::string HeroSkill::GetSkillDesc(int rank) const {
  const TableRow<SkillTipScript> tip = SkillTipScript::GET(Target, Type);
  if (!tip) return "[Not found Desc.]";
  // The tip of a FAN has places for two numbers, those of the other types for one, the distance.
  // The table's texts must fit this.
  std::string text = Type == TYPE::FAN ? format(tip->desc, Value1, Value2) : format(tip->desc, GetSkillRangeDistance());
  // Skills without damage get no phrase for it. The damage depends on the rank, and its fraction
  // is cut off for display.
  if (Damage > 0) addPhrase(text, format(Lang::MSG("DAMAGE_TEXT"), written(int(skillDamage(Damage, rank)))));
  // Only the caster's buff is added here, not Buff1 and Buff2.
  if (MyBuff) addPhrase(text, format(Lang::MSG("MYBUFF_TEXT"), MyBuff->BuffToString()));
  return text;
}
