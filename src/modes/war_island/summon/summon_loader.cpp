// Connects the war island's raid to the battle screen: title, menu, factory and the way back.
#include "app/game_master.h"
#include "battle/hud/battle_title.h"
#include "battle/loading/battle_loader.h"
#include "core/tables/lang.h"
#include "data/player/user_record.h"
#include "modes/war_island/summon/summon_factory_manager.h"
#include "rewards/result/result_ui_data.h"

namespace BattleLoader {

namespace {

GameMaster& master() { return *GameMaster::Instance(); }

BattleMode describe() {
  const UserRecord& record = *UserRecord::Instance();
  return {.comesInWaves = true,
          .isRaid = true,
          .bossHP = record.SummonHP,
          .raidedBoss = record.SummonID,
          .raidRank = record.SummonRank};
}

class SummonLoader : public Loader {
 public:
  SummonLoader() : Loader(LineupManager::SUMMON) {}

  void InitTitleUI(BattleTitle& battleTitle) override { battleTitle.InitPVETitle(Lang::MSG("SUMMON")); }
  void InitMenu(BattleMenu& battleMenu) override {
    bindMenu(
        battleMenu, pveQuestion, [] { master().SceneToSummonWithQuestion(); }, [] { master().SceneToSummon(false); });
  }
  void CreateFactoryManager(const GameObject& parent) override {
    install(parent, std::make_unique<SummonFactoryManager>());
  }
  std::string titleOfRun(int, int) const override {
    return titled("SUMMON", ResultUIData::summonedBoss(float(UserRecord::Instance()->GetSummonCoreHP())));
  }

 private:
  void leave() override { master().ToWarIslandSelection(); }
};

const Entry entry(GameMaster::WARISLAND_SUMMON, describe, make<SummonLoader>);

}  // namespace

}  // namespace BattleLoader
