// Connects friendly battles to the battle screen: title, menu, factory and the way back.
#include "app/game_master.h"
#include "battle/loading/battle_loader.h"
#include "core/tables/lang.h"
#include "engine/base/format.h"
#include "modes/campaign/friendly/friendly_battle.h"

namespace BattleLoader {

namespace {

GameMaster& master() { return *GameMaster::Instance(); }

class FriendlyLoader : public Loader {
 public:
  FriendlyLoader() : Loader(LineupManager::FRIENDLY, LineupManager::ENEMY::FRIENDLY) {}

  void InitTitleUI(BattleTitle&) override {}  // commandLeagueInfo sets the players' names later
  void InitMenu(BattleMenu& battleMenu) override {
    bindMenu(
        battleMenu, plainQuestion, [] { master().SceneToFriendlyWithQuestion(); },
        [] { master().SceneToFriendly(false); });
  }
  void CreateFactoryManager(const GameObject& parent) override {
    install(parent, std::make_unique<FriendlyFactoryManager>());
  }
  std::string titleOfRun(int wins, int defeats) const override {
    return titled("FRIENDLY", engine::format("{0}{1} {2}{3}", wins, Lang::MSG("Win"), defeats, Lang::MSG("Lose")));
  }

 private:
  void leave() override {
    LineupManager::Instance()->ClearEnemy(LineupManager::ENEMY::FRIENDLY);
    master().ToClanSelection();
  }
};

const Entry entry(GameMaster::FRIENDLY, [] { return BattleMode{.isDuel = true}; }, make<FriendlyLoader>);

}  // namespace

}  // namespace BattleLoader
