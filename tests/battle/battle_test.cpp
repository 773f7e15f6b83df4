#include "battle_test.h"

#include <cstdlib>

#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/chain/chain_attack_controller.h"
#include "battle/flow/mob_appear_direction.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/dynamic_camera_manager.h"
#include "battle/fx/game_time_manager.h"
#include "battle/hud/battle_manager.h"
#include "battle/loading/placement_manager.h"
#include "battle/units/stage_animation_handler.h"
#include "core/assets/object_pool.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/records/record_manager.h"
#include "engine/base/files.h"
#include "engine/base/random.h"
#include "engine/draw/screen.h"
#include "engine/scene/clock.h"
#include "modes/campaign/world/world_loader.h"
#include "modes/campaign/world/world_setting_manager.h"

using namespace engine;

namespace {

constexpr int fieldStage = 2;
constexpr const char* fieldMap = "empty_field";

const char* pictureFolder() { return std::getenv("PICTURES"); }

class EndlessBattle : public StagePlayController {
  LOCAL_COMPONENT(EndlessBattle, StagePlayController)
  void CheckGameEnd(bool, bool) override {}
};

class FieldSettingManager : public WorldSettingManager {
  std::string GetMapFileName() const override { return fieldMap; }
  Sequence Loading() override {
    sendTeams({});
    co_return;
  }
  void AddPlayController(const GameObject& parent) override { parent->add<EndlessBattle>()->SetStartSection(); }
};

struct FieldFactory : FactoryManager {
  void Init(const GameObject& parent) override {
    wire(parent, WorldCameraManager::classInfo(), StageHeroManager::classInfo());
  }
  std::unique_ptr<ISettingManager> makeSetUp() const override { return std::make_unique<FieldSettingManager>(); }
};

struct FieldLoader : BattleLoader::WorldLoader {
  FieldLoader() : WorldLoader(fieldStage, 0) {}
  void CreateFactoryManager(const GameObject& parent) override {
    FactoryManager::SetFactorMananger(std::make_unique<FieldFactory>());
    FactoryManager::Instance()->Init(parent);
  }
};

}  // namespace

BattleTest::BattleTest() {
  if (pictureFolder()) {
    app.reset();
    app = std::make_unique<App>(AppOptions{.mode = RunMode::Offscreen});
    addContentFolders();
    UIDataManager::Instance()->Init();
    master = GameMaster::Instance();
  }
  seedRandom(1);
  master->Seed = "1";
  UserData::Instance()->Nickname = "Rowan";
  setLineup({1, 2, 5, 9, 10});
  RecordManager::Instance()->loginComplete();
}

BattleTest::~BattleTest() {
  app.reset();
  FactoryManager::SetFactorMananger(nullptr);
  setTimeScale(1);
}

StagePlayController& BattleTest::controller() { return *factory().PlayController; }

void BattleTest::setLineup(std::vector<int> heroes, int rank, int formation) {
  std::vector<HeroInfo> owned;
  for (const TableRow<StageUnitScript>& row : StageUnitScript::GET_LIST())
    if (row->kind == Unit::KIND::HERO) owned.push_back({.id = row->id, .r = rank, .i = row->default_item});
  HeroData::INIT(owned, {});

  heroes.resize(LineupManager::MEMBEM_MAX);
  LineupManager::Heroes party;
  for (const int id : heroes) party.push_back(HeroData::GET(id));
  const std::vector<std::string> chains(LineupManager::MAX, ChainAttackController::GetFirstChainAttackSet(party));
  LineupManager::Instance()->Init(std::vector<int>(LineupManager::MAX, formation), chains, heroes, heroes, heroes,
                                  heroes, heroes, heroes, heroes, heroes);
}

void BattleTest::loadStage(int stage, int part, Battle battle) {
  master->SelectedStageID = stage;
  master->SelectedStageNow = part;
  master->IsChallenge = battle.isChallenge;
  master->LoadScene(GameMaster::STAGE, View::main, "", battle.mode);
  arrive();
}

void BattleTest::startStage(int stage, int part, Battle battle) {
  loadStage(stage, part, battle);
  EXPECT_TRUE(playUntil([] { return hub().gameTimeManager->IsBattleStart(); }, 60)) << log.all();
}

void BattleTest::openField() {
  master->SelectedStageID = fieldStage;
  master->SelectedStageNow = 0;  // no stories
  setMode(GameMaster::STAGE);
  ASSERT_TRUE(loadScene(master->GetSceneName(GameMaster::STAGE, fieldStage)));
  const GameObject screen = copy(ObjectPool::Instance()->loadingprefabs->getPrefab("BattleManager"));
  screen->setActive(true);

  // Without a formation all slots stay free for `place`.
  content->add("Formation_" + std::to_string(LineupManager::Instance()->GetFormation(LineupManager::WORLD)), "{}");
  content->add(fieldMap, R"({"S": {"SS": 1, "ES": 1}, "BFPX": 7, "BFPZ": 7.5, "RFPX": 17, "RFPZ": 7.5})");
  screen->get<BattleManager>()->Load(std::make_unique<FieldLoader>());
  ASSERT_TRUE(app->runUntil([] { return bool(factory().PlayController); }, 5)) << log.all();

  controller().isStart = controller().isWaveStart = true;
  factory().HeroManager->SetOnUI();
  factory().CameraManager->playGameCamera();
}

GameObject BattleTest::place(int unitId, Team team, Vec3 position, Mind mind, int rank) {
  const auto data = std::make_shared<HeroData>(unitId, rank, 0);
  const float yaw = team == BLUE ? 90 : 270;
  PlacementManager& placement = *hub().placementmanager;
  GameObject unit;
  if (data->UNIT_SCRIPT->kind == Unit::KIND::HERO) {
    const int slot = int(factory().HeroManager->heros.size());
    unit = placement.InitHeroObject(data, team == BLUE, slot, position, fromEuler(0, yaw, 0));
    if (team == RED) {  // a world stage has no red heroes
      factory().HeroManager->heros.pop_back();
      factory().HeroManager->heroStatus.pop_back();
    }
  } else {
    const int entrance = team == BLUE ? int(MobAppearDirection::MOB_ITEM) : int(MobAppearDirection::NONE);
    const PlacementUnitData record{.ID = unitId, .S = 1, .PX = position.x, .PZ = position.z, .RY = yaw, .DK = entrance};
    unit = placement.InitMobObject(record, 0, data);
  }

  StageAIHandler& ai = *unit->get<StageAIHandler>();
  ai.cancelAll();  // otherwise the unit would be hidden until its entrance
  app->frame();
  ai.isStartMobMove = true;
  ai.addMobsList();
  ai.aniHandler->SetCollider(true);
  ai.aniHandler->playIdle();
  ai.StartShadow();
  ai.startAI();
  ai.StartHP();
  ai.isPause = mind == NO_AI;
  return unit;
}

void BattleTest::picture(const std::string& name) {
  if (pictureFolder()) writeFile(Path(pictureFolder()) / (name + ".png"), encodePng(screen().picture()));
}
