#include "app/script_manager.h"

#include <algorithm>
#include <array>
#include <map>
#include <span>
#include <string_view>

#include "battle/loading/map_json_manager.h"
#include "core/assets/resources.h"
#include "core/base/mathfx.h"
#include "core/tables/table.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/data/pictures.h"

namespace {

struct Step {
  std::string_view table;
  std::array<std::string_view, 3> after{};  // tables that must be loaded before
  bool forLogin = false;                    // the login fails without this table
};

constexpr Step unitTables[] = {
    {"buff_string", {}, true},
    {"buff", {"buff_string"}, true},
    {"stage_dec_group_string"},
    {"stage_dec_group", {"stage_dec_group_string"}},
    {"pattern"},
    {"unit", {"pattern"}, true},
    {"stage_data", {"pattern", "unit"}, true},
    {"item_kind", {}, true},
    {"item", {"item_kind"}, true},
    {"item_transfrom", {"item_kind", "item"}},
    {"item_effect_transfrom", {"item_kind", "item", "item_transfrom"}},
    {"summon"},
    {"conquest"},
};
constexpr Step otherTables[] = {
    {"spray", {}, true},
    {"mod", {"spray"}, true},
    {"hero_skin", {"spray", "mod"}, true},
    {"banner", {"spray", "mod", "hero_skin"}},
    {"stage_event"},
    {"hero_upgrade"},
    {"mission"},
    {"research"},
    {"tutorial"},
    {"defence_buff"},
    {"defence_wave"},
    {"skill_tip"},
    {"faq"},  // after "tutorial": an answer contains {welcomePassDays}, which is computed from that table
    {"product"},
    {"clan_mission"},
    {"product_pay"},
    {"macro"},
    {"fellowship"},
    {"world_mission"},
    {"click_school"},
    {"review_macro"},
    {"leaderboard"},
    {"weekly_reward"},
};

struct Known {
  TableLoader init;
  bool loaded = false;
};
std::map<std::string, Known, std::less<>>& tables() {
  static std::map<std::string, Known, std::less<>> all;
  return all;
}

// On failure it logs the reason and returns false.
bool load(const Step& step) {
  const auto known = tables().find(step.table);
  if (known == tables().end()) {
    engine::logError("table " + std::string(step.table) + ": no row class has this name");
    return false;
  }
  const auto missing = std::ranges::find_if(
      step.after, [](std::string_view table) { return !table.empty() && !ScriptManager::isLoaded(table); });
  if (missing != step.after.end())
    engine::logError("table " + known->first + ": needs " + std::string(*missing) + ", which is missing");
  return known->second.loaded = missing == step.after.end() && known->second.init();
}

bool load(std::span<const Step> steps) {
  bool enough = true;
  for (const Step& step : steps)
    if (!load(step) && step.forLogin) enough = false;
  return enough;
}

}  // namespace

void registerTable(const std::string& name, TableLoader init) { tables()[name] = {init}; }

bool ScriptManager::LoadAllScripts() {
  Mathfx::DATA_CRC.clear();
  const bool units = LoadUnitScripts(), others = load(otherTables);
  return units && others;
}

bool ScriptManager::LoadUnitScripts() { return load(unitTables); }

bool ScriptManager::isLoaded(std::string_view table) {
  const auto known = tables().find(table);
  return known != tables().end() && known->second.loaded;
}

bool ScriptManager::isUnitScriptsLoad() {
  constexpr std::string_view needed[] = {"buff_string", "buff", "stage_dec_group_string", "stage_dec_group", "unit",
                                         "item_kind",   "item", "item_transfrom"};
  return std::ranges::all_of(needed, isLoaded);
}

void ScriptManager::CheckMapFile(const std::string& name) {
  const engine::Ref<engine::TextAsset> file = Resources::Load<engine::TextAsset>("map/" + name);
  if (!file) return void(errorLog += name + ".json,NULL\n");
  const std::vector<PlacementUnitData> units = MapJsonManager::GetSaveJsonToObject(file->text).P;
  for (std::size_t i = 0; i < units.size(); ++i)
    if (!StageUnitScript::GET(units[i].ID))
      errorLog += engine::format("{0}.json,{1},,{2},NO ID IN unit\n", name, i + 1, units[i].ID);
}
