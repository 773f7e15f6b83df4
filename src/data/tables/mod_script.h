// The mods that heroes carry, up to five each. A mod puts up to three buffs on its hero.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "core/tables/table.h"
#include "core/ui/ui_define.h"
#include "data/tables/buff_script.h"
#include "data/tables/drop_data.h"

class HeroData;

class ModScript : public Table<ModScript> {
 public:
  static constexpr int BUFF_MAX = 3;
  static constexpr int techForSecondSuper = 70;
  static constexpr int lastSuperGold = 20'000, lastSuperChips = 200;  // to put on the last copy and keep it

  int ID = 0;
  int ImageID = 0;
  std::string name;
  std::array<int, BUFF_MAX> buff{};  // 0: none
  UIDefine::RANK Rank = UIDefine::NONE;
  DropData Drop;
  std::string desc;

  // The mods of one part of the inventory, super mods aside. Once sorted, they stay so.
  static const std::vector<int>& GET_DIVISIONS(BuffScript::DIVISION division, bool sort);
  static const std::vector<int>& GET_SUPERS(bool sort);

  TableRow<BuffScript> GetBuff(int slot) const;
  // That of the first buff; a super mod may have none.
  BuffScript::DIVISION GetDivision() const;
  std::string GetBuffStrings() const;  // a line each

  engine::Ref<engine::Sprite> GetImage() const;
  const std::string& GetName() const { return name; }
  std::string GetNameWithColor() const;
  std::string GetDesc() const;

  // A hero carries one super mod, and two once its tech is high enough.
  static bool IsEnableEquip(int rank, const HeroData& hero, int slot);

  void read(Cells& row);
  static void rowsRead();
};
