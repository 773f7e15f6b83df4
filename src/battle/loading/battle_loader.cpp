#include "battle/loading/battle_loader.h"

#include "app/game_master.h"
#include "battle/chain/chain_attack_manager.h"
#include "battle/commands/command_manager.h"
#include "battle/flow/battle_links.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/game_time_manager.h"
#include "battle/hud/battle_menu.h"
#include "battle/hud/battle_title.h"
#include "battle/terrain/environment_manager.h"
#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "modes/campaign/friendly/friendly_battle.h"
#include "modes/campaign/world/world_factory_manager.h"
#include "modes/war_island/conquest/conquest_defence_factory_manager.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "modes/war_island/conquest/conquest_stage_factory_manager.h"
#include "modes/war_island/defence/defence_factory_manager.h"
#include "modes/war_island/defence/defence_manager.h"
#include "modes/war_island/summon/conquest_summon_factory_manager.h"
#include "rewards/result/result_ui_manager.h"

using namespace engine;
using battle_links::hub;

namespace BattleLoader {

namespace {

constexpr const char* pveQuestion = "BATTLE_PVE_END_QUESTION";
constexpr const char* pvpQuestion = "BATTLE_PVP_END_QUESTION";  // warns that it counts as a defeat
constexpr const char* plainQuestion = "EndBattleQuestion";

GameMaster& master() { return *GameMaster::Instance(); }
bool isReplay() { return master().Mode == CommandManager::REPLAY; }

// Whatever Init sets off finds the new factory already.
template <class Factory, class... Arguments>
void install(const GameObject& parent, Arguments... arguments) {
  auto made = std::make_unique<Factory>(arguments...);
  Factory& factory = *made;
  FactoryManager::SetFactorMananger(std::move(made));
  factory.Init(parent);
}

void showSections(BattleTitle& title, const std::string& name) {
  title.InitPVETitle(name);
  title.InitEnviromentEffect(hub().enviromentmanager->GetEnvKind());
  title.InitSectionEvent.add(&title, &BattleTitle::InitSectionImage);
  title.UpdateSectionUIEvent.add(&title, &BattleTitle::UpdateWaveCount);
}

void showRounds(BattleTitle& title, const std::string& name) {
  title.InitPVETitle(name);
  title.InitSectionEvent.add([&title](int) { title.InitRoundText(); });
  title.UpdateWaveUIEvent.add(&title, &BattleTitle::UpdateRoundText);
}

}  // namespace

std::shared_ptr<HeroData> Loader::GetLineup(int ix) const { return LineupManager::Instance()->GetLineup(kind, ix); }

int Loader::GetFormation() const { return LineupManager::Instance()->GetFormation(kind); }

void Loader::InitChainAttack() const { hub().chainAttackManager->InitChainAttack(kind, enemy); }

void Loader::ExitEvent() {
  hub().gameTimeManager->SetDefaultTimeScale();
  leave();
}

void Loader::QuestionExitEvent(const std::string& msg) {
  const Ref<StagePlayController> battle = FactoryManager::Instance()->PlayController;
  if (exitMessage || (battle && battle->isResultPending() && !battle->isResultLate())) return;
  exitMessage = PopupMessage::QUESTION(
      {}, "", Lang::MSG(msg), "", true, [this] { ExitEvent(); }, [this] { exitMessage = nullptr; });
}

void Loader::bindMenu(BattleMenu& menu, const char* question, Action retry, Action autoRetry) {
  const auto atNormalSpeed = [](Action action) {
    return [action = std::move(action)] {
      hub().gameTimeManager->SetDefaultTimeScale();
      action();
    };
  };
  menu.ExitEvent.add([this] { ExitEvent(); });
  menu.QuestionExitEvent.add([this, question] { QuestionExitEvent(question); });
  menu.RetryEvent.add(atNormalSpeed(std::move(retry)));
  if (autoRetry) menu.AutoRetryEvent.add(atNormalSpeed(std::move(autoRetry)));
}

WorldLoader::WorldLoader(int stage_id, int /*stage_now*/)
    : Loader(LineupManager::WORLD), stageDataScript(StageDataScript::GET(stage_id)) {}

void WorldLoader::InitTitleUI(BattleTitle& battleTitle) {
  showSections(battleTitle, stageDataScript ? stageDataScript->Name : "");
}

void WorldLoader::InitMenu(BattleMenu& battleMenu) {
  bindMenu(
      battleMenu, pveQuestion, [] { master().SceneToWorldWithQuestion(); }, [] { master().SceneToWorld(false); });
}

void WorldLoader::CreateFactoryManager(const GameObject& parent) { install<WorldFactoryManager>(parent); }

void WorldLoader::leave() { master().SceneToStageView(); }

void LeagueLoader::InitMenu(BattleMenu& battleMenu) {
  bindMenu(
      battleMenu, isReplay() ? plainQuestion : pvpQuestion, [] { master().SceneToLeagueWithQuestion(); },
      [] { master().SceneToLeague(false); });
}

void LeagueLoader::CreateFactoryManager(const GameObject& parent) { install<LeagueFactoryManager>(parent); }

void LeagueLoader::leave() {
  if (!isReplay()) LineupManager::Instance()->ClearEnemy(LineupManager::ENEMY::LEAGUE);
  master().ToLeagueSelection();
}

void FriendlyLoader::InitMenu(BattleMenu& battleMenu) {
  bindMenu(
      battleMenu, plainQuestion, [] { master().SceneToFriendlyWithQuestion(); },
      [] { master().SceneToFriendly(false); });
}

void FriendlyLoader::CreateFactoryManager(const GameObject& parent) { install<FriendlyFactoryManager>(parent); }

void FriendlyLoader::leave() {
  LineupManager::Instance()->ClearEnemy(LineupManager::ENEMY::FRIENDLY);
  master().ToClanSelection();
}

void SummonLoader::InitTitleUI(BattleTitle& battleTitle) { battleTitle.InitPVETitle(Lang::MSG("SUMMON")); }

void SummonLoader::InitMenu(BattleMenu& battleMenu) {
  bindMenu(
      battleMenu, pveQuestion, [] { master().SceneToSummonWithQuestion(); }, [] { master().SceneToSummon(false); });
}

void SummonLoader::CreateFactoryManager(const GameObject& parent) { install<SummonFactoryManager>(parent); }

void SummonLoader::leave() { master().ToWarIslandSelection(); }

void DefenceLoader::InitTitleUI(BattleTitle& battleTitle) { showRounds(battleTitle, Lang::MSG("DEFENCE")); }

void DefenceLoader::InitMenu(BattleMenu& battleMenu) {
  bindMenu(
      battleMenu, pveQuestion, [] { master().SceneToDefenceWithQuestion(); }, [] { master().SceneToDefence(false); });
}

void DefenceLoader::CreateFactoryManager(const GameObject& parent) { install<DefenceFactoryManager>(parent); }

// Whoever gives up after a round was won still gets the result of the run.
void DefenceLoader::leave() {
  const Ref<DefenceManager> defence = DefenceManager::Instance();
  const Ref<StagePlayController> battle = FactoryManager::Instance()->PlayController;
  const bool isFirstRound = !battle || DefenceManager::calculationRound(battle->wave() + 1) <= defence->startRound;
  if (isFirstRound || battle->isOver) return master().ToWarIslandSelection();
  battle->CheckGameEnd(true, true);
  hub().ResultUIManager->StopAutoRetry();
}

ConquestLoader::ConquestLoader(int conquest_id)
    : Loader(LineupManager::CONQUEST), conquestScript(ConquestScript::GET(conquest_id)) {}

void ConquestLoader::InitTitleUI(BattleTitle& battleTitle) {
  switch (conquestScript ? conquestScript->stage_kind : ConquestScript::None) {
    case ConquestScript::None: return;
    case ConquestScript::CONTROL: return showRounds(battleTitle, Lang::MSG("CONQUEST"));
    case ConquestScript::NAMED: return battleTitle.InitPVETitle(Lang::MSG("CONQUEST"));
    default: return showSections(battleTitle, conquestScript->name);
  }
}

void ConquestLoader::InitMenu(BattleMenu& battleMenu) {
  const auto again = [] {
    const bool isTimeLeft = ConquestGameManager::Instance()->LimitTime() > 0;
    isTimeLeft ? master().SceneToConquest() : master().SceneToConquestMain();
  };
  bindMenu(battleMenu, pveQuestion, again, {});
}

void ConquestLoader::CreateFactoryManager(const GameObject& parent) {
  switch (conquestScript ? conquestScript->stage_kind : ConquestScript::None) {
    case ConquestScript::None: return;
    case ConquestScript::CONTROL: return install<ConquestDefenceFactoryManager>(parent);
    case ConquestScript::NAMED: return install<ConquestSummonFactoryManager>(parent);
    default: return install<ConquestStageFactoryManager>(parent);
  }
}

void ConquestLoader::leave() { master().SceneToConquestMain(); }

}  // namespace BattleLoader
