#include "battle/loading/battle_loader.h"

#include <map>

#include "battle/chain/chain_attack_manager.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/game_time_manager.h"
#include "battle/hud/battle_menu.h"
#include "battle/hud/battle_title.h"
#include "battle/loading/factory_manager.h"
#include "battle/terrain/environment_manager.h"
#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "core/ui/prefer_no.h"
#include "engine/base/format.h"

using namespace engine;
using battle::hub;

namespace BattleLoader {

SharedRef<HeroData> Loader::GetLineup(int ix) const { return LineupManager::Instance()->GetLineup(kind, ix); }

int Loader::GetFormation() const { return LineupManager::Instance()->GetFormation(kind); }

void Loader::InitChainAttack() const { hub()->chainAttackManager->InitChainAttack(kind, enemy); }

void Loader::ExitEvent() {
  hub()->gameTimeManager->SetDefaultTimeScale();
  leave();
}

void Loader::QuestionExitEvent(const std::string& msg) {
  const Ref<StagePlayController> battle = battle::play();
  if (exitMessage || (battle && battle->isResultPending())) return;
  exitMessage = preferNo(PopupMessage::QUESTION(
      {}, "", Lang::MSG(msg), "", true, [this] { ExitEvent(); }, [this] { exitMessage = nullptr; }));
}

void Loader::bindMenu(BattleMenu& menu, const char* question, Action retry, Action autoRetry) {
  const auto atNormalSpeed = [](Action action) {
    return [action = std::move(action)] {
      hub()->gameTimeManager->SetDefaultTimeScale();
      action();
    };
  };
  menu.ExitEvent.add([this] { ExitEvent(); });
  menu.QuestionExitEvent.add([this, question] { QuestionExitEvent(question); });
  menu.RetryEvent.add(atNormalSpeed(std::move(retry)));
  if (autoRetry) menu.AutoRetryEvent.add(atNormalSpeed(std::move(autoRetry)));
}

// Installs the factory before its Init, because code that Init calls needs it.
void Loader::install(const GameObject& parent, std::unique_ptr<FactoryManager> factory) {
  FactoryManager& made = *factory;
  FactoryManager::SetFactorMananger(std::move(factory));
  made.Init(parent);
}

void Loader::showSections(BattleTitle& title, const std::string& name) {
  title.InitPVETitle(name);
  title.InitEnviromentEffect(hub()->enviromentmanager->GetEnvKind());
  title.InitSectionEvent.add(&title, &BattleTitle::InitSectionImage);
  title.UpdateSectionUIEvent.add(&title, &BattleTitle::UpdateWaveCount);
}

std::string Loader::titled(const char* mode, const std::string& subject) {
  return format("[{0}] {1}", Lang::MSG(mode), subject);
}

namespace {

std::map<SceneTypes::SceneType, const Entry*>& entries() {
  static std::map<SceneTypes::SceneType, const Entry*> known;
  return known;
}

}  // namespace

Entry::Entry(SceneTypes::SceneType scene, BattleMode (*itsMode)(), MakeLoader itsLoader)
    : describe(itsMode), makeLoader(itsLoader) {
  entries()[scene] = this;
}

const Entry* Entry::of(SceneTypes::SceneType scene) {
  const auto found = entries().find(scene);
  return found == entries().end() ? nullptr : found->second;
}

}  // namespace BattleLoader
