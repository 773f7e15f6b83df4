#include "modes/war_island/conquest/conquest_texts.h"

#include <algorithm>
#include <array>

#include "core/assets/resources.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "data/tables/buff_script.h"
#include "data/tables/skin_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/data/pictures.h"
#include "rules/lineups.h"

using namespace engine;

namespace conquest {

namespace {

std::string iconPath(const ConquestScript& stage, bool isLocked) {
  switch (stage.stage_kind) {
    case ConquestScript::RANDOM: return "tile/tile_random";
    case ConquestScript::CONTROL: return "tile/tile_control";
    case ConquestScript::BOSS: return isLocked ? "tile/tile_boss_locked" : "tile/tile_boss";
    case ConquestScript::HIDDEN: return "tile/tile_hidden";
    case ConquestScript::NAMED:
      if (const auto unit = StageUnitScript::GET(stage.bossId())) return "summon/" + unit->prefab + "_bt";
      [[fallthrough]];
    default: return "tile/tile_normal";
  }
}

}  // namespace

std::string clockText(int seconds) { return format("{0:00}:{1:00}", seconds / 60, seconds % 60); }

std::string kindName(ConquestScript::StageKind kind) {
  constexpr std::array names{"", "NORMAL", "RANDOM", "CONTROL", "NAMED", "BOSS", "HIDDEN"};
  if (kind == ConquestScript::None || std::size_t(kind) >= names.size()) return "";
  return Lang::MSG(std::string("CONQUEST_STAGE_KIND_") + names[kind]);
}

std::string progressText(const ConquestScript& row, const ConquestGameManager::Stage& stage) {
  if (row.isPlain()) return format("{0}/{1}", stage.progress, lineup::members);
  if (row.isBossStage()) return format("{0} {1}%", Lang::MSG("Hp"), stage.bossShare());
  return format("{0}%", stage.progress * 100 / row.goal());
}

const char* noPointHint() {
  return ConquestGameManager::Instance()->nextActionPoint() > 0 ? "CONQUEST_NO_POINT" : "CONQUEST_NO_POINT_LATE";
}

std::string buffText(int buff) {
  const TableRow<BuffScript> row = BuffScript::GET(buff);
  if (!row) return "";
  std::string words = row->BuffToString();
  const std::size_t value = words.find(written(row->Value, "0.##"));
  return value == words.npos ? words : words.insert(value, "+");
}

Ref<Sprite> iconOf(const ConquestScript& stage, bool isLocked) {
  return Resources::Load<Sprite>(iconPath(stage, isLocked));
}

std::string modelAt(const ConquestPartyManager::PartyUserData& member, std::size_t place) {
  const auto idIn = [place](const std::vector<int>& ids) { return place < ids.size() ? ids[place] : 0; };
  int heroId = idIn(member.line_up);
  if (const int skinId = idIn(member.line_up_skin); skinId >= 1) {
    const TableRow<SkinScript> skin = SkinScript::GET(skinId);
    heroId = skin ? skin->HeroID : 0;
  }
  const TableRow<StageUnitScript> hero = heroId >= 1 ? StageUnitScript::GET(heroId) : nullptr;
  return hero ? hero->prefab : "";
}

std::vector<std::string> representativesOf(const std::vector<ConquestPartyManager::PartyUserData>& members) {
  std::vector<std::string> chosen;
  for (const ConquestPartyManager::PartyUserData& member : members) {
    std::vector<std::string> models;
    for (std::size_t place = 0; place < member.line_up.size(); ++place) models.push_back(modelAt(member, place));
    std::erase(models, "");
    const auto timesChosen = [&](const std::string& model) { return std::ranges::count(chosen, model); };
    chosen.push_back(models.empty() ? "" : std::ranges::min(models, {}, timesChosen));
  }
  return chosen;
}

}  // namespace conquest
