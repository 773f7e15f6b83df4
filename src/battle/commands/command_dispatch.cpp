// Passes each command to its handler.
#include "app/game_master.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/chain/chain_attack_manager.h"
#include "battle/commands/battle_commands.h"
#include "battle/commands/buff_commands.h"
#include "battle/commands/command_manager.h"
#include "battle/commands/life_commands.h"
#include "battle/commands/movement_commands.h"
#include "battle/commands/skill_commands.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/loading/map_setting_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "engine/scene/scene_object.h"
#include "modes/war_island/defence/defence_manager.h"

using namespace engine;

namespace {

void changeHost() {
  Units all;
  battle::units()->getAll(true, all);
  for (const GameObject& unit : all) {
    unit->get<StageAnimationHandler>()->resetAI();
    unit->get<StageAIHandler>()->reset();
  }
}

}  // namespace

void CommandManager::doSend(const GameObject& go, Command::Type command, const CommandParameters& p) {
  // Calls a component of the target. A target that is gone gets no more commands.
  const auto unit = [&]<class Class, class Values>(void (Class::*operation)(const Values&)) {
    if (const Ref<Class> part = go ? go->get<Class>() : nullptr) (*part.*operation)(p);
  };
  // Calls one of the battle's managers, whatever the target.
  const auto inBattle = [&](const auto& part, auto operation) {
    if (part) (*part.*operation)(p);
  };
  using Actions = StageAnimationHandler;
  using BuffHandler = StageBuffHandler;

  switch (command) {
    using enum Command::Type;
    case commandPlaySkill0: return unit(&Actions::commandPlaySkill0);
    case commandPlaySkill1: return unit(&Actions::commandPlaySkill1);
    case commandPlaySkill2: return unit(&Actions::commandPlaySkill2);
    case commandPlaySkill3: return unit(&Actions::commandPlaySkill3);
    case commandPlaySkill4: return unit(&Actions::commandPlaySkill4);
    case commandPlaySkillHard: return unit(&Actions::commandPlaySkillHard);
    case commandMoveTarget: return unit(&StageAIHandler::commandMoveTarget);
    case commandPlayTurn: return unit(&StageAIHandler::commandPlayTurn);
    case commandManualMove: return unit(&StageAIHandler::commandManualMove);
    case commandSetLocalPosition: return unit(&Actions::commandSetLocalPosition);
    case commandChangePosition: return unit(&BuffHandler::commandChangePosition);
    case commandChargeAttack: return unit(&Actions::commandChargeAttack);
    case commandPlayPush: return unit(&Actions::commandPlayPush);
    case commandPlayKnockBack: return unit(&Actions::commandPlayKnockBack);
    case commandPlayKnockDown: return unit(&Actions::commandPlayKnockDown);
    case commandDoDamageEvent: return unit(&Actions::commandDoDamageEvent);
    case commandUpdateStat: return unit(&StageUnitStatus::commandUpdateStat);
    case commandCheckDie: return unit(&Actions::commandCheckDie);
    case commandRevival: return unit(&Actions::commandRevival);
    case commandFadeoutMob: return unit(&Actions::commandFadeoutMob);
    case commandAddActiveBuff: return unit(&BuffHandler::commandAddActiveBuff);
    case commandAddPassiveBuff: return unit(&BuffHandler::commandAddPassiveBuff);
    case commandRemoveActiveBuff: return unit(&BuffHandler::commandRemoveActiveBuff);
    case commandRemovePassiveBuff: return unit(&BuffHandler::commandRemovePassiveBuff);
    case commandChangeHero: return inBattle(battle::heroes(), &StageHeroManager::commandChangeHero);
    case commandPlayHeroScene: return inBattle(battle::play(), &StagePlayController::commandPlayHeroScene);
    case commandOpenSupplyBox: return inBattle(battle::play(), &StagePlayController::commandOpenSupplyBox);
    case commandBlueInfo: return inBattle(battle::mapSetting(), &MapSettingManager::commandBlueInfo);
    case commandRedInfo: return inBattle(battle::mapSetting(), &MapSettingManager::commandRedInfo);
    case commandLeagueInfo: return inBattle(battle::mapSetting(), &MapSettingManager::commandLeagueInfo);
    case commandPlayChainAttack: return battle::hub()->chainAttackManager->commandPlayChainAttack(p);
    case commandDefenceBuff: return DefenceManager::Instance()->commandDefenceBuff(p);
    case commandStartDirection: return GameMaster::Instance()->commandStartDirection();
    case commandChangeHost: return changeHost();
    case commandDefenceRound:
    case commandUnitID:
    case commandCRC: return;  // only logged
  }
}
