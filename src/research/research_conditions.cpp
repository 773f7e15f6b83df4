#include "research/research_conditions.h"

#include <vector>

#include "core/tables/lang.h"
#include "core/ui/ui_define.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/spray_script.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "research/research_script.h"

using namespace engine;

namespace {

constexpr int stagesForChallenge = 10;
constexpr const char* refused = "REWARD";  // the key of what speaks against the reward itself

// A spray, mod or item that is paid. One that its table doesn't know has no name and no way to it.
struct Ingredient {
  std::string key;
  int needed = 0, held = 0;
  std::string name = {}, colouredName = {}, way = {};
};

std::pair<std::string, std::string> namesOf(const SprayScript& spray) { return {spray.ColorName, spray.ColorName}; }
std::pair<std::string, std::string> namesOf(const auto& thing) { return {thing.GetName(), thing.GetNameWithColor()}; }

template <class Script>
void addIngredient(std::vector<Ingredient>& all, const char* key, int id, int needed,
                   bool (UserData::*count)(int, int&) const) {
  if (id <= 0) return;
  Ingredient& added = all.emplace_back(Ingredient{key, needed});
  const TableRow<Script> row = Script::GET(id);
  if (!row) return;
  (UserData::Instance().get()->*count)(id, added.held);
  std::tie(added.name, added.colouredName) = namesOf(*row);
  added.way = row->Drop.GetObtainPath(false);
}

std::vector<Ingredient> ingredientsOf(const ResearchScript& goal) {
  std::vector<Ingredient> all;
  const auto mod = [&](const char* key, int id, int needed) {
    addIngredient<ModScript>(all, key, id, needed, &UserData::GetModCount);
  };
  const auto item = [&](const char* key, int id, int needed) {
    addIngredient<ItemScript>(all, key, id, needed, &UserData::GetItemCount);
  };
  addIngredient<SprayScript>(all, "SPRAY", goal.SprayID, goal.SprayCount, &UserData::GetSprayCount);
  mod("MOD1", goal.Mod1, goal.ModCount1);
  mod("MOD2", goal.Mod2, goal.ModCount2);
  mod("MOD3", goal.Mod3, goal.ModCount3);
  item("ITEM1", goal.Item1, goal.ItemCount1);
  item("ITEM2", goal.Item2, goal.ItemCount2);
  item("ITEM3", goal.Item3, goal.ItemCount3);
  return all;
}

std::string conditionText(const std::string& name, int needed, int now) {
  return format("{0} (<color={1}>{2}</color>)", UIDefine::TEXT_WITH_COUNT(name, needed),
                now >= needed ? "green" : "red", toText(now, "n0"));
}

// Writes the lines. What asks for 0 has none.
struct Writer {
  ResearchConditions written;

  void heading(const char* key) {
    written.text += format("{0}[{1}]\n", written.text.empty() ? "" : "\n", Lang::MSG(key));
  }
  void line(const std::string& key, const std::string& text, bool isMet) {
    written.text += text + "\n";
    ++written.count;
    written.met += isMet;
    if (!isMet && written.firstUnmet.empty()) written.firstUnmet = key;
  }
  void played(const char* key, const char* name, int needed, int now) {
    if (needed > 1) return line(key, conditionText(Lang::MSG(name), needed, now), now >= needed);
    if (needed == 1) feat(key, Lang::MSG(name), now > 0);
  }
  void feat(const char* key, const std::string& text, bool isDone) {
    line(key, isDone ? text + " " + Lang::MSG("RECORD_CLEAR") : text, isDone);
  }
  void price(const char* key, int needed, int held) {
    if (needed > 0) line(key, UIDefine::TEXT_WITH_GOAL(Lang::MSG(key), held, needed), held >= needed);
  }
};

void writeIngredients(Writer& writer, const ResearchScript& goal) {
  for (const Ingredient& each : ingredientsOf(goal)) {
    if (each.key == "SPRAY") writer.heading("SPRAY");
    if (each.key == "MOD1") writer.heading("MOD");
    if (each.key == "ITEM1") writer.heading("ITEM");
    writer.line(each.key, conditionText(each.colouredName, each.needed, each.held), each.held >= each.needed);
  }
}

void writeBattles(Writer& writer, const ResearchScript& goal, const UserRecord& record) {
  writer.played("WORLD", "RECORD_WORLD", goal.TotalWorld, record.TotalWorld + record.TotalWorldChallenge);
  writer.played("LEAGUE", "RECORD_LEAGUE", goal.TotalLeague, record.TotalLeague);
  writer.played("LEAGUE", "RECORD_TOTAL_LEAGUEKILL", goal.TotalLeagueKill, record.TotalLeagueKill);
  writer.played("LEAGUE", "RECORD_TOTAL_LEAGUEONE", goal.TotalLeagueOne, record.TotalLeagueOne);
  writer.played("LEAGUE", "RECORD_TOTAL_LEAGUEBOXOPEN", goal.TotalLeagueBoxOpen, record.LeagueBoxOpen);
  writer.played("DEFENCE", "RECORD_DEFENCE", goal.TotalDefence, record.TotalDefence);
  writer.played("SUMMON", "RECORD_SUMMON", goal.TotalSummon, record.TotalSummon);
  writer.played("CONQUEST", "RECORD_CONQUEST", goal.TotalConquest, record.TotalConquest);
  writer.played("CONQUEST", "RECORD_TOTAL_CONQUESTMISSION", goal.TotalConquestMission, record.TotalConquestMission);
  writer.played("CONQUEST", "RECORD_TOTAL_CONQUESTHIDDEN", goal.TotalConquestHidden, record.TotalConquestHidden);
}

void writeFeats(Writer& writer, const ResearchScript& goal, const UserData& user, const UserRecord& record) {
  if (goal.ClearWorld > 0) {
    const TableRow<StageDataScript> stage = StageDataScript::GET(goal.ClearWorld);
    writer.feat("WORLD", format(Lang::MSG("RESEARCH_CLEARWORLD"), goal.ClearWorld, stage ? stage->Name : ""),
                user.IsCompletedStage(goal.ClearWorld));
  }
  if (goal.ClearChallengeWorld > 0) {
    const int challenge = goal.ClearChallengeWorld - 100, won = user.GetCompleteChallengeLevelCount(challenge);
    const std::string name = format(Lang::MSG("RECORD_CLEAR_CHALLENGEWORLD"), challenge);
    writer.line("WORLDCHALLENGE", conditionText(name, stagesForChallenge, won), won >= stagesForChallenge);
  }
  if (goal.ClearLeague != "0")
    writer.line("LEAGUE", format(Lang::MSG("RESEARCH_CLEARLEAGUE"), goal.ClearLeague),
                record.IsClearLeagueRank(goal.ClearLeague));
  if (goal.ClearDefence > 0)
    writer.line("DEFENCE", format(Lang::MSG("RESEARCH_CLEARDEFENCE"), goal.ClearDefence),
                record.TotalDefenceRound >= goal.ClearDefence);
  if (goal.ClearSummon != "0" && goal.ClearSummonID > 0) {
    const TableRow<StageUnitScript> boss = StageUnitScript::GET(goal.ClearSummonID);
    writer.line("SUMMON", format(Lang::MSG("RESEARCH_ANALISIS_SUMMON_CLEAR"), boss ? boss->name : "", goal.ClearSummon),
                record.IsClearSummonRank(goal.ClearSummonID, goal.ClearSummon));
  }
  if (goal.ClearConquest != "0")
    writer.line("CONQUEST", format(Lang::MSG("RESEARCH_CLEARCONQUEST"), goal.ClearConquest),
                record.IsClearConquestRank(goal.ClearConquest));
}

}  // namespace

ResearchConditions conditionsOf(const ResearchScript& goal) {
  const UserData& user = *UserData::Instance();
  const UserRecord& record = *UserRecord::Instance();
  Writer writer;
  writeIngredients(writer, goal);
  writer.heading("Etc");
  if (const std::string refusal = goal.refusal(); !refusal.empty())
    writer.line(refused, format("<color=red>{0}</color>", refusal), false);
  writeBattles(writer, goal, record);
  writeFeats(writer, goal, user, record);
  writer.price("GOLD", goal.Gold, user.Gold);
  writer.price("CHIP", goal.Chip, user.Chip);
  writer.price("BALL_SUPER", goal.BallSuper, user.BallSuper);
  if (goal.Sync > 0) {
    writer.heading("Sync");
    writer.line("SYNC", UserData::SYNC_WITH_COLOR_FOR_RATE(goal.Sync), UserData::GetSyncRate(user.Exp) >= goal.Sync);
  }
  return writer.written;
}

ResearchTrace traceOf(const ResearchScript& goal, const std::string& key) {
  for (const Ingredient& each : ingredientsOf(goal))
    if (each.key == key && !each.way.empty()) return {each.name, each.way};
  return {"", key == refused ? goal.refusal() : Lang::MSG("RESEARCH_CONDITION_" + key)};
}
