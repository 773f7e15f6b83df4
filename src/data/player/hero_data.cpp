/*
 * Builds a hero from the server's data or from bare levels, and derives its abilities, texts and
 * asset names. Both constructors look up the table rows and then call updateAbility, which merges
 * the unit's values at its rank with the item's at its tech. It has to run again after a change of
 * rank, tech or item. The skin and spray rows may be empty; the getters then fall back to the
 * unit's own values or to zeros.
 */
#include "data/player/hero_data.h"

#include <algorithm>

#include "core/tables/lang.h"
#include "data/player/ability_text.h"
#include "data/tables/item_script.h"
#include "data/tables/skin_script.h"
#include "data/tables/spray_script.h"
#include "engine/base/format.h"

using engine::format;

namespace {

// Returns an empty row if the unit isn't in the tables.
TableRow<StageUnitScript> knownUnit(int id) {
  // Unknown units share this one default row, so that the methods can use UNIT_SCRIPT without a
  // check for null.
  static const auto unknown = std::make_shared<StageUnitScript>();
  const TableRow<StageUnitScript> unit = StageUnitScript::GET(id);
  return unit ? unit : unknown;
}

}  // namespace

// The comparison reduces `s` to 0 or 1, the two values between which ChangeAdditionalSkill
// switches; an `s` of 2 also becomes 1.
HeroData::HeroData(const HeroInfo& user_hero_info, bool isOwn)
    : UNIT_SCRIPT(knownUnit(user_hero_info.id)),
      AdditionalSkillIndex(user_hero_info.s > 0),
      Rank(user_hero_info.r),
      Tech(user_hero_info.t),
      Item(ItemScript::GET(user_hero_info.i)),
      ModID{user_hero_info.m0, user_hero_info.m1, user_hero_info.m2, user_hero_info.m3, user_hero_info.m4},
      IsOwn(isOwn) {
  updateAbility();
  ApplySkin(user_hero_info.skin);
  ApplySpray(user_hero_info.spray);
}

// Item's initializer reads UNIT_SCRIPT. This works because the class declares UNIT_SCRIPT before
// Item, and members are initialized in the order of declaration.
HeroData::HeroData(int hero_id, int rank, int tech)
    : UNIT_SCRIPT(knownUnit(hero_id)), Rank(rank), Tech(tech), Item(ItemScript::GET(UNIT_SCRIPT->default_item)) {
  updateAbility();
}

// The sums are assigned and not added to the old values, so repeated calls don't pile up: 100 hit
// points from the rank and 20 from the item give 120 each time.
void HeroData::updateAbility() {
  const Ability hero = UNIT_SCRIPT->GetAbilityForUI(Rank);
  const Ability item = Item ? Item->GetAbility(Tech) : Ability();
  Hp = hero.Hp + item.Hp;
  Atk = hero.Atk + item.Atk;
  Def = hero.Def + item.Def;
  AtkSpeed = hero.AtkSpeed + item.AtkSpeed;
  MoveSpeed = hero.MoveSpeed + item.MoveSpeed;
  CriticalRate = hero.CriticalRate + item.CriticalRate;
  CriticalDamage = hero.CriticalDamage + item.CriticalDamage;
  if (Item) {  // without an item these three keep their last values
    RandomDamage = item.RandomDamage;
    Regen = item.Regen;
    BreakRegen = item.BreakRegen;
  }
  // This comes last, because GetPower receives the whole hero and the sums have to be complete by
  // then.
  Power = StageUnitScript::GetPower(*this);
}

std::string HeroData::GetAbilityText(bool separation) const {
  // The values are read from the table again, because the members already include the item's
  // share.
  const Ability hero = UNIT_SCRIPT->GetAbilityForUI(Rank);
  const std::pair<const char*, float> lines[] = {
      {"Hp", hero.Hp},
      {"Attack", hero.Atk},
      {"Defence", hero.Def},
      {"AttackSpeed", hero.AtkSpeed},
      {"MoveSpeed", hero.MoveSpeed},
  };
  std::string text;
  for (const auto& [title, value] : lines)
    text += format("{0}{1}{2} {3}", text.empty() ? "" : "\n", separation ? "- " : "", Lang::MSG(title),
                   abilityNumber(value));
  return text;
}

std::string HeroData::GetName(bool withoutSkin) const {
  if (activeSkinScript && !withoutSkin) return activeSkinScript->GetNameWithColor();
  return UNIT_SCRIPT->name;
}

std::string HeroData::GetFace() const {
  // A hero with the prefab "maren" and skin 12 gets the key "maren_12", without a skin just
  // "maren".
  return activeSkinScript ? format("{0}_{1}", UNIT_SCRIPT->prefab, GetSkinID()) : UNIT_SCRIPT->prefab;
}

std::string HeroData::GetModelForUI() const {
  return activeSkinScript ? activeSkinScript->GetModelForUI() : UNIT_SCRIPT->prefab + "_ui";
}

// This replaces the row only; the abilities and Power stay as they are.
void HeroData::ApplySkin(int new_skin_id) { activeSkinScript = SkinScript::GET(new_skin_id); }
void HeroData::ApplySpray(int new_spray_id) { activeSprayScript = SprayScript::GET(new_spray_id); }
int HeroData::GetSkinID() const { return activeSkinScript ? activeSkinScript->ID : 0; }
int HeroData::GetSkinRank() const { return activeSkinScript ? activeSkinScript->Rank : 0; }
int HeroData::GetSprayID() const { return activeSprayScript ? activeSprayScript->ID : 0; }
int HeroData::GetSprayRank() const { return activeSprayScript ? activeSprayScript->Rank : 0; }
engine::Color HeroData::GetSpray() const {
  return activeSprayScript ? activeSprayScript->NewColor : engine::Color{0, 0, 0, 0};
}
// A skin brings its own defence kind, so changing it can affect more than the hero's looks.
Unit::DEFENCE_KIND HeroData::GetDefenceKind() const {
  return activeSkinScript ? activeSkinScript->DefenceKind : UNIT_SCRIPT->defence_kind;
}

int HeroData::GetModCount() const {
  return int(std::ranges::count_if(ModID, [](int id) { return id > 0; }));
}

std::string HeroData::skinSound(const char* kind) const {
  const bool own = activeSkinScript && activeSkinScript->HaveSound();
  // With kind "come", prefab "maren" and skin 12 this gives "come_maren_12" if the skin has
  // sounds, otherwise "come_maren"; the shorter pattern ignores the third argument.
  return format(own ? "{0}_{1}_{2}" : "{0}_{1}", kind, UNIT_SCRIPT->prefab, GetSkinID());
}
// The skill number follows the skin's ID, as in "casting_maren_12_1".
std::string HeroData::GetCastingSound(int skillNum) const { return format("{0}_{1}", skinSound("casting"), skillNum); }
// Unlike the names made by skinSound, this one and the shout don't depend on the skin.
std::string HeroData::GetGetHitSound() const { return "gethit_" + UNIT_SCRIPT->prefab; }
std::string HeroData::GetShoutSound(int i) const { return format("shout_{0}_{1}", UNIT_SCRIPT->prefab, i); }
