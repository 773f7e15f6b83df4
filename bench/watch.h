// Checks a battle while it is fought, without changing it. It finds what can't be right in any battle: a unit stands
// still though it could fight, leaves the picture, or acts though it has fallen, or the statistics differ from the
// damage of the hits.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <string>
#include <utility>
#include <vector>

#include "battle/ai/battle_target_manager.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/chain/chain_attack_manager.h"
#include "battle/commands/command_manager.h"
#include "battle/commands/command_name.h"
#include "battle/commands/helper_command.h"
#include "battle/commands/life_commands.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/actor_node.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/game_time_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/hit_event.h"
#include "battle/units/stage_animation_handler.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/number.h"
#include "engine/scene/clock.h"
#include "engine/view/camera.h"

namespace bench {

class Watch {
 public:
  enum Kind { Idler, Miscount, Deed, Unseen };
  struct Finding {
    Kind kind;
    int frame;  // of the battle log
    std::string text;
  };
  std::vector<Finding> findings;

  // To be called at the end of each frame.
  void look() {
    CommandManager& bus = *CommandManager::Instance();
    for (std::string next; bus.hasTarget(next = std::to_string(units.size()));) meet(bus.getTarget(next));

    const bool isFight = isFighting();
    const double now = engine::gameClock().gameTime;
    for (Seen& each : units) {
      const StageAIHandler* ai = StageAIHandler::of(each.unit);
      if (!ai || hasMoved(each, *ai) || !isFight || !couldFight(*ai)) each.lastMove = now;
      const bool wasIdle = std::exchange(each.isIdle, now - each.lastMove > longestRest);
      if (each.isIdle && !wasIdle) tell(Idler, each, "stands still", bus.getNowFrameCount());
    }
    lookAtPicture(isFight);
  }

  // Checks the whole battle log, once the battle is over.
  void read(std::string_view log) {
    int end = 0;
    for (const std::string_view line : HelperCommand::linesOf(log)) {
      const std::optional<CommandPacket> packet = HelperCommand::buildCommandPacket(line);
      if (!packet || packet->kind != Command::GAME_PLAY) continue;
      read(*packet);
      end = packet->frameCount;
    }
    for (const Seen& each : units)
      if (each.statistics) compareStatistics(each, end);
  }

 private:
  static constexpr double longestRest = 5;  // seconds
  // Seconds that the camera may take to reach a unit that enters from outside, or revives at the far end of an arena.
  static constexpr double longestAbsence = 1.2;
  static constexpr int longestFlight =
      CommandManager::COMMAND_FRAMERATE;  // of a projectile, in frames of the battle log
  static constexpr float leastStep = 0.1f;
  static constexpr double floatError = 1e-6;  // relative error of a large sum

  enum Life { Alive, Fallen, Rising };
  struct Seen {
    GameObject unit;
    std::string name;
    bool isObject = false;
    std::size_t owner = 0;  // number of the unit to which its damage is credited
    std::shared_ptr<StageUnitStatus::DamageStat> statistics;

    engine::Vec3 place{0};
    bool isStriking = false, isIdle = false;
    double lastMove = 0;  // time of the last move or strike, or of the last reason to stand still
    double lastSeen = 0;
    bool isUnseen = false;

    // These are read from the battle log.
    Life life = Alive;
    int fellAt = 0;               // frame
    double given = 0, taken = 0;  // damage

    void fall(Life next, int frame) {
      if (std::exchange(life, next) == Alive) fellAt = frame;
    }
  };

  void tell(Kind kind, const Seen& who, const std::string& what, int frame) {
    findings.push_back({kind, frame, who.name + " " + what});
  }

  Seen* find(std::string_view name) {
    const std::optional<int> number = engine::parseInt(name);
    return number && *number >= 0 && *number < std::ssize(units) ? &units[std::size_t(*number)] : nullptr;
  }

  void meet(const GameObject& unit) {
    const double now = engine::gameClock().gameTime;
    Seen seen{.unit = unit, .owner = units.size(), .place = unit->position(), .lastMove = now, .lastSeen = now};
    if (const StageAIHandler* ai = StageAIHandler::of(unit); ai && ai->unit) {
      seen.name = engine::format("{0} {1} ({2})", ai->IsBlueTeam() ? "blue" : "red", units.size(), ai->unit->prefab);
      seen.isObject = Unit::isObject(ai->unit->kind);
      seen.statistics = ai->status->dmgStat;
      if (const Seen* owner = find(CommandName::of(ai->summonOwner))) seen.owner = std::size_t(owner - units.data());
    }
    units.push_back(std::move(seen));
  }

  // ---- Standing still

  // Whether the battle is on: not on the way to the next section, nor in a cut-scene.
  static bool isFighting() {
    const auto play = battle::play();
    const auto hub = battle::hub();
    return play && hub->gameTimeManager->IsBattleStart() && !play->isOver && !play->isPlayingSection &&
           !play->CheckPlaySection() && !hub->chainAttackManager->isPlayingChainAttack;
  }

  static bool hasMoved(Seen& seen, const StageAIHandler& ai) {
    const ActorState state = ai.aniHandler->GetNowState();
    const bool isStriking = state >= ActorState::SKILL0 && state <= ActorState::SKILL_SELECT;
    const bool wasStriking = std::exchange(seen.isStriking, isStriking);
    if (isStriking == wasStriking && engine::distance(seen.place, seen.unit->position()) < leastStep) return false;
    seen.place = seen.unit->position();
    return true;
  }

  // Whether the unit is free to act, and there is an enemy that it can reach.
  static bool couldFight(const StageAIHandler& ai) {
    const StageAnimationHandler& ani = *ai.aniHandler;
    const bool takesPart = ai.object().activeInTree() && ai.isStart() && !ai.isEnd() && !ai.status->isEnd() &&
                           !ai.isLineOut && !ai.isSuperMonsterPart;
    const bool attacks = ai.pattern && ai.pattern->action == PatternScript::ACTION::NORMAL_ATTACK;
    if (!takesPart || !attacks || ani.isDebuffAttack() || ani.IsPlayKnock()) return false;

    const bool canWalk = !ani.isDebuffMove() && ai.unit->hero_move_speed > 0;
    Units enemies;
    battle::targets()->getAllNormalTargets(ai.object(), enemies);
    return std::ranges::any_of(enemies, [&](const GameObject& enemy) {
      return canWalk || ani.GetDistance(*StageAnimationHandler::of(enemy)) <= ai.unit->GetAttackRange();
    });
  }

  // ---- Out of the picture

  void lookAtPicture(bool isFight) {
    const auto hub = battle::hub();
    const auto rig = hub ? battle::camera() : nullptr;
    const double now = engine::gameClock().gameTime;
    const bool follows = isFight && rig && rig->cameraMode == CameraManager::CAMERA_MODE_GAME && !rig->isCameraAni &&
                         !rig->cameraNotUpdate;
    Units shown;
    if (follows) battle::units()->getAllInCameraOut(shown);
    for (Seen& each : units) {
      const bool isOut = std::ranges::count(shown, each.unit) > 0 && !isWhole(*rig, *each.unit);
      if (!isOut) each.lastSeen = now;
      const bool wasUnseen = std::exchange(each.isUnseen, now - each.lastSeen > longestAbsence);
      if (each.isUnseen && !wasUnseen)
        tell(Unseen, each, "is out of the picture", CommandManager::Instance()->getNowFrameCount());
    }
  }

  static bool isWhole(const CameraManager& rig, const engine::SceneObject& unit) {
    const engine::Vec3 up(0, ActorNode::headHeightOf(unit), 0);
    const engine::Vec2 picture = engine::Camera::pictureSize();
    return std::ranges::all_of(std::array{unit.position(), unit.position() + up}, [&](engine::Vec3 point) {
      const engine::Vec3 seen = rig.mainCamera->toScreen(point);
      return seen.x > 0 && seen.x < picture.x && seen.y > 0 && seen.y < picture.y;
    });
  }

  // ---- Checking the battle log

  void read(const CommandPacket& packet) {
    Seen* const unit = find(packet.target);
    Seen* const other = packet.parameter.empty() ? nullptr : find(packet.parameter.front());
    const auto doubt = [&](const Seen* who, const std::string& deed) {
      if (who && who->life != Alive) tell(Deed, *who, "has fallen and " + deed, packet.frameCount);
    };
    switch (packet.command) {
      case Command::commandPlaySkill0:
      case Command::commandPlaySkill1:
      case Command::commandPlaySkill2:
      case Command::commandPlaySkill3:
      case Command::commandPlaySkill4:
      case Command::commandPlaySkillHard: return doubt(unit, "strikes");
      case Command::commandMoveTarget:
      case Command::commandPlayTurn:
      case Command::commandManualMove:
      case Command::commandChargeAttack: return doubt(unit, "walks");
      case Command::commandPlayChainAttack:
        for (const std::size_t fighter : {0, 4, 8}) doubt(find(packet.parameter.at(fighter)), "joins a chain attack");
        return;
      case Command::commandAddActiveBuff:
        // Projectiles that were thrown before the fall still arrive, with their buffs.
        if (other && packet.frameCount - other->fellAt > longestFlight)
          doubt(other, "gives the buff " + packet.parameter.at(1));
        return;
      case Command::commandDoDamageEvent:
        if (other && unit) count(packet.as<HitEvent>().damage, *other, *unit);
        return;
      case Command::commandCheckDie:
        if (unit) unit->fall(Fallen, packet.frameCount);
        return;
      case Command::commandRevival:
        if (other != unit) doubt(other, "raises a mate");
        if (unit) unit->fall(Rising, packet.frameCount);
        return;
      case Command::commandUpdateStat:
        if (!unit || packet.as<commands::Stat>().which != StageUnitStatus::HEAL_POINT) return;
        if (unit->life == Fallen) doubt(unit, "is healed");
        unit->life = Alive;
        return;
      default: return;
    }
  }

  void count(int damage, const Seen& attacker, Seen& victim) {
    units[attacker.owner].given += damage;
    victim.taken += damage;
  }

  void compareStatistics(const Seen& each, int end) {
    const auto compare = [&](const char* what, double told, double hits) {
      if (std::abs(told - hits) > hits * floatError)
        tell(Miscount, each, engine::format("{0} {1} by its statistics, {2} by the hits", what, told, hits), end);
    };
    const StageUnitStatus::DamageStat& own = *each.statistics;
    compare("gave", double(own.commonGiveDamage) + double(own.skillGiveDamage), each.given);
    // The hit that breaks an object isn't counted in the object's statistics.
    if (!each.isObject) compare("took", double(own.commonGetDamage) + double(own.skillGetDamage), each.taken);
  }

  std::vector<Seen> units;  // by their number in the battle log
};

}  // namespace bench
