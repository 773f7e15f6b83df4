#include "server/game_tables.h"

#include "community/clan/clan_mission_script.h"
#include "data/tables/item_script.h"
#include "data/tables/macro_script.h"
#include "data/tables/mission_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/skin_script.h"
#include "data/tables/spray_script.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_unit_script.h"
#include "data/tables/summon_script.h"
#include "data/tables/tutorial_script.h"
#include "data/tables/world_mission.h"
#include "engine/data/assets.h"
#include "engine/data/json.h"
#include "heroes/hero/hero_upgrade_script.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "modes/war_island/defence/defence_wave_script.h"
#include "modes/war_island/hub/fellowship_script.h"
#include "research/research_script.h"
#include "rewards/banner_script.h"
#include "rewards/weekly/weekly_reward_script.h"
#include "rules/errors.h"
#include "server/refusal.h"
#include "tutorial/click_school_script.h"

namespace {

template <class Row>
void read(const engine::FileSource& files, Rows<Row>& rows) {
  const std::string& name = Row::GET_SCRIPT_NAME();
  const std::string file = files.read(name + ".csv").value_or("");
  Cells cells(name, Cells::Alone);
  try {
    for (std::string_view text = file; cells.nextRow(text);) rows.add(cells);
    if (rows.empty()) throw TableError("it has no rows");
  } catch (const TableError& problem) {
    throw TableError("the server's table " + name + ": " + problem.what());
  }
}

}  // namespace

void refuseUnknownRow() { throw Refusal{Error::BadRequest}; }

GameTables::GameTables(const engine::FileSource& files) {
  const auto readAll = [&](auto&... tables) { (read(files, tables), ...); };
  readAll(units, stages, items, mods, sprays, skins, banners, rankings, upgrades, missions, worldMissions, research,
          lessons, tutorial, summons, waves, fellowship, conquest, clanMissions, phrases);
  if (const engine::JsonError error = engine::fromJson(files.read("server_notices.json").value_or("[]"), notices))
    throw TableError("the server's notices: " + error.text);
  if (const engine::JsonError error =
          engine::fromJson(files.read("server_letter.json").value_or("{}"), firstWeekLetter))
    throw TableError("the server's letter: " + error.text);
  if (const engine::JsonError error = engine::fromJson(files.read("server_words.json").value_or("{}"), words))
    throw TableError("the server's words: " + error.text);
  for (const StageUnitScript& unit : units)
    if (unit.kind == Unit::KIND::HERO) heroes.push_back(unit.id);
}

GameTables::~GameTables() = default;
