#include "modes/campaign/drops/drop_lists.h"

#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/zq_color.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/spray_script.h"
#include "data/tables/stage_data_script.h"
#include "engine/base/format.h"
#include "rules/drop_chances.h"
#include "rules/grades.h"

using namespace engine;
using namespace drop_chances;

namespace {

template <class Script>
using Scripts = std::vector<TableRow<Script>>;

DropRow::DROP_TYPE typeOf(const ModScript&) { return DropRow::MOD; }
DropRow::DROP_TYPE typeOf(const ItemScript&) { return DropRow::ITEM; }
DropRow::DROP_TYPE typeOf(const SprayScript&) { return DropRow::SPRAY; }

template <class Script, class Fits>
Scripts<Script> all(const Fits& fits) {
  Scripts<Script> found = Script::GET_LIST();
  std::erase_if(found, [&fits](const TableRow<Script>& row) { return !fits(*row); });
  return found;
}

template <class Script>
void addEach(DropRows& rows, const Scripts<Script>& things, float chance) {
  for (const TableRow<Script>& thing : things) rows.push_back({typeOf(*thing), thing->ID, chance});
}

template <class Script>
void addSharing(DropRows& rows, const Scripts<Script>& things, float chance) {
  if (!things.empty()) addEach(rows, things, chance / float(things.size()));
}

template <class Fits>
Scripts<ModScript> superMods(const Fits& fits) {
  return all<ModScript>([&fits](const ModScript& mod) { return mod.Rank == UIDefine::SUPER && fits(mod.Drop); });
}

template <class Fits>
Scripts<ItemScript> legendaryItems(int grade, const Fits& fits) {
  return all<ItemScript>([&](const ItemScript& item) {
    return item.Rank == UIDefine::LEGENDARY && item.Grade == grade && fits(item.Drop);
  });
}

bool isInLeague(const DropData& drop) { return drop.League == 1; }

// ---- What each mode can drop

Scripts<ModScript> GetNormalDropModScripts(const StageDataScript& stage) {
  return all<ModScript>(
      [&](const ModScript& mod) { return mod.Rank == UIDefine::RARE && mod.Drop.IsDropStage(stage.ID); });
}

Scripts<ItemScript> GetNormalDropItemScripts(const StageDataScript& stage) {
  return all<ItemScript>(
      [&](const ItemScript& item) { return item.Rank == UIDefine::RARE && item.Drop.IsDropStage(stage.ID); });
}

Scripts<ModScript> GetChallengeDropModScripts(const StageDataScript& stage) {
  return superMods([&](const DropData& drop) { return drop.IsDropStage(stage.ID); });
}

Scripts<ItemScript> GetChallengeDropItemScripts(const StageDataScript& stage, int challenge) {
  return legendaryItems(challenge, [&](const DropData& drop) { return drop.IsDropStage(stage.ID); });
}

Scripts<SprayScript> GetLeagueDropSprayScripts() {
  return all<SprayScript>([](const SprayScript& spray) { return isInLeague(spray.Drop); });
}

Scripts<ModScript> GetLeagueDropModScripts() { return superMods(isInLeague); }
Scripts<ItemScript> GetLeagueDropItemScripts() { return legendaryItems(leagueItemGrade, isInLeague); }

// Mods that all bosses drop come first; then by lowest grade, in reverse alphabetical order.
Scripts<ModScript> GetSummonDropModScripts(int boss) {
  Scripts<ModScript> mods = superMods([boss](const DropData& drop) {
    return drop.SummonID == DropData::TOTAL || (boss != 0 && drop.SummonID == boss);
  });
  std::ranges::stable_sort(mods, std::greater(), [](const TableRow<ModScript>& mod) {
    const DropData& drop = mod->Drop;
    return std::pair(drop.SummonID == DropData::TOTAL, drop.SummonRank.empty() ? "" : drop.SummonRank.front());
  });
  return mods;
}

// Mods that every round drops come first.
Scripts<ModScript> GetDefenceDropModScripts() {
  Scripts<ModScript> mods = superMods([](const DropData& drop) { return drop.Defence > 0; });
  std::ranges::stable_sort(mods, {},
                           [](const TableRow<ModScript>& mod) { return mod->Drop.Defence % DropData::TOTAL; });
  return mods;
}

Scripts<SprayScript> GetBallSuperDropSprayScripts() {
  return all<SprayScript>([](const SprayScript& spray) { return isInSuperBall(spray.Drop); });
}

Scripts<ModScript> GetBallSuperDropModScripts() { return superMods(isInSuperBall); }

// Rows for all mods. Those that are within reach share the chance; the others get 0.
template <class InReach>
DropRows withinReach(const Scripts<ModScript>& mods, float chance, const InReach& inReach) {
  const auto reached = std::ranges::count_if(mods, [&](const auto& mod) { return inReach(mod->Drop); });
  DropRows rows;
  for (const TableRow<ModScript>& mod : mods)
    rows.push_back({DropRow::MOD, mod->ID, inReach(mod->Drop) ? chance / float(reached) : 0});
  return rows;
}

std::string named(ZQColor::Color color, const char* key) { return ZQColor::SetColorHtml(color, Lang::MSG(key)); }

}  // namespace

std::string DropRow::chanceText() const {
  if (dropRate == 0) return "?";
  return written(100 * dropRate, "0.###") + "%";
}

DropRows worldDrops(const StageDataScript& stage, int challenge) {
  DropRows rows;
  if (const TableRow<SprayScript> spray = stage.GetDropSpray())
    rows.push_back({DropRow::SPRAY, spray->ID, worldDropRate.spray});
  if (challenge < 1) {
    addSharing(rows, GetNormalDropModScripts(stage), worldDropRate.mod * normalRareModDropRate);
    addSharing(rows, GetNormalDropItemScripts(stage), worldDropRate.item * normalRareItemDropRate);
  } else {
    addEach(rows, GetChallengeDropModScripts(stage),
            worldDropRate.mod * challengeSuperModDropRate.at(std::size_t(challenge)));
    addEach(rows, GetChallengeDropItemScripts(stage, challenge), worldDropRate.item * challengeLegendaryItemDropRate);
  }
  return rows;
}

DropRows leagueDrops() {
  DropRows rows;
  addSharing(rows, GetLeagueDropSprayScripts(), leagueDropRate.spray);
  addSharing(rows, GetLeagueDropModScripts(), leagueDropRate.mod * leagueSuperModDropRate);
  addSharing(rows, GetLeagueDropItemScripts(), leagueDropRate.item * leagueLegendaryItemDropRate);
  return rows;
}

DropRows summonDrops(int boss, int rank) {
  const std::string letter = summonGrades[std::size_t(std::clamp(rank, 0, int(summonGrades.size()) - 1))];
  return withinReach(GetSummonDropModScripts(boss), summonSuperModDropRate(rank),
                     [&letter](const DropData& drop) { return std::ranges::count(drop.SummonRank, letter) > 0; });
}

DropRows defenceDrops(int startRound) {
  return withinReach(GetDefenceDropModScripts(), defenceSuperModDropRate(startRound),
                     [startRound](const DropData& drop) { return dropsInRound(drop, startRound); });
}

DropRows superBallDrops(const MissingPrizes& missing) {
  DropRows rows;
  if (missing.hero) rows.push_back({DropRow::HERO, 0, superBallHeroDropRate, Lang::MSG("HAVE_NOT_HERO")});
  if (missing.skin)  // without legendary skins left, a normal one is drawn in their place
    rows.push_back({DropRow::SKIN, 0, superBallSkinDropRate * (missing.legendarySkin ? superBallNormalSkinDropRate : 1),
                    named(ZQColor::BLUE, "RARE_SKIN")});
  if (missing.legendarySkin)
    rows.push_back({DropRow::LEGEND_SKIN, 0, superBallSkinDropRate * superBallRareSkinDropRate,
                    named(ZQColor::YELLOW, "LEGENDARY_SKIN")});
  addSharing(rows, GetBallSuperDropSprayScripts(), superBallSprayDropRate);
  addSharing(rows, GetBallSuperDropModScripts(), superBallModDropRate * superBallSuperModDropRate);
  for (int grade = 1; grade <= superBallLegendaryGrades; ++grade)
    rows.push_back({DropRow::RANK_ITEM, 0, superBallLegendaryRate(grade),
                    format(named(ZQColor::YELLOW, "RANK_LEGENDARY_ITEM"), grade)});
  return rows;
}
