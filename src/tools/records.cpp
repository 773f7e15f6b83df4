// Developer scene that shows the list of received rewards, with an entry for every source and rewards of every kind, in
// every language. Opened with --scene Records.
#include "core/assets/resources.h"
#include "core/base/setting_manager.h"
#include "data/player/add_resource_data.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_record.h"
#include "data/records/record_manager.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/world.h"

using namespace engine;

namespace {

using Place = RecordTypes::Place;

// Extra data of the entries, by source.
const std::map<Place, const char*> told{
    {Place::World, "3,66"},         {Place::Summon, "9400,4"},         {Place::Defence, "21,27"},
    {Place::Attendance, "12"},      {Place::Mission, "1,1"},           {Place::Research, "2"},
    {Place::LeagueWeekend, "31"},   {Place::WorldFirstClear, "4,100"}, {Place::ClanMission, "1"},
    {Place::ToChips, "Spray"},      {Place::Exploration, "6,8"},       {Place::SummonLoot, "9410,2"},
    {Place::Fellowship, "Karen,3"}, {Place::Combination, "item"},      {Place::StageWeekMission, "1"},
    {Place::ClickSchool, "1"},      {Place::Package, "super_pass"}};

// Returns the rewards of entry `i`. Together, the entries contain every kind.
AddResourceData reward(int i) {
  AddResourceData all;
  switch (i % 6) {
    case 0: return all.AddGold(1200 + i * 350).AddChip(12);
    case 1: return all.AddItem(201 + i / 6).AddMod(301 + i / 6, 2);
    case 2: return all.AddBall(3).AddSpray(1 + i / 6).AddMod(401);
    case 3: return all.AddBallSuper(1).AddHero(1 + i / 6);
    case 4: return all.AddSkin(1 + i / 12).AddItem(1 + i % 12, 3).AddGold(80);
    default: return all.AddBanner(1 + i / 12).AddMod(201);
  }
}

struct Records : Component {
  LOCAL_COMPONENT(Records, Component)

  void onCreated() override { speak(SettingManager::Instance()->getLocal()); }
  void speakNext() { speak((SettingManager::Instance()->getLocal() + 1) % int(Lang::langValues.size())); }
  OPERATIONS(speakNext)

 private:
  // Changes the language. The tables are loaded again, as they contain texts in only one language.
  void speak(int language) {
    SettingManager::Instance()->settingData.local = language;
    UIDataManager::Instance()->Init();
    UserRecord::Instance()->UpdateMission(1, 3, 4, 6, 0, 0, 0, 0);
    RecordManager& records = *RecordManager::Instance();
    if (!records.isLoginComplete) records.loginComplete();
    if (records.GetRecordAllCount() == 0)
      for (int i = int(Place::Conquest); i >= 0; --i) {
        const auto data = told.find(Place(i));
        records.ItemGet(Place(i), reward(i), data == told.end() ? "" : data->second);
      }
    destroy(list);
    list = copy(Resources::Load<SceneObject>("RecordView"), object().findByName("List"));
  }

  GameObject list;
};

}  // namespace
