#include "modes/war_island/defence/defence_loader.h"

#include "app/game_master.h"
#include "battle/flow/current_battle.h"
#include "battle/hud/battle_title.h"
#include "core/tables/lang.h"
#include "engine/base/format.h"
#include "modes/war_island/defence/defence_factory_manager.h"
#include "modes/war_island/defence/defence_manager.h"
#include "modes/war_island/defence/defence_play_controller.h"

namespace BattleLoader {

namespace {

GameMaster& master() { return *GameMaster::Instance(); }

const Entry entry(
    GameMaster::WARISLAND_DEFENCE,
    [] { return BattleMode{.comesInWaves = true, .isDefence = true, .isDefenceRun = true}; }, make<DefenceLoader>);

}  // namespace

void showRounds(BattleTitle& title, const std::string& name) {
  title.InitPVETitle(name);
  title.InitSectionEvent.add([&title](int) { title.InitRoundText(DefenceManager::Instance()->round); });
  title.UpdateWaveUIEvent.add(&title, &BattleTitle::UpdateRoundText);
}

void DefenceLoader::InitTitleUI(BattleTitle& battleTitle) { showRounds(battleTitle, Lang::MSG("DEFENCE")); }

void DefenceLoader::InitMenu(BattleMenu& battleMenu) {
  bindMenu(
      battleMenu, pveQuestion, [] { master().SceneToDefenceWithQuestion(); }, [] { master().SceneToDefence(false); });
}

void DefenceLoader::CreateFactoryManager(const GameObject& parent) {
  install(parent, std::make_unique<DefenceFactoryManager>());
}

std::string DefenceLoader::titleOfRun(int, int) const {
  return titled("DEFENCE", engine::format(Lang::MSG("DEFENCE_LAST_ROUND"), DefenceManager::Instance()->startRound));
}

void DefenceLoader::leave() {
  const auto battle = engine::as<DefencePlayController>(battle::play());
  if (!battle || !battle->giveUp()) master().ToWarIslandSelection();
}

}  // namespace BattleLoader
