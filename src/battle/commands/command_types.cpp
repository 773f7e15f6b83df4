#include "battle/commands/command_types.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

#include "app/game_master.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/chain/chain_attack_manager.h"
#include "battle/commands/command_name.h"
#include "battle/commands/helper_command.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/loading/factory_manager.h"
#include "battle/loading/map_setting_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "engine/base/number.h"
#include "engine/scene/scene_object.h"
#include "modes/war_island/defence/defence_manager.h"

using namespace engine;

namespace {

constexpr float largestFloat = 100000;  // far beyond every battlefield, distance and duration

template <class Class>
Class classOf(void (Class::*)(const CommandParameters&));

// The handler is a component of the command's target. One that has gone meanwhile takes no more commands.
template <auto operation>
void callUnit(const GameObject& target, const CommandParameters& p) {
  using Class = decltype(classOf(operation));
  if (const Ref<Class> part = target ? target->get<Class>() : nullptr) (part.get()->*operation)(p);
}

// The handler is one of the battle's managers, whatever the target.
template <auto link, auto operation>
void callManager(const GameObject&, const CommandParameters& p) {
  const FactoryManager* battle = FactoryManager::Instance();
  if (battle && battle->*link) ((battle->*link).get()->*operation)(p);
}

void changeHost(const GameObject&, const CommandParameters&) {
  Units all;
  FactoryManager::Instance()->ResourceManager->unitController->getAll(true, all);
  for (const GameObject& unit : all) {
    unit->get<StageAnimationHandler>()->resetAI();
    unit->get<StageAIHandler>()->reset();
  }
}

void startDirection(const GameObject&, const CommandParameters&) { GameMaster::Instance()->commandStartDirection(); }

void playChainAttack(const GameObject&, const CommandParameters& p) {
  FactoryManager::Instance()->ResourceManager->chainAttackManager->commandPlayChainAttack(p);
}

void defenceBuff(const GameObject&, const CommandParameters& p) { DefenceManager::Instance()->commandDefenceBuff(p); }

template <auto operation>
constexpr CommandType::Handler ofUnit{callUnit<operation>, true};
template <auto link, auto operation>
constexpr CommandType::Handler ofBattle{callManager<link, operation>, false};

using Actions = StageAnimationHandler;
using Buffs = StageBuffHandler;
using enum Command::Type;
constexpr auto heroes = &FactoryManager::HeroManager;
constexpr auto play = &FactoryManager::PlayController;
constexpr auto setUp = &FactoryManager::SettingManager;

constexpr CommandType types[] = {
    // The caster's position, its target, and a roll for a normal attack.
    {commandPlaySkill0, "fff u i", ofUnit<&Actions::commandPlaySkill0>},
    {commandPlaySkill1, "fff u i", ofUnit<&Actions::commandPlaySkill1>},
    {commandPlaySkill2, "fff u i", ofUnit<&Actions::commandPlaySkill2>},
    {commandPlaySkill3, "fff u", ofUnit<&Actions::commandPlaySkill3>},
    {commandPlaySkill4, "fff u", ofUnit<&Actions::commandPlaySkill4>},
    {commandPlaySkillHard, "fff u", ofUnit<&Actions::commandPlaySkillHard>},
    // Three attackers and their target with their positions; a roll, the player's setting, forced.
    {commandPlayChainAttack, "ufff ufff ufff ufff i i b", {playChainAttack, false}},

    {commandMoveTarget, "f fff fff", ofUnit<&StageAIHandler::commandMoveTarget>},  // speed, to, from
    {commandPlayTurn, "i", ofUnit<&StageAIHandler::commandPlayTurn>},              // degrees
    {commandManualMove, "fff fff f", ofUnit<&StageAIHandler::commandManualMove>},  // from, direction, length
    {commandSetLocalPosition, "fff", ofUnit<&Actions::commandSetLocalPosition>},
    {commandChangePosition, "u", ofUnit<&Buffs::commandChangePosition>},
    // Duration, direction, from; hits on the way, stops at a collision, pulls.
    {commandChargeAttack, "f fff fff iii", ofUnit<&Actions::commandChargeAttack>},
    {commandPlayPush, "fff f", ofUnit<&Actions::commandPlayPush>},  // direction, distance
    // The attacker, the victim's position, where the blow comes from, distance.
    {commandPlayKnockBack, "u fff fff f", ofUnit<&Actions::commandPlayKnockBack>},
    {commandPlayKnockDown, "u fff fff f", ofUnit<&Actions::commandPlayKnockDown>},

    // The attacker, damage; critical, which statistics, secondary, knocked down, chain attack.
    {commandDoDamageEvent, "u i iiiii", ofUnit<&Actions::commandDoDamageEvent>},
    {commandUpdateStat, "i i", ofUnit<&StageUnitStatus::commandUpdateStat>},  // which, amount
    {commandCheckDie, "u", ofUnit<&Actions::commandCheckDie>},                // the killer
    {commandRevival, "u b f", ofUnit<&Actions::commandRevival>},              // by whom, a supporter, percent
    {commandFadeoutMob, "", ofUnit<&Actions::commandFadeoutMob>},

    // The caster, the buff, and how it is added; for a removal the place in the unit's list.
    {commandAddActiveBuff, "u i bbb", ofUnit<&Buffs::commandAddActiveBuff>},
    {commandAddPassiveBuff, "u i b iii", ofUnit<&Buffs::commandAddPassiveBuff>},
    {commandRemoveActiveBuff, "i", ofUnit<&Buffs::commandRemoveActiveBuff>},
    {commandRemovePassiveBuff, "i", ofUnit<&Buffs::commandRemovePassiveBuff>},

    {commandChangeHero, "u i fff", ofBattle<heroes, &StageHeroManager::commandChangeHero>},   // who, comes in, where
    {commandPlayHeroScene, "i", ofBattle<play, &StagePlayController::commandPlayHeroScene>},  // the outcome
    {commandOpenSupplyBox, "u", ofBattle<play, &StagePlayController::commandOpenSupplyBox>},
    {commandDefenceBuff, "i i", {defenceBuff, false}},  // the card, points left
    {commandDefenceRound, "i"},                         // the round that has ended
    {commandChangeHost, "", {changeHost, false}},
    {commandUnitID, "iiii"},  // unit id, rank, tech, team

    {commandBlueInfo, "*", ofBattle<setUp, &MapSettingManager::commandBlueInfo>, Command::HERO_INFO},
    {commandRedInfo, "*", ofBattle<setUp, &MapSettingManager::commandRedInfo>, Command::HERO_INFO},
    {commandLeagueInfo, "n n", ofBattle<setUp, &MapSettingManager::commandLeagueInfo>, Command::HERO_INFO},
    {commandCRC, "*", {}, Command::HERO_INFO},
    {commandStartDirection, "", {startDirection, false}, Command::START_DIRECTION},
};

constexpr auto byNumber = [] {
  std::array<const CommandType*, commandCRC + 1> table{};
  for (const CommandType& type : types) table[std::size_t(type.number)] = &type;
  return table;
}();

bool addChecked(CommandParameters& p, CommandType::Shape shape, const std::string& text) {
  const auto addIf = [&p](bool isValid, const auto& value) {
    if (isValid) p.add(value);
    return isValid;
  };
  const std::optional<int> whole = parseInt(text);
  const std::optional<float> real = parseFloat(text);
  switch (shape) {
    case CommandType::Unit: return addIf(whole || text == CommandName::nobody, text);
    case CommandType::Int: return addIf(whole.has_value(), whole.value_or(0));
    case CommandType::Float: return addIf(real && std::abs(*real) <= largestFloat, real.value_or(0));
    case CommandType::Bool: return addIf(text == "True" || text == "False", text == "True");
    default: return addIf(true, text);
  }
}

std::string joined(std::span<const std::string> texts) {
  std::string all = texts.front();
  for (const std::string& text : texts.subspan(1)) all += "," + text;
  return all;
}

}  // namespace

const CommandType* CommandType::of(int number) {
  return number >= 0 && number < int(byNumber.size()) ? byNumber[std::size_t(number)] : nullptr;
}

CommandType::Shape CommandType::shapeOf(int parameter) const {
  for (const char letter : shape)
    if (letter != ' ' && parameter-- == 0) return Shape(letter);
  return Rest;
}

std::optional<CommandParameters> CommandType::read(const CommandPacket& packet) const {
  const std::vector<std::string>& texts = packet.parameter;
  if (shape == "*") return texts.empty() ? CommandParameters() : CommandParameters(joined(texts));
  if (std::ssize(texts) != std::ssize(shape) - std::ranges::count(shape, ' ')) return std::nullopt;

  CommandParameters p;
  for (const std::string& text : texts)
    if (!addChecked(p, shapeOf(p.size()), text)) return std::nullopt;
  return p;
}
