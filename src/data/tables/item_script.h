// The items that heroes carry: each adds to what the hero can do, and grows with the hero's tech.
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
  // What it adds to the hero.
  float Hp = 0, Atk = 0, Def = 0, AtkSpeed = 0, MoveSpeed = 0;
  float Critical = 0;        // percent
  float CriticalDamage = 0;  // 0.5 is half as much again
  float RandomDamage = 0;
  float RegenHp = 0, BreakRegenHp = 0;  // percent, in battle and out of it
  // What each level of tech adds to that.
  float HpValue = 0, AtkValue = 0, DefValue = 0, AtkSpeedValue = 0, MoveSpeedValue = 0;
  float CriticalValue = 0, CriticalDamageValue = 0, RandomDamageValue = 0, RegenHpValue = 0, BreakRegenHpValue = 0;
  UIDefine::RANK Rank = UIDefine::NONE;
  int Grade = 0;  // within the rank
  DropData Drop;
  std::string desc;

  // The items of one part of the inventory. Once sorted, by rank and name, they stay so.
  static const std::vector<int>& GET_DIVISIONS(int division, bool sort);
  int GetDivision() const;

  engine::Ref<engine::Sprite> GetImage() const;
  const std::string& GetName() const { return name; }
  std::string GetNameWithColor() const;
  std::string GetDesc() const;
  // Which glow the item has; -1: none.
  int GetItemEffectIndex() const;

  Ability GetAbility(int tech) const;
  // A line for each thing that it improves, "- Attack +12 (1.5)" when separated.
  std::string GetAbilityText(bool separation) const;

  void read(Cells& row);
  static void rowsRead();
};
