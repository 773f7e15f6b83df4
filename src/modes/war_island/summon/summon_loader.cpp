#include "modes/war_island/summon/summon_loader.h"

#include "app/game_master.h"
#include "battle/hud/battle_title.h"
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

const Entry entry(GameMaster::WARISLAND_SUMMON, describe, make<SummonLoader>);

}  // namespace

void SummonLoader::InitTitleUI(BattleTitle& battleTitle) { battleTitle.InitPVETitle(Lang::MSG("SUMMON")); }

void SummonLoader::InitMenu(BattleMenu& battleMenu) {
  bindMenu(
      battleMenu, pveQuestion, [] { master().SceneToSummonWithQuestion(); }, [] { master().SceneToSummon(false); });
}

void SummonLoader::CreateFactoryManager(const GameObject& parent) {
  install(parent, std::make_unique<SummonFactoryManager>());
}

std::string SummonLoader::titleOfRun(int, int) const {
  return titled("SUMMON", ResultUIData::summonedBoss(float(UserRecord::Instance()->GetSummonCoreHP())));
}

void SummonLoader::leave() { master().ToWarIslandSelection(); }

}  // namespace BattleLoader
