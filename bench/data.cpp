// Times for reading the player's data at the login, and for crediting and recording a reward.
#include <filesystem>

#include "app/script_manager.h"
#include "bench.h"
#include "core/assets/resources.h"
#include "data/player/add_resource_data.h"
#include "data/player/fellowship_info.h"
#include "data/player/hero_data.h"
#include "data/player/lineup_manager.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/records/record_manager.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/stage_data_script.h"
#include "engine/app/app.h"
#include "engine/base/files.h"
#include "engine/data/json.h"
#include "engine/data/pictures.h"
#include "large_tables.h"

using namespace engine;

namespace {

const Path folder = std::filesystem::temp_directory_path() / "bench-data";

// The part of the login's reply that the data models use.
struct Reply {
  // These values stay as they are in fullCollection(), which fills the lists that grow with a
  // player's progress.
  std::string nickname = "Rowan";
  int exp = 6000;
  std::vector<StageInfo> stage_info;
  std::vector<HeroInfo> hero_info;
  HeroWorkInfo hero_work_info;
  std::vector<int> skin_list, research_list, school_list;
  std::vector<SprayInfo> spray_info;
  std::vector<ModInfo> mod_info;
  std::vector<ItemInfo> item_info;
  RecordInfo record_info;
  ExpInfo exp_info;
  SchoolInfo school_record_info;
  std::vector<int> l_formation;
  std::vector<std::string> l_chain_attack;
  std::vector<int> l_world;
  // Has to name each member that login() needs: the reply goes through toJson() and fromJson()
  // before the models get it.
  FIELDS(nickname, exp, stage_info, hero_info, hero_work_info, skin_list, research_list, school_list, spray_info,
         mod_info, item_info, record_info, exp_info, school_record_info, l_formation, l_chain_attack, l_world)
};

// Builds the reply of a player who owns everything in the tables, so ScriptManager must have
// loaded them before. The result is text, because parsing it is part of the measured login.
std::string fullCollection() {
  Reply reply;
  for (const auto& stage : StageDataScript::GET_LIST())
    reply.stage_info.push_back({stage->ID, 4, std::vector<int>(StageDataScript::CHALLENGE_MAX, 1), true});
  // The table holds other kinds of units as well; a player owns heroes only.
  for (const auto& unit : StageUnitScript::GET_LIST())
    if (unit->kind == Unit::KIND::HERO) reply.hero_info.push_back({.id = unit->id, .r = 50, .t = 50, .i = 1});
  for (const auto& mod : ModScript::GET_LIST()) reply.mod_info.push_back({mod->ID, 9});
  for (const auto& item : ItemScript::GET_LIST()) reply.item_info.push_back({item->ID, 9});
  // Eight formations and eight chain attacks, to go with the eight line-ups that login() passes.
  reply.l_formation.assign(8, 1);
  reply.l_chain_attack.assign(8, "1,2,3");
  reply.l_world = {1, 2, 3, 4, 5};
  return toJson(reply);
}

// Does the work of a login once: parses the text, then hands the parts to the models. It can be
// called repeatedly, as the measurement does, with each call initializing the same instances
// again.
void login(const std::string& text) {
  Reply reply;
  // A result that counts as true means failure. Stopping here keeps a half-read reply from being
  // timed as a login.
  if (fromJson(text, reply)) std::abort();
  UserData::Instance()->Init(reply.nickname, reply.exp, 1, 0, 0, 0, 0, reply.stage_info, reply.skin_list,
                             reply.spray_info, reply.mod_info, reply.item_info);
  UserRecord::Instance()->Init(reply.record_info, reply.exp_info, reply.research_list, FellowshipInfo(),
                               reply.school_list, reply.school_record_info);
  HeroData::INIT(reply.hero_info, reply.hero_work_info);
  // One list serves for all eight line-ups, which name their heroes by id and are set after
  // HeroData.
  const std::vector<int>& world = reply.l_world;
  LineupManager::Instance()->Init(reply.l_formation, reply.l_chain_attack, world, world, world, world, world, world,
                                  world, world);
}

}  // namespace

int main() {
  folders().data = folder;
  // A run that returns early leaves its folder behind. Clearing it before the App starts keeps old
  // records out of the times.
  std::filesystem::remove_all(folder);
  App app;
  // The tables are enlarged before they become the asset manager, and that happens before
  // LoadAllScripts(), so the scripts are read at their full size.
  auto tables = std::make_unique<LargeTables>();
  tables->grow("item", 1000);
  tables->grow("mod", 1000);
  tables->grow("stage_data", 300);
  Resources::assetManager = std::move(tables);
  ScriptManager::LoadAllScripts();
  // With smaller tables the reply would be small too, and the times would look better than they
  // are.
  if (ItemScript::GET_LIST().size() < 1000 || ModScript::GET_LIST().size() < 1000 ||
      StageDataScript::GET_LIST().size() < 300)
    return 1;  // the log says why

  const std::string reply = fullCollection();
  bench::figure("data.login", bench::nanoseconds([&] { login(reply); }) / 1e6, "ms", "<=10");

  const Ref<RecordManager> records = RecordManager::Instance();
  records->loginComplete();
  AddResourceData reward;
  reward.AddGold(300).AddChip(2).AddMod({101, 102}).AddItem(1);
  // Credits the reward and adds to the records; the loop below ends only because their count rises
  // with these calls.
  const auto receive = [&] { UserData::Instance()->IncResouce(RecordManager::Place::World, reward, "1,2"); };
  while (records->GetRecordAllCount() < int(RecordDataGetInfo::DATA_LIMIT)) receive();
  // The list has reached DATA_LIMIT by now, so rewards are timed with a full list. Saving first
  // keeps the filling apart from the measurement.
  records->SaveData(RecordData::GetInfo);
  bench::figure("data.reward", bench::nanoseconds(receive) / 1e6, "ms", "<=2");
  // Saves what the timed rewards have added, before the loading of the records is timed.
  records->SaveData(RecordData::GetInfo);
  bench::figure("data.records_load", bench::nanoseconds([&] { records->loginComplete(); }) / 1e6, "ms", "<=20");
  std::filesystem::remove_all(folder);
}
