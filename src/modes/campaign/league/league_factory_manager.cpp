#include "modes/campaign/league/league_factory_manager.h"

#include "engine/ui/canvas.h"
#include "modes/campaign/league/league_camera_manager.h"
#include "modes/campaign/league/league_hero_manager.h"
#include "modes/campaign/league/league_setting_manager.h"

using namespace engine;

void LeagueFactoryManager::Init(const GameObject& parent) {
  wire(parent, LeagueCameraManager::classInfo(), LeagueHeroManager::classInfo());
  ResourceManager->BattleUICanvas->setEnabled(false);  // hidden until the heroes have entered
  countDown();
}

std::unique_ptr<ISettingManager> LeagueFactoryManager::makeSetUp() const {
  return std::make_unique<LeagueSettingManager>();
}

void LeagueFactoryManager::PlaySlowDeath(const Ref<StageAnimationHandler>& dying, const Hero& attacker) const {
  dieWithBanner(dying, attacker);
}
