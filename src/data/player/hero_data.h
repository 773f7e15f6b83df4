// A hero of the player or an opponent, with its levels and equipment. Battles also use this class for monsters and
// objects. After the login the registry contains every hero of the game, whether the player owns it or not:
//
//   if (const auto maren = HeroData::GET(1)) maren->RequestEquipItem(item, [this](bool succeeded) { ... });
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "data/player/ability.h"
#include "data/player/hero_info.h"
#include "data/player/hero_records.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/ref.h"
#include "rules/exploration.h"
#include "rules/levels.h"

class ItemScript;
class SkinScript;
class SprayScript;
struct HeroOverclock;
struct HeroUpgrade;
struct ItemEquip;
struct ModEquip;

class HeroData : public Ability, public HeroRecords, public std::enable_shared_from_this<HeroData> {
 public:
  static constexpr int MOD_MAX = level::modSlots;

  HeroData(const HeroInfo& user_hero_info, bool isOwn);
  // Creates a hero with its default item, and without mods, skin and spray.
  HeroData(int hero_id, int rank, int tech);

  TableRow<StageUnitScript> UNIT_SCRIPT;  // an empty row if the unit is unknown
  int AdditionalSkillIndex = 0;           // the selected one of the two additional skills, 0 or 1
  int Rank = 0;                           // increases the hero's own abilities
  int Tech = 0;                           // increases the abilities that its item adds
  TableRow<ItemScript> Item;
  std::array<int, MOD_MAX> ModID{};  // 0: the slot is empty
  bool IsOwn = false;
  int Power = 0;
  TableRow<SkinScript> activeSkinScript;
  TableRow<SprayScript> activeSprayScript;

  int ID() const { return UNIT_SCRIPT->id; }
  void Purchase() { IsOwn = true; }
  // Recomputes the abilities from rank, tech and item.
  void updateAbility();
  // Lists hit points, attack, defence and speeds without the item's share, one per line; with `separation` as
  // "- Attack 12".
  std::string GetAbilityText(bool separation) const;

  std::string GetName(bool withoutSkin = false) const;
  std::string GetFace() const;  // key of the face; the sprite is named "f_" and the key
  std::string GetModelForUI() const;
  void ApplySkin(int new_skin_id);
  void ApplySpray(int new_spray_id);
  int GetSkinID() const;
  int GetSkinRank() const;
  int GetSprayID() const;
  int GetSprayRank() const;
  engine::Color GetSpray() const;
  Unit::DEFENCE_KIND GetDefenceKind() const;
  int GetModCount() const;

  const HeroSkill& GetFixedSkill() const { return UNIT_SCRIPT->GetSkill(StageUnitScript::fixedSkill); }
  const HeroSkill& GetAdditionalSkill1() const { return UNIT_SCRIPT->GetSkill(StageUnitScript::additionalSkill1); }
  const HeroSkill& GetAdditionalSkill2() const { return UNIT_SCRIPT->GetSkill(StageUnitScript::additionalSkill2); }
  const HeroSkill& GetPassiveSkill() const { return UNIT_SCRIPT->GetSkill(StageUnitScript::passiveSkill); }
  const HeroSkill& GetChainSkill() const { return UNIT_SCRIPT->GetSkill(StageUnitScript::chainSkill); }
  int GetAdditionalSkillIndexWithDef() const { return StageUnitScript::additionalSkill1 + AdditionalSkillIndex; }
  const HeroSkill& GetSelectedSkill() const { return UNIT_SCRIPT->GetSkill(GetAdditionalSkillIndexWithDef()); }
  void ChangeAdditionalSkill() { AdditionalSkillIndex = 1 - AdditionalSkillIndex; }

  // Names of the hero's sound clips.
  std::string GetComeSound() const { return skinSound("come"); }
  std::string GetCheerSound() const { return skinSound("cheer"); }
  std::string GetDeathSound() const { return skinSound("death"); }
  std::string GetGetHitSound() const;
  std::string GetCastingSound(int skillNum) const;
  std::string GetShoutSound(int i) const;  // `i` counts from 1

  std::string GetRecordText() const;  // the hero's results in all modes
  // Only for the mode in which the hero ranks highest, without conquest and competition.
  std::string GetTopRankRecordText() const;

  // Send a request to the server. `result` gets the outcome, but isn't called if an upgrade or overclocking is refused.
  using Result = std::function<void(bool succeeded)>;
  void RequestUpgrade(int new_rank, int new_tech, Result result);
  // The result is false if the attempt has failed. It costs the same then.
  void RequestOverclock(int new_rank, int new_tech, Result result);
  void RequestEquipMod(int mod_index, int mod_id, Result result);
  void RequestEquipItem(int item_id, Result result);
  // Handle the server's replies.
  void Replied(const HeroUpgrade& reply, const Result& result);
  void Replied(const HeroOverclock& reply, const Result& result);
  void Replied(const ModEquip& reply, const Result& result);
  void Replied(const ItemEquip& reply, const Result& result);

  // The registry of all heroes, in the order of the table. Each login rebuilds it.
  using Heroes = std::vector<engine::SharedRef<HeroData>>;
  static void INIT(const std::vector<HeroInfo>& hero_info, const HeroWorkInfo& hero_work_info);
  static engine::SharedRef<HeroData> GET(int id);
  static int COUNT() { return int(HEROES_LIST.size()); }
  static const Heroes& GET_HERO_DATAS() { return HEROES_LIST; }
  static bool OWNS_ALL();
  // Returns the name of the first hero that does extra damage to units with this model; empty if there is none.
  static std::string GET_FOCUSING_HERO(const std::string& model);
  static bool CheckHeroRankTech(int rank, int tech);  // whether an owned hero has at least this rank and tech

  // Heroes that are exploring, by slot.
  static constexpr int EXPLORATION_MAX = exploration::mostHeroes;
  static constexpr int EXPLORATION_RACE_MAX = exploration::mostOfARace;
  // 0: the slot is free
  static int GET_EXPLORATION_HERO(int index) { return explorations.at(std::size_t(index)).hero; }
  static int GET_EXPLORATION_HOUR(int index) { return explorations.at(std::size_t(index)).hours; }
  static std::int64_t GET_EXPLORATION_TIME(int index) { return explorations.at(std::size_t(index)).end; }
  static void SET_EXPLORATION(int index, int hero_id, const std::string& time, int exploration_hour);
  static int GET_EXPLORATION_COUNT();
  static int GET_EXPLORATION_COUNT_AT_RACE(Unit::RACE race);
  static double GET_EXPLORATION_REMAIN_TIME(int index);  // seconds; negative if the exploration is over
  // Seconds until the hero in the race's first slot returns: 0 if he is back already, -1 if none is exploring.
  static double GET_EXPLORATION_REMAIN_TIME_AT_RACE(Unit::RACE race);
  bool IsWork() const;
  bool IsWorkEnd() const;

 private:
  struct Exploration {
    int hero = 0;
    int hours = 0;
    std::int64_t end = 0;  // Unix seconds
    bool isOf(Unit::RACE race) const;
  };

  std::string skinSound(const char* kind) const;  // legendary skins have sounds of their own
  void upgrade(int rank, int tech);
  int explorationSlot() const;  // -1: the hero isn't exploring

  static inline std::unordered_map<int, engine::SharedRef<HeroData>> HEROES_DIC;
  static inline Heroes HEROES_LIST;
  static std::array<Exploration, EXPLORATION_MAX> explorations;
};
