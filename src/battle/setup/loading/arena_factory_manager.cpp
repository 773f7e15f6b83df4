#include "battle/setup/loading/arena_factory_manager.h"

#include "battle/fx/dynamic_camera_manager.h"
#include "battle/setup/flow/stage_hero_manager.h"
#include "battle/setup/loading/map_setting_manager.h"
#include "modes/campaign/world/world_setting_manager.h"

using namespace engine;

namespace {

class ArenaSettingManager : public WorldSettingManager {
 public:
  explicit ArenaSettingManager(LineupManager::KIND lineup) : kind(lineup) {}
  void Init(const Ref<MapSettingManager>& setUp) override { manager = setUp; }
  std::string GetMapFileName() const override { return "arena"; }
  Sequence Loading() override {
    sendTeams(LineupManager::Instance()->GetLineup(kind, false));
    co_return;
  }

 private:
  const LineupManager::KIND kind;
};

}  // namespace

void ArenaFactoryManager::Init(const GameObject& parent) {
  wire(parent, DynamicCameraManager::classInfo(), StageHeroManager::classInfo(),
       std::make_unique<ArenaSettingManager>(kind));
}
