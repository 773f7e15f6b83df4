// A battle in which no unit falls, so that the number of units stays the same. All optional effects are switched on.
#pragma once

#include "app/game_master.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/mob_appear_direction.h"
#include "battle/fx/game_time_manager.h"
#include "battle/loading/factory_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_unit_controller.h"
#include "core/assets/resources.h"
#include "core/base/setting_manager.h"
#include "data/player/hero_data.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_data.h"
#include "data/records/record_manager.h"
#include "engine/app/app.h"
#include "engine/base/files.h"
#include "engine/base/format.h"
#include "engine/base/random.h"
#include "engine/data/packages.h"
#include "engine/data/pictures.h"
#include "engine/scene/scene_object.h"

namespace bench {

using namespace engine;

// The shipped content, except for the map of stage 2-1.
struct CrowdContent : IAssetManager {
  AssetBank shipped{folderSource((folders().content / "packages").string())};
  std::unique_ptr<TextAsset> map = std::make_unique<TextAsset>();

  // A quarter of the units, but at least the five heroes, are on the player's side. All units but the heroes are
  // monsters.
  explicit CrowdContent(int units) {
    std::string monsters;
    for (int i = 5; i < units; ++i) {
      const bool isBlue = i < units / 4;
      const float x = isBlue ? randomFloat(2, 9) : randomFloat(13, 22), z = randomFloat(2, 13);
      monsters += format(R"({0}{{"ID": {1}, "S": 1, "PX": {2}, "PZ": {3}, "RY": {4}, "DK": {5}}})", i > 5 ? "," : "",
                         101 + i % 7, x, z, isBlue ? 90 : 270, isBlue ? int(MobAppearDirection::MOB_ITEM) : 0);
    }
    map->text = R"({"S": {"SS": 1, "ES": 1}, "BFPX": 7, "BFPZ": 7.5, "P": [)" + monsters + "]}";
  }
  Ref<Object> Load(std::string_view path, const AssetKind& type) override {
    const std::string name(path.substr(path.rfind('/') + 1));
    if (name == "2-1" && map) return map.get();
    const Ref<Object> found = shipped.load(name, type);
    return found ? found : IAssetManager::Load(path, type);
  }
};

// After construction, the battle is at the start of the fight.
class EndlessBattle {
 public:
  explicit EndlessBattle(int units, RunMode mode = RunMode::Headless)
      : app(std::make_unique<App>(AppOptions{.mode = mode})) {
    seedRandom(1);
    Resources::assetManager = std::make_unique<CrowdContent>(units);
    addContentFolders();
    SettingManager::Instance()->setGraphic(2);
    UIDataManager::Instance()->Init();
    logIn();
    const Ref<GameMaster> master = GameMaster::Instance();
    master->SelectedStageID = 2;
    master->SelectedStageNow = 1;
    master->LoadScene(GameMaster::STAGE);
    app->frames(2);
    app->runUntil([&] { return !master->LoadingPanel->active(); });
    harden();
    app->runUntil([] { return hub().gameTimeManager->IsBattleStart(); });
  }
  ~EndlessBattle() {
    app.reset();
    FactoryManager::SetFactorMananger(nullptr);
    Resources::assetManager = std::make_unique<NoAssetBundleManager>();
  }

  // Restores the shipped map for later battles. References to the other map become null, so that the shipped one is
  // loaded.
  static void restoreMap() { static_cast<CrowdContent&>(*Resources::assetManager).map.reset(); }

  static StageResourceManager& hub() { return *battle::hub(); }

  std::unique_ptr<App> app;

 private:
  static void logIn() {
    const std::vector<int> heroes{1, 2, 5, 9, 10};
    std::vector<HeroInfo> owned;
    for (const int id : heroes) owned.push_back({.id = id, .r = 20, .i = StageUnitScript::GET(id)->default_item});
    UserData::Instance()->Nickname = "Rowan";
    HeroData::INIT(owned, {});
    LineupManager::Instance()->Init(std::vector<int>(LineupManager::MAX), {}, heroes, heroes, heroes, heroes, heroes,
                                    heroes, heroes, heroes);
    RecordManager::Instance()->loginComplete();
  }
  static void harden() {
    const StageUnitController& units = *hub().unitController;
    for (const StageUnitController::Team* team : {&units.blueTeam, &units.redTeam})
      for (const BattleUnit& each : *team) {
        each.status->herodata->Hp = 1e7f;
        each.status->SetHP(each.status->GetBaseHP());
      }
  }
};

}  // namespace bench
