#include "modes/war_island/summon/summon_factory_manager.h"

#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/fx/game_time_manager.h"
#include "battle/terrain/environment_manager.h"
#include "battle/units/stage_animation_handler.h"
#include "core/ui/ui_define.h"
#include "data/player/user_record.h"
#include "data/tables/stage_unit_script.h"
#include "data/tables/summon_script.h"
#include "engine/physics/collider.h"
#include "modes/war_island/summon/summon_camera_manager.h"
#include "modes/war_island/summon/war_island_play_controller.h"

using namespace engine;
using battle::hub;

namespace {

constexpr Vec2 weatherPlace{-10.4f, 7.9f};

SummonCameraManager& raidCamera() { return *as<SummonCameraManager>(battle::camera()); }

void bringSupplies(bool isDue) {
  if (isDue) battle::mapSetting()->CreateSupplyBox();
}

}  // namespace

void SummonFactoryManager::Init(const GameObject& parent) {
  wire(parent, SummonCameraManager::classInfo(), StageHeroManager::classInfo());
  countDown();
  GameTimeManager& clock = *ResourceManager->gameTimeManager;
  clock.UpdateTimeEvent.add([&clock] { clock.CheckTimer(UIDefine::SUMMON_SUPPLY_BOX_REGEN_TIME, bringSupplies); });
}

std::unique_ptr<ISettingManager> SummonFactoryManager::makeSetUp() const {
  const UserRecord& record = *UserRecord::Instance();
  return std::make_unique<SummonSettingManager>(record.SummonID,
                                                StageUnitScript::GetSuperMonsterRank(record.SummonRank));
}

void SummonFactoryManager::PlaySlowDeath(const Ref<StageAnimationHandler>& dying, const Hero& attacker) const {
  if (dying->IsSuperMonster()) dieWithBanner(dying, attacker);
}

void SummonSettingManager::Init(const Ref<MapSettingManager>& setUp) {
  ISettingManager::Init(setUp);
  hub()->setArenaSize(Vec2(WarIslandPlayController::arenaRadius));
  raidCamera().bossModel = bossModel();

  const TableRow<SummonScript> summon = SummonScript::GET(boss_);
  if (!summon) return;
  hub()->enviromentmanager->SetEnvValue(summon->envKind, summon->envValue);
  hub()->enviromentmanager->SetEnvironmentEffectPosition(weatherPlace.x, weatherPlace.y);
}

std::string SummonSettingManager::bossModel() const {
  const TableRow<StageUnitScript> unit = StageUnitScript::GET(boss_);
  return unit ? unit->prefab : "";
}

Sequence SummonSettingManager::Loading() {
  return sendLineup(LineupManager::SUMMON, true, FirebaseAnalytics::Category::Summon);
}

void SummonSettingManager::AddPlayController(const GameObject& parent) { parent->add<WarIslandPlayController>(); }

void SummonSettingManager::onPlaced(const StageUnitScript& row, const GameObject& unit) {
  if (row.kind == Unit::KIND::SUPERMONSTER) raidCamera().supermonsterColl = unit->get<Collider>();
}
