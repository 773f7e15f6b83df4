// What the battle screen needs to know of each battle mode: who fights, what the title bar says, how the parts of the
// battle are connected, and where the player goes after leaving.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "battle/loading/battle_mode.h"
#include "battle/loading/scene_type.h"
#include "core/base/game_object.h"
#include "data/player/lineup_manager.h"

class BattleMenu;
class BattleTitle;
class FactoryManager;
class PopupMessage;

namespace BattleLoader {

class Loader {
 public:
  virtual ~Loader() = default;

  engine::SharedRef<HeroData> GetLineup(int ix) const;  // nullptr for an empty slot
  int GetFormation() const;
  virtual void InitTitleUI(BattleTitle& battleTitle) = 0;
  virtual void InitMenu(BattleMenu& battleMenu) = 0;
  virtual void CreateFactoryManager(const GameObject& parent) = 0;
  void InitChainAttack() const;
  void ExitEvent();

  // Title of a run of repeated battles, for the power-saving screen: "[World] The Margin". Empty for a mode whose
  // battles don't repeat.
  virtual std::string titleOfRun(int /*wins*/, int /*defeats*/) const { return ""; }

  // Asks whether to leave; `msg` is the key of the question's text. Does nothing while the question is open or the
  // result is about to appear.
  void QuestionExitEvent(const std::string& msg);
  engine::Ref<PopupMessage> exitMessage;

 protected:
  explicit Loader(LineupManager::KIND lineup, LineupManager::ENEMY opponent = LineupManager::ENEMY::MAX)
      : kind(lineup), enemy(opponent) {}

  static constexpr const char* pveQuestion = "BATTLE_PVE_END_QUESTION";
  static constexpr const char* pvpQuestion = "BATTLE_PVP_END_QUESTION";  // warns that leaving counts as a defeat
  static constexpr const char* plainQuestion = "EndBattleQuestion";

  using Action = std::function<void()>;
  void bindMenu(BattleMenu& menu, const char* question, Action retry, Action autoRetry);
  static void install(const GameObject& parent, std::unique_ptr<FactoryManager> factory);
  static void showSections(BattleTitle& title, const std::string& name);
  static std::string titled(const char* mode, const std::string& subject);
  virtual void leave() = 0;

 private:
  const LineupManager::KIND kind;
  const LineupManager::ENEMY enemy;
};

// Registers a battle mode, so that GameMaster finds it. Each mode has an entry beside its loader:
//   const Entry entry(GameMaster::LEAGUE, describe, make<LeagueLoader>);
class Entry {
 public:
  using MakeLoader = std::unique_ptr<Loader> (*)();

  Entry(SceneTypes::SceneType scene, BattleMode (*itsMode)(), MakeLoader itsLoader);
  Entry(const Entry&) = delete;
  static const Entry* of(SceneTypes::SceneType scene);  // nullptr for the lobby

  BattleMode (*const describe)();  // describes the battle that is about to begin
  const MakeLoader makeLoader;
};

template <class Made>
std::unique_ptr<Loader> make() {
  return std::make_unique<Made>();
}

}  // namespace BattleLoader
