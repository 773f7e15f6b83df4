#include "battle/commands/command_types.h"

#include <array>
#include <cmath>
#include <concepts>
#include <span>
#include <tuple>
#include <type_traits>

#include "app/game_master.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/chain/chain_attack_manager.h"
#include "battle/commands/battle_commands.h"
#include "battle/commands/buff_commands.h"
#include "battle/commands/command_name.h"
#include "battle/commands/helper_command.h"
#include "battle/commands/life_commands.h"
#include "battle/commands/movement_commands.h"
#include "battle/commands/skill_commands.h"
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

template <class Class, class Values>
Class classOf(void (Class::*)(const Values&));
template <class Class, class Values>
Values valuesOf(void (Class::*)(const Values&));

template <auto operation>
using ValuesFor = decltype(valuesOf(operation));
template <class Values>
constexpr bool isList = std::same_as<Values, CommandParameters>;  // of any length, and so no record

template <auto operation>
void call(decltype(classOf(operation))& part, const CommandParameters& p) {
  if constexpr (isList<ValuesFor<operation>>)
    (part.*operation)(p);
  else
    (part.*operation)(p.as<ValuesFor<operation>>());
}

// The handler is a component of the command's target. One that has gone meanwhile takes no more commands.
template <auto operation>
void callUnit(const GameObject& target, const CommandParameters& p) {
  using Class = decltype(classOf(operation));
  if (const Ref<Class> part = target ? target->get<Class>() : nullptr) call<operation>(*part, p);
}

// The handler is one of the battle's managers, whatever the target.
template <auto link, auto operation>
void callManager(const GameObject&, const CommandParameters& p) {
  const Ref<FactoryManager> battle = FactoryManager::Instance();
  if (battle && (*battle).*link) call<operation>(*((*battle).*link), p);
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
  FactoryManager::Instance()->ResourceManager->chainAttackManager->commandPlayChainAttack(
      p.as<commands::ChainAttack>());
}

void defenceBuff(const GameObject&, const CommandParameters& p) {
  DefenceManager::Instance()->commandDefenceBuff(p.as<commands::DefenceCard>());
}

// ---- The form of a line follows from the record.

struct Letters {
  std::array<char, CommandParameters::capacity> letters{};
  std::size_t count = 0;

  constexpr operator std::string_view() const { return {letters.data(), count}; }
};

template <class T>
constexpr bool isUnit = std::same_as<T, GameObject>;
template <int nobody>
constexpr bool isUnit<commands::UnitOr<nobody>> = true;

template <class Value>
constexpr void spell(Letters& shape);
template <class... Fields>
constexpr void spellEach(std::type_identity<std::tuple<Fields&...>>, Letters& shape) {
  (spell<Fields>(shape), ...);
}

template <class Value>
constexpr void spell(Letters& shape) {
  const auto add = [&shape](CommandType::Shape letter) { shape.letters[shape.count++] = letter; };
  if constexpr (isUnit<Value>)
    add(CommandType::Unit);
  else if constexpr (std::same_as<Value, int> || std::same_as<Value, commands::Digit>)
    add(CommandType::Int);
  else if constexpr (std::same_as<Value, float>)
    add(CommandType::Float);
  else if constexpr (std::same_as<Value, Vec3>)
    for (int axis = 0; axis < 3; ++axis) add(CommandType::Float);
  else if constexpr (std::same_as<Value, bool>)
    add(CommandType::Bool);
  else if constexpr (std::same_as<Value, std::string>)
    add(CommandType::Name);
  else
    spellEach(std::type_identity<decltype(commands::fieldsOf(std::declval<Value&>()))>(), shape);
}

template <class Values>
constexpr Letters shapeOf = [] {
  Letters shape;
  if constexpr (isList<Values>)
    shape = {{CommandType::Rest}, 1};
  else
    spell<Values>(shape);
  return shape;
}();

// A record that belongs to one command says which.
template <Command::Type number, class Values>
constexpr bool fits = [] {
  if constexpr (requires { Values::command; }) return Values::command == number;
  return true;
}();

template <Command::Type number, auto operation, Command::KIND kind = Command::GAME_PLAY>
  requires fits<number, ValuesFor<operation>>
constexpr CommandType ofUnit{number, shapeOf<ValuesFor<operation>>, {callUnit<operation>, true}, kind};
template <Command::Type number, auto link, auto operation, Command::KIND kind = Command::GAME_PLAY>
  requires fits<number, ValuesFor<operation>>
constexpr CommandType ofBattle{number, shapeOf<ValuesFor<operation>>, {callManager<link, operation>, false}, kind};

using Actions = StageAnimationHandler;
using Buffs = StageBuffHandler;
using enum Command::Type;
constexpr auto heroes = &FactoryManager::HeroManager;
constexpr auto play = &FactoryManager::PlayController;
constexpr auto setUp = &FactoryManager::SettingManager;

constexpr CommandType types[] = {
    ofUnit<commandPlaySkill0, &Actions::commandPlaySkill0>,
    ofUnit<commandPlaySkill1, &Actions::commandPlaySkill1>,
    ofUnit<commandPlaySkill2, &Actions::commandPlaySkill2>,
    ofUnit<commandPlaySkill3, &Actions::commandPlaySkill3>,
    ofUnit<commandPlaySkill4, &Actions::commandPlaySkill4>,
    ofUnit<commandPlaySkillHard, &Actions::commandPlaySkillHard>,
    {commandPlayChainAttack, shapeOf<commands::ChainAttack>, {playChainAttack, false}},

    ofUnit<commandMoveTarget, &StageAIHandler::commandMoveTarget>,
    ofUnit<commandPlayTurn, &StageAIHandler::commandPlayTurn>,
    ofUnit<commandManualMove, &StageAIHandler::commandManualMove>,
    ofUnit<commandSetLocalPosition, &Actions::commandSetLocalPosition>,
    ofUnit<commandChangePosition, &Buffs::commandChangePosition>,
    ofUnit<commandChargeAttack, &Actions::commandChargeAttack>,
    ofUnit<commandPlayPush, &Actions::commandPlayPush>,
    ofUnit<commandPlayKnockBack, &Actions::commandPlayKnockBack>,
    ofUnit<commandPlayKnockDown, &Actions::commandPlayKnockDown>,

    ofUnit<commandDoDamageEvent, &Actions::commandDoDamageEvent>,
    ofUnit<commandUpdateStat, &StageUnitStatus::commandUpdateStat>,
    ofUnit<commandCheckDie, &Actions::commandCheckDie>,
    ofUnit<commandRevival, &Actions::commandRevival>,
    ofUnit<commandFadeoutMob, &Actions::commandFadeoutMob>,

    ofUnit<commandAddActiveBuff, &Buffs::commandAddActiveBuff>,
    ofUnit<commandAddPassiveBuff, &Buffs::commandAddPassiveBuff>,
    ofUnit<commandRemoveActiveBuff, &Buffs::commandRemoveActiveBuff>,
    ofUnit<commandRemovePassiveBuff, &Buffs::commandRemovePassiveBuff>,

    ofBattle<commandChangeHero, heroes, &StageHeroManager::commandChangeHero>,
    ofBattle<commandPlayHeroScene, play, &StagePlayController::commandPlayHeroScene>,
    ofBattle<commandOpenSupplyBox, play, &StagePlayController::commandOpenSupplyBox>,
    {commandDefenceBuff, shapeOf<commands::DefenceCard>, {defenceBuff, false}},
    {commandDefenceRound, shapeOf<commands::DefenceRound>},
    {commandChangeHost, "", {changeHost, false}},
    {commandUnitID, shapeOf<commands::Introduction>},

    ofBattle<commandBlueInfo, setUp, &MapSettingManager::commandBlueInfo, Command::HERO_INFO>,
    ofBattle<commandRedInfo, setUp, &MapSettingManager::commandRedInfo, Command::HERO_INFO>,
    ofBattle<commandLeagueInfo, setUp, &MapSettingManager::commandLeagueInfo, Command::HERO_INFO>,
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
  return parameter < std::ssize(shape) ? Shape(shape[std::size_t(parameter)]) : Rest;
}

std::optional<CommandParameters> CommandType::read(const CommandPacket& packet) const {
  const std::vector<std::string>& texts = packet.parameter;
  if (shape == "*") return texts.empty() ? CommandParameters() : CommandParameters(joined(texts));
  if (texts.size() != shape.size()) return std::nullopt;

  CommandParameters p;
  for (const std::string& text : texts)
    if (!addChecked(p, shapeOf(p.size()), text)) return std::nullopt;
  return p;
}
