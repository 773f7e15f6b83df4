#include "modes/war_island/defence/defence_loader.h"

#include "app/game_master.h"
#include "battle/flow/battle_links.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/hud/battle_title.h"
#include "core/tables/lang.h"
#include "engine/base/format.h"
#include "modes/war_island/defence/defence_factory_manager.h"
#include "modes/war_island/defence/defence_manager.h"
#include "rewards/result/result_ui_manager.h"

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

// Whoever gives up after a round was won still gets the result of the run.
void DefenceLoader::leave() {
  const engine::Ref<DefenceManager> defence = DefenceManager::Instance();
  const engine::Ref<StagePlayController> battle = FactoryManager::Instance()->PlayController;
  const bool isFirstRound = !battle || DefenceManager::calculationRound(battle->wave() + 1) <= defence->startRound;
  if (isFirstRound || battle->isOver) return master().ToWarIslandSelection();
  battle->CheckGameEnd(true, true);
  battle_links::hub().ResultUIManager->StopAutoRetry();
}

}  // namespace BattleLoader
