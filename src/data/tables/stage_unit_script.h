// The table of all units in battles: heroes, monsters, bosses and their parts, helpers, objects.
#pragma once

#include <algorithm>
#include <array>
#include <string>

#include "core/base/game_object.h"
#include "core/tables/table.h"
#include "data/player/ability.h"
#include "data/tables/entrance_kind.h"
#include "data/tables/hero_skill.h"
#include "data/tables/unit.h"
#include "engine/base/math.h"

class ItemKindScript;

class StageUnitScript : public Table<StageUnitScript> {
 public:
  // Ranks at which a hero learns the additional skills.
  static constexpr int REQ_RANK_ADDITIONAL_SKILL1 = 10;
  static constexpr int REQ_RANK_ADDITIONAL_SKILL2 = 20;

  static constexpr int SUPPLY_BOX_UNIT_ID = 9305;
  static constexpr int SUPPLY_BOX_DROP_BUFF_ID = 9999;  // value of drop_buff: a supply box opens instead

  // Ranks of the enemies, by the rank of a raid and by the level of a challenge.
  static constexpr std::array SUMMON_RANK{0, 1, 20, 60, 95, 170, 280};
  static constexpr std::array CHALLENGE_RANK{0, 20, 50, 80, 120, 150, 180, 250, 300, 350};
  static constexpr std::array summonRankScale{1.0f, 1.0f, 1.1f, 1.2f, 1.3f, 1.45f, 1.6f};

  int id = 0;
  std::string name;
  Unit::SEX sex = Unit::SEX::NONE;
  Unit::CHAIN_KIND chain_kind = Unit::CHAIN_KIND::NONE;  // the hero's place in a chain attack
  Unit::RESISTANCE resistance = Unit::RESISTANCE::NONE;
  std::string focus;                           // target of extra damage: a race, or the model of a unit
  Unit::RACE focusRace = Unit::RACE::INVALID;  // the race in `focus`; INVALID if it is a model
  Unit::KIND kind = Unit::KIND::NONE;
  Unit::RACE race = Unit::RACE::ALL;
  Unit::HERO_ATK_TYPE hero_atk_type = Unit::HERO_ATK_TYPE::MELEE;
  Unit::FEATURE feature = Unit::FEATURE::ALL;
  int pattern_id = 0;  // id of the pattern that selects its targets; 0: none
  int stage = 0;       // the stage where it appears, for the layout editor
  Unit::DEFENCE_KIND defence_kind = Unit::DEFENCE_KIND::MISS;
  std::string prefab;    // name of the model, and of its pictures and sounds
  int default_item = 0;  // worn until the player equips another one
  float size = 1;
  std::string hero_speech;  // lines that it says in battle
  int hero_dec_group = 0;   // group of lines that a monster says; 0: none

  float hero_hp = 0;
  float hero_atk = 0;
  float hero_def = 0;
  float hero_atk_speed = 0;
  float hero_move_speed = 0;
  float hero_critical = 0;
  float hero_critical_damage = 0;
  float hero_random_damage = 0;
  float hero_regen_hp = 0;
  float hero_break_regen_hp = 0;
  int hero_level = 0;  // rank in the parts of a stage; challenges and other modes have ranks of their own
  // Increase of these values per rank. Those from hero_critical_value to hero_break_regen_hp_value aren't used.
  float hero_hp_value = 0;
  float hero_atk_value = 0;
  float hero_def_value = 0;
  float hero_atk_speed_value = 0;
  float hero_move_speed_value = 0;
  float hero_critical_value = 0;
  float hero_critical_damage_value = 0;
  float hero_random_damage_value = 0;
  float hero_regen_hp_value = 0;
  float hero_break_regen_hp_value = 0;
  float hero_move_range_value = 0;  // length of a step: the walking animation plays at walking speed divided by this

  // The first three skills are normal attacks.
  enum SkillIndex { fixedSkill = 3, additionalSkill1, additionalSkill2, passiveSkill, chainSkill, skillCount };
  std::array<HeroSkill, skillCount> skills;

  int drop_buff = 0;       // buff for the player's whole team when the unit dies
  int solo_drop_buff = 0;  // buff for its killer, if there is no drop_buff
  Unit::BOMB bomb = Unit::BOMB::NOT_AVAILABLE;
  int bomb_timer = 0;  // for fences: seconds until it falls by itself; 0: it doesn't
  int death_damage = 0;
  float death_damage_range = 0;
  int special_drop = 0;

  using Table::GET;
  // Returns the first unit with this model; nullptr if there is none.
  static TableRow<StageUnitScript> GET(const std::string& model);
  // Returns the unit of a figure by the name of its object, also for a copy, "maren(Clone)", or one with a skin,
  // "maren_1".
  static TableRow<StageUnitScript> ofFigure(const std::string& name);
  static std::string GET_BASIC_ABILITY_TITLES();  // one title per line
  static int GetSuperMonsterRank(int summonRank);
  static int GetChallengeRank();  // for the selected level of the challenge
  // Whether the check of the tables reports melee units of this kind if their range is above 5.
  static bool IsAttackTypeCheckKind(Unit::KIND kind);

  // A negative index returns the first skill.
  const HeroSkill& GetSkill(int index) const { return skills.at(std::size_t(std::max(index, 0))); }
  float GetAttackRange() const { return GetSkill(0).GetSkillRangeDistance(); }
  bool IsMelee() const;
  bool IsSequenceAttack() const;
  bool IsBossTypeHPGauge() const { return kind == Unit::KIND::MIDDLEBOSS || kind == Unit::KIND::BOSS; }
  bool IsHaveDropBuff() const { return drop_buff > 0 && drop_buff != SUPPLY_BOX_DROP_BUFF_ID; }
  bool IsHaveSoloDropBuff() const { return solo_drop_buff > 0; }
  float GetSize(int raidRank = 0) const;  // a raid's boss grows with the rank of the raid
  EntranceKind GetSpecialMoveDirection() const;

  engine::Ref<engine::Sprite> GetHeroImage(int skin_id) const;
  engine::Ref<engine::Sprite> GetFloorImage() const;  // the floor for its race

  // Abilities at a rank, without an item.
  Ability GetAbilityForUI(int rank) const;
  static int GetPower(const Ability& ability);
  float GetSuperMonsterHP(int summonRank) const { return GetSuperMonsterHPByRank(GetSuperMonsterRank(summonRank)); }
  float GetSuperMonsterHPByRank(int rank) const { return hero_hp + float(rank) * hero_hp_value; }
  // Factor for the damage to this enemy, which is higher if it matches `focus`.
  float GetFocusTargetValue(const StageUnitScript& enemyScript) const;

  TableRow<ItemKindScript> GetItemKindScript() const;  // kind of the default item
  std::string GetAtkTypeString() const;
  std::string GetFeatureString() const;
  std::string GetRaceTextWithColor() const;
  engine::Color GetRaceColor() const;

  void read(Cells& row);
  static void rowsRead();

 private:
  void readStats(Cells& row);
  void readSkills(Cells& row);
  void checkReach(const Cells& row) const;
  std::string raceColor() const;
};
