// Connects a conquest's battles to the battle screen: as a stage, a defence or a raid.
#include "app/game_master.h"
#include "battle/hud/battle_title.h"
#include "battle/loading/battle_loader.h"
#include "core/tables/lang.h"
#include "modes/war_island/conquest/conquest_defence_factory_manager.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "modes/war_island/conquest/conquest_stage_factory_manager.h"
#include "modes/war_island/defence/defence_loader.h"
#include "modes/war_island/summon/conquest_summon_factory_manager.h"
#include "rules/conquest.h"

namespace BattleLoader {

namespace {

class ConquestLoader : public Loader {
 public:
  explicit ConquestLoader(int conquest_id);
  void InitTitleUI(BattleTitle& battleTitle) override;
  void InitMenu(BattleMenu& battleMenu) override;
  void CreateFactoryManager(const GameObject& parent) override;

 private:
  void leave() override;

  const engine::SharedRef<const ConquestScript> conquestScript;
};

GameMaster& master() { return *GameMaster::Instance(); }
ConquestGameManager& game() { return *ConquestGameManager::Instance(); }

ConquestScript::StageKind kindOf(const TableRow<ConquestScript>& stage) {
  return stage ? stage->stage_kind : ConquestScript::None;
}

BattleMode describe() {
  const ConquestScript::StageKind kind = kindOf(ConquestScript::GET(game().SelectStageId));
  const ConquestGameManager::Stage stage = game().GetSelectStageData();
  const bool isRaid = kind == ConquestScript::NAMED, isDefence = kind == ConquestScript::CONTROL;
  const bool hasStageBoss = kind == ConquestScript::BOSS || kind == ConquestScript::HIDDEN;
  return {.comesInWaves = isRaid || isDefence,
          .isRaid = isRaid,
          .isDefence = isDefence,
          .bossHP = stage.named_hp,
          .partyBuffs = game().partyBuffs(),
          .enemyDamageFactor =
              conquest::enemyDamageFactor(ConquestPartyManager::Instance()->rank, game().SelectStageId, isRaid),
          .bossExtraDamagePercent = stage.id == conquest::throne ? game().furyPercent() : 0,
          .bossShare = hasStageBoss ? stage.bossShare() : 100,
          .roundsLeft = isDefence ? [] { return ConquestGameManager::roundsLeft(game().GetSelectStageData()); }
                                  : std::function<int()>()};
}

std::unique_ptr<Loader> makeLoader() { return std::make_unique<ConquestLoader>(game().SelectStageId); }

const Entry entry(GameMaster::CONQUEST, describe, makeLoader);

}  // namespace

ConquestLoader::ConquestLoader(int conquest_id)
    : Loader(LineupManager::CONQUEST), conquestScript(ConquestScript::GET(conquest_id)) {}

void ConquestLoader::InitTitleUI(BattleTitle& battleTitle) {
  switch (kindOf(conquestScript)) {
    case ConquestScript::None: return;
    case ConquestScript::CONTROL: return showRounds(battleTitle, Lang::MSG("CONQUEST"));
    case ConquestScript::NAMED: return battleTitle.InitPVETitle(Lang::MSG("CONQUEST"));
    default: return showSections(battleTitle, conquestScript->name);
  }
}

void ConquestLoader::InitMenu(BattleMenu& battleMenu) {
  bindMenu(battleMenu, pveQuestion, [] { game().AskForBattle(); }, {});
}

void ConquestLoader::CreateFactoryManager(const GameObject& parent) {
  switch (kindOf(conquestScript)) {
    case ConquestScript::None: return;
    case ConquestScript::CONTROL: return install(parent, std::make_unique<ConquestDefenceFactoryManager>());
    case ConquestScript::NAMED: return install(parent, std::make_unique<ConquestSummonFactoryManager>());
    default: return install(parent, std::make_unique<ConquestStageFactoryManager>());
  }
}

void ConquestLoader::leave() {
  game().ReportBattle();
  master().SceneToConquestMain();
}

}  // namespace BattleLoader
