// What a fight costs without its pictures. Nobody falls, so the crowd stays as large as it began.
#include <filesystem>

#include "allocations.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/ai/stage_unit_controller.h"
#include "battle/buffs/stage_unit_status.h"
#include "battle/fx/game_time_manager.h"
#include "battle/setup/loading/factory_manager.h"
#include "bench.h"
#include "core/compress_util.h"
#include "core/game_master.h"
#include "core/resources.h"
#include "core/ui_data_manager.h"
#include "data/hero_data.h"
#include "data/record_manager.h"
#include "data/user_data.h"
#include "engine/app/app.h"
#include "engine/base/files.h"
#include "engine/base/format.h"
#include "engine/base/random.h"
#include "engine/data/packages.h"
#include "engine/data/pictures.h"
#include "engine/scene/scene_object.h"

using namespace engine;

namespace {

const Path folder = std::filesystem::temp_directory_path() / "bench-battle";
const std::vector<int> heroes{1, 2, 5, 9, 10};
constexpr float warmUp = 40;  // seconds, in which the pools fill

// The content as it is shipped, but for the map of stage 2-1.
struct Content : IAssetManager {
  AssetBank shipped{folderSource((folders().content / "packages").string())};
  TextAsset map;

  // A quarter of the units are on the player's side; beyond the five heroes these are monsters, too.
  explicit Content(int units) {
    std::string monsters;
    for (int i = 5; i < units; ++i) {
      const bool isBlue = i < units / 4;
      const float x = isBlue ? randomFloat(2, 9) : randomFloat(13, 22), z = randomFloat(2, 13);
      monsters += format(R"({0}{{"ID": {1}, "S": 1, "PX": {2}, "PZ": {3}, "RY": {4}, "DK": {5}}})", i > 5 ? "," : "",
                         101 + i % 7, x, z, isBlue ? 90 : 270, isBlue ? int(MobAppearDirection::MOB_ITEM) : 0);
    }
    map.text = R"({"S": {"SS": 1, "ES": 1}, "BFPX": 7, "BFPZ": 7.5, "P": [)" + monsters + "]}";
  }
  Ref<Object> Load(std::string_view path, const AssetKind& type) override {
    const std::string name(path.substr(path.rfind('/') + 1));
    if (name == "2-1") return &map;
    const Ref<Object> found = shipped.load(name, type);
    return found ? found : IAssetManager::Load(path, type);
  }
};

class Battle {
 public:
  explicit Battle(int units) {
    seedRandom(1);
    Resources::assetManager = std::make_unique<Content>(units);
    addContentFolders();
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
    app->runFor(warmUp);
  }
  ~Battle() {
    app.reset();
    FactoryManager::SetFactorMananger(nullptr);
    Resources::assetManager = std::make_unique<NoAssetBundleManager>();
  }

  // What a second of it takes; of several stretches the best.
  double millisecondsASecond(float stretch = 8) {
    double best = 1e9;
    for (int i = 0; i < 5; ++i) {
      const bench::Stopwatch watch;
      app->runFor(stretch);
      best = std::min(best, watch.milliseconds() / stretch);
    }
    return best;
  }
  double allocationsAFrame() {
    constexpr int frames = 1000;
    const long before = bench::allocations;
    app->frames(frames);
    return double(bench::allocations - before) / frames;
  }
  std::string logAtTimeLimit() {
    app->runFor(float(hub().gameTimeManager->GetRemainTime()) - 1);
    Command::close();
    return UIDataManager::Instance()->battleLog;
  }

 private:
  static StageResourceManager& hub() { return *FactoryManager::Instance()->ResourceManager; }

  static void logIn() {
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

  std::unique_ptr<App> app = std::make_unique<App>();
};

}  // namespace

int main() {
  folders().data = folder;
  double ofTwenty = 0;
  {
    Battle battle(20);
    ofTwenty = battle.millisecondsASecond();
    bench::figure("battle.speed", 1000 / ofTwenty, "x", ">=500");
    bench::figure("battle.allocations", battle.allocationsAFrame(), "a frame", "<=0");
    bench::figure("battle.log", double(CompressUtil::Compression(battle.logAtTimeLimit()).size()) / 1000, "KB",
                  "<=200");
  }
  bench::figure("battle.crowd", Battle(200).millisecondsASecond(4) / ofTwenty, "x of 20 units", "<=15");
  std::filesystem::remove_all(folder);
}
