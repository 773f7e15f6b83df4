// The items that heroes carry. An item increases a hero's abilities, and does so more with each tech.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "core/tables/table.h"
#include "core/ui/ui_define.h"
#include "data/player/ability.h"
#include "data/tables/drop_data.h"

class ItemScript : public Table<ItemScript> {
 public:
  static constexpr int DIVISION_MAX = 10;

  int ID = 0;
  int ImageID = 0;
  std::string name;
  int KindID = 0;
  // Values that are added to the hero's abilities.
  float Hp = 0, Atk = 0, Def = 0, AtkSpeed = 0, MoveSpeed = 0;
  float Critical = 0;        // percent
  float CriticalDamage = 0;  // 0.5: 50 percent more
  float RandomDamage = 0;
  float RegenHp = 0, BreakRegenHp = 0;  // see Ability::Regen and BreakRegen
  // Increase of these values per tech.
  float HpValue = 0, AtkValue = 0, DefValue = 0, AtkSpeedValue = 0, MoveSpeedValue = 0;
  float CriticalValue = 0, CriticalDamageValue = 0, RandomDamageValue = 0, RegenHpValue = 0, BreakRegenHpValue = 0;
  UIDefine::RANK Rank = UIDefine::NONE;
  int Grade = 0;  // level of the item within its rank
  DropData Drop;
  std::string desc;

  // Returns the items in one part of the inventory. `sort` sorts them by rank and name, also for later calls.
  static const std::vector<int>& GET_DIVISIONS(int division, bool sort);
  int GetDivision() const;

  engine::Ref<engine::Sprite> GetImage() const;
  const std::string& GetName() const { return name; }
  std::string GetNameWithColor() const;
  std::string GetDesc() const;
  // Number of the item's glow effect; -1: none.
  int GetItemEffectIndex() const;

  Ability GetAbility(int tech) const;
  // One line for each ability that the item increases; with `separation` as "- Attack +12 (1.5)".
  std::string GetAbilityText(bool separation) const;

  void read(Cells& row);
  static void rowsRead();
};
