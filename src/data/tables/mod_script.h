// The mods that heroes carry, up to five each. A mod gives its hero up to three buffs.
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
  // Price of equipping the last copy of a super mod, which then stays in the inventory.
  static constexpr int lastSuperGold = 20'000, lastSuperChips = 200;

  int ID = 0;
  int ImageID = 0;
  std::string name;
  std::array<int, BUFF_MAX> buff{};  // ids of buffs; 0: none
  UIDefine::RANK Rank = UIDefine::NONE;
  DropData Drop;
  std::string desc;

  // Return the mods in one part of the inventory; super mods have a list of their own. `sort` sorts them by rank and
  // name, also for later calls.
  static const std::vector<int>& GET_DIVISIONS(BuffScript::DIVISION division, bool sort);
  static const std::vector<int>& GET_SUPERS(bool sort);

  TableRow<BuffScript> GetBuff(int slot) const;
  // The division of the first buff; NONE if a super mod has no buff.
  BuffScript::DIVISION GetDivision() const;
  std::string GetBuffStrings() const;  // one line per buff

  engine::Ref<engine::Sprite> GetImage() const;
  const std::string& GetName() const { return name; }
  std::string GetNameWithColor() const;
  std::string GetDesc() const;

  // Whether the hero can carry a mod of this rank in this slot: only one super mod is allowed, and two from a certain
  // tech on.
  static bool IsEnableEquip(int rank, const HeroData& hero, int slot);

  void read(Cells& row);
  static void rowsRead();
};
