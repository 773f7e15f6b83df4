#include "modes/campaign/league/league_analysis.h"

#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/plain_text.h"
#include "core/ui/zq_color.h"
#include "data/player/hero_data.h"
#include "data/player/hero_info.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/skin_script.h"
#include "engine/base/format.h"

using namespace engine;

namespace {

template <class Script>
std::string lineOf(int id) {
  const TableRow<Script> row = Script::GET(id);
  return row ? "- " + row->GetNameWithColor() + "\n" : "";
}

std::string nameOf(const HeroInfo& hero) {
  if (const TableRow<SkinScript> skin = SkinScript::GET(hero.skin)) return skin->GetNameWithColor();
  const TableRow<StageUnitScript> unit = StageUnitScript::GET(hero.id);
  return unit ? unit->name : "?";
}

std::string updateAnalysisHeroText(int number, const HeroInfo& hero) {
  std::string text = format("#{0} {1} [{2} {3}] [{4} {5}]\n", number, nameOf(hero), Lang::MSG("HERO_RANK"), hero.r,
                            Lang::MSG("HERO_TECH"), hero.t);
  text += lineOf<ItemScript>(hero.i);
  for (const int mod : {hero.m0, hero.m1, hero.m2, hero.m3, hero.m4}) text += lineOf<ModScript>(mod);
  return text;
}

std::string whoFocusOn(const std::vector<HeroInfo>& heroes) {
  std::string names;
  for (const HeroInfo& hero : heroes) {
    const TableRow<StageUnitScript> unit = StageUnitScript::GET(hero.id);
    const std::string name = unit ? HeroData::GET_FOCUSING_HERO(unit->prefab) : "";
    if (!name.empty()) addName(names, name);
  }
  return names;
}

}  // namespace

std::string analysisText(const std::string& nickname, const std::vector<HeroInfo>& heroes, const std::string& date) {
  std::string text =
      ZQColor::SetColorHtml(ZQColor::YELLOW, format(Lang::MSG("LEAGUE_ANALYSIS_TITLE"), plainText(nickname)));
  text += date.empty() ? "\n\n" : "<color=grey>(" + date + ")</color>\n\n";
  int number = 0;
  for (const HeroInfo& hero : heroes) text += updateAnalysisHeroText(++number, hero) + "\n";
  const std::string foes = whoFocusOn(heroes);
  return foes.empty() ? text : text + Lang::MSG("LEAGUE_ANALYSIS_DESC") + "\n- " + foes + "\n";
}
