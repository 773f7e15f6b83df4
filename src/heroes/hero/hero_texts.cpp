#include "heroes/hero/hero_texts.h"

#include <algorithm>

#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "data/player/ability_text.h"
#include "data/player/chain_attack.h"
#include "data/player/hero_data.h"
#include "data/tables/buff_kind.h"
#include "data/tables/buff_string.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "engine/base/format.h"
#include "heroes/hero/hero_book_view.h"

using engine::format;

namespace {

std::string marked(const std::string& text, bool isPlanned) {
  return isPlanned ? format("<color={0}>{1}</color>", HeroBookView::COLOR_FOR_UPGRADE, text) : text;
}

struct Stat {
  const char* key;
  float Ability::* value;
};
constexpr Stat basicStats[] = {
    {"Hp", &Ability::Hp},
    {"Attack", &Ability::Atk},
    {"Defence", &Ability::Def},
    {"AttackSpeed", &Ability::AtkSpeed},
    {"MoveSpeed", &Ability::MoveSpeed},
};
constexpr Stat percentStats[] = {
    {"CriticalRate", &Ability::CriticalRate}, {"CriticalDamage", &Ability::CriticalDamage},
    {"AddDamage", &Ability::RandomDamage},    {"CombatRegen", &Ability::Regen},
    {"Regen", &Ability::BreakRegen},
};

// Returns lines like "- HP(5617) +130", the hero's own value and what the item adds, and "- Critical rate 2.50%".
std::string itemLines(const Ability& hero, const Ability& item) {
  std::string lines;
  for (const auto& [key, value] : basicStats)
    if (item.*value > 0)
      lines += format("- {0}({1}) +{2}\n", Lang::MSG(key), abilityNumber(hero.*value), abilityNumber(item.*value));
  for (const auto& [key, value] : percentStats) {
    if (item.*value <= 0) continue;
    const std::string percent =
        value == &Ability::CriticalDamage ? abilityNumber((item.*value + 1) * 100) : written(item.*value, "N2");
    lines += format("- {0} {1}%\n", Lang::MSG(key), percent);
  }
  return lines;
}

std::string itemText(const HeroData& hero, int rank, int tech, bool isPlanned) {
  if (!hero.Item) return "";
  const std::string division = Lang::MSG(format("ITEM_DIVISION_{0}", hero.Item->GetDivision()));
  const std::string lines = itemLines(hero.UNIT_SCRIPT->GetAbilityForUI(rank), hero.Item->GetAbility(tech));
  return format("{0} ({1})\n{2}\n", hero.Item->GetNameWithColor(), division, marked(lines, isPlanned));
}

std::vector<TableRow<BuffScript>> buffsOfMods(const HeroData& hero) {
  std::vector<TableRow<BuffScript>> buffs;
  for (const int id : hero.ModID)
    if (const TableRow<ModScript> mod = ModScript::GET(id))
      for (int slot = 0; slot < ModScript::BUFF_MAX && mod->GetBuff(slot); ++slot) buffs.push_back(mod->GetBuff(slot));
  return buffs;
}

// Describes the buffs of all mods. Those of one kind are added up, except BUFF_HP_UNDER_GET: these take effect one by
// one.
std::string modText(const HeroData& hero) {
  struct Sum {
    Unit::BUFF_KIND kind;
    float value, timer;
  };
  std::vector<Sum> sums;
  std::string text = format(Lang::MSG("MOD_NOTICE_COUNT"), hero.GetModCount());
  for (const TableRow<BuffScript>& buff : buffsOfMods(hero)) {
    if (buff->Kind == Unit::BUFF_KIND::BUFF_HP_UNDER_GET)
      text += "\n- " + buff->BuffToString();
    else if (const auto sum = std::ranges::find(sums, buff->Kind, &Sum::kind); sum != sums.end())
      sum->value += buff->Value;
    else
      sums.push_back({buff->Kind, buff->Value, buff->Timer});
  }
  for (const Sum& sum : sums)
    if (const TableRow<BuffString> words = BuffString::GET(int(sum.kind)))
      text += "\n- " + words->BuffToString(sum.value, sum.timer, 0);
  return text;
}

}  // namespace

std::string skillText(const HeroSkill& skill, int rank) {
  std::string text = "- " + skill.GetSkillDesc(rank) + "\n\n";
  text += Lang::MSG(skill.Buff1 || skill.Buff2 ? "BUFF_TEXT_ADD" : "BUFF_TEXT_NONE");
  for (const TableRow<BuffScript>& buff : {skill.Buff1, skill.Buff2})
    if (buff) text += "\n+ " + buff->BuffToString();
  return text;
}

std::string traitText(const StageUnitScript& unit) {
  const TableRow<StageUnitScript> foe = StageUnitScript::GET(unit.focus);
  const std::string focus = foe ? format(Lang::MSG("FOCUS_UNIT"), foe->name) : Lang::MSG("FOCUS_RACE_" + unit.focus);
  const std::string resistance =
      twoWords(Lang::MSG(engine::nameOf(unit.resistance)), "<color=cyan>" + Lang::MSG("RESISTANCE") + "</color>");
  return format("{0}\n- {1}\n- {2}", Lang::MSG("HERO_TRAIT"), resistance, focus);
}

std::string basicValuesText(const Ability& ability, bool isPlanned) {
  std::string lines;
  for (const Stat& stat : basicStats) lines += (lines.empty() ? "" : "\n") + abilityNumber(ability.*stat.value);
  return marked(lines, isPlanned);
}

std::string abilityText(const HeroData& hero, int rank, int tech, bool isPlanned) {
  return traitText(*hero.UNIT_SCRIPT) + "\n\n" + itemText(hero, rank, tech, isPlanned) +
         Lang::MSG("DESC_CHAIN_ATTACK") + "\n" + skillText(hero.GetChainSkill(), hero.Rank) + "\n\n" + modText(hero);
}

std::string rankGainText(const HeroData& hero, int plannedRank) {
  constexpr int skillRank = StageUnitScript::REQ_RANK_ADDITIONAL_SKILL1;
  constexpr int choiceRank = StageUnitScript::REQ_RANK_ADDITIONAL_SKILL2;
  int gain = 0;  // the rank whose gain is described; 0: the hero has reached all of them
  for (const int rank : {skillRank, choiceRank, ChainAttack::leastRank})
    if (hero.Rank < rank && (gain == 0 || gain < plannedRank)) gain = rank;

  const std::string &first = hero.GetAdditionalSkill1().SkillName, &second = hero.GetAdditionalSkill2().SkillName;
  switch (gain) {
    case 0: return Lang::MSG("HERO_RANK_GAIN");
    case skillRank: return format(Lang::MSG("HERO_RANK_GAIN_SKILL"), gain, first);
    case choiceRank: return format(Lang::MSG("HERO_RANK_GAIN_CHOICE"), gain, second, first);
    default: return format(Lang::MSG(format("HERO_RANK_GAIN_CHAIN_{0}", int(hero.UNIT_SCRIPT->chain_kind))), gain);
  }
}

std::string getItemRankText(const ItemScript* item) {
  return item && item->Rank == UIDefine::LEGENDARY ? format("+{0}", item->Grade) : "";
}
