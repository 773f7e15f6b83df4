// One hero with all that the player, or an opponent, made of it. Battles describe their monsters and objects the same
// way. From the login on the registry holds every hero of the game, whether the player owns it or not:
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

#include "core/ui/ui_define.h"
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
  // With its default item and nothing else.
  HeroData(int hero_id, int rank, int tech);

  TableRow<StageUnitScript> UNIT_SCRIPT;  // an empty one when there is no such unit
  int AdditionalSkillIndex = 0;           // which of the two is chosen
  int Rank = 0;                           // strengthens the hero
  int Tech = 0;                           // strengthens its item
  TableRow<ItemScript> Item;
  std::array<int, MOD_MAX> ModID{};  // 0: the slot is empty
  bool IsOwn = false;
  int Power = 0;
  TableRow<SkinScript> activeSkinScript;
  TableRow<SprayScript> activeSprayScript;

  int ID() const { return UNIT_SCRIPT->id; }
  void Purchase() { IsOwn = true; }
  // Works out all numbers anew from rank, tech and item.
  void updateAbility();
  std::string GetAbilityText(bool separation) const;  // without the item; a line each, "- Attack 12" when separated

  std::string GetName(bool withoutSkin = false) const;
  std::string GetFace() const;  // the key of its face: "f_" and this is the sprite's name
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

  const HeroSkill& GetFixedSkill() const { return UNIT_SCRIPT->GetSkill(3); }
  const HeroSkill& GetAdditionalSkill1() const { return UNIT_SCRIPT->GetSkill(4); }
  const HeroSkill& GetAdditionalSkill2() const { return UNIT_SCRIPT->GetSkill(5); }
  const HeroSkill& GetPassiveSkill() const { return UNIT_SCRIPT->GetSkill(6); }
  const HeroSkill& GetChainSkill() const { return UNIT_SCRIPT->GetSkill(7); }
  int GetAdditionalSkillIndexWithDef() const { return 4 + AdditionalSkillIndex; }
  const HeroSkill& GetSelectedSkill() const { return UNIT_SCRIPT->GetSkill(GetAdditionalSkillIndexWithDef()); }
  void ChangeAdditionalSkill() { AdditionalSkillIndex = 1 - AdditionalSkillIndex; }

  // Names of clips.
  std::string GetComeSound() const { return skinSound("come"); }
  std::string GetCheerSound() const { return skinSound("cheer"); }
  std::string GetDeathSound() const { return skinSound("death"); }
  std::string GetGetHitSound() const;
  std::string GetCastingSound(int skillNum) const;
  std::string GetShoutSound(int i) const;  // from 1

  std::string GetRecordText() const;         // its records in all kinds of battle
  std::string GetTopRankRecordText() const;  // of the one where it stands highest

  // The server decides; `result` learns whether it agreed. An upgrade that is refused calls nobody.
  using Result = std::function<void(bool succeeded)>;
  void RequestUpgrade(int new_rank, int new_tech, Result result);
  void RequestOverclock(int new_rank, int new_tech, Result result);  // false: it was tried in vain
  void RequestEquipMod(int mod_index, int mod_id, Result result);
  void RequestEquipItem(int item_id, Result result);
  // Its replies.
  void Replied(const HeroUpgrade& reply, const Result& result);
  void Replied(const HeroOverclock& reply, const Result& result);
  void Replied(const ModEquip& reply, const Result& result);
  void Replied(const ItemEquip& reply, const Result& result);

  // The registry, in the order of the table. Each login builds it anew.
  using Heroes = std::vector<engine::SharedRef<HeroData>>;
  static void INIT(const std::vector<HeroInfo>& hero_info, const HeroWorkInfo& hero_work_info);
  static engine::SharedRef<HeroData> GET(int id);
  static int COUNT() { return int(HEROES_LIST.size()); }
  static const Heroes& GET_HERO_DATAS() { return HEROES_LIST; }
  static bool OWNS_ALL();
  // The name of the first hero that has an eye on that model; empty when there is none.
  static std::string GET_FOCUSING_HERO(const std::string& model);
  static bool CheckHeroRankTech(int rank, int tech);  // whether some owned hero has both

  // Heroes away from home, by slot.
  static constexpr int EXPLORATION_MAX = exploration::mostHeroes;
  static constexpr int EXPLORATION_RACE_MAX = exploration::mostOfARace;
  static int GET_EXPLORATION_HERO(int index) { return explorations.at(std::size_t(index)).hero; }  // 0: free
  static int GET_EXPLORATION_HOUR(int index) { return explorations.at(std::size_t(index)).hours; }
  static std::int64_t GET_EXPLORATION_TIME(int index) { return explorations.at(std::size_t(index)).end; }
  static void SET_EXPLORATION(int index, int hero_id, const std::string& time, int exploration_hour);
  static int GET_EXPLORATION_COUNT();
  static int GET_EXPLORATION_COUNT_AT_RACE(Unit::RACE race);
  static double GET_EXPLORATION_REMAIN_TIME(int index);                // seconds; below 0 when it is over
  static double GET_EXPLORATION_REMAIN_TIME_AT_RACE(Unit::RACE race);  // of the next to be back; -1: nobody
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
  int explorationSlot() const;  // -1: at home

  static inline std::unordered_map<int, engine::SharedRef<HeroData>> HEROES_DIC;
  static inline Heroes HEROES_LIST;
  static std::array<Exploration, EXPLORATION_MAX> explorations;
};
