#include "heroes/hero/build_request.h"

#include <algorithm>

#include "data/player/user_data.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"

void HeroEquipBuild::Request(int hero_id, int item, const Mods& mods, const Callback& callback) {
  Form form{{"hero_id", hero_id}, {"item_id", item}};
  for (int slot = 0; const int mod : mods) form.fields.emplace_back("m" + std::to_string(slot++), std::to_string(mod));
  Post(form, callback);
}

void HeroEquipBuild::Succeed() {
  const auto isMod = [](int id) { return id == 0 || ModScript::GET(id); };
  const auto isItem = [](int id) { return bool(ItemScript::GET(id)); };
  expect(isItem(item_id) && std::ranges::all_of(used_item, isItem), "no such item");
  expect(mod_id.size() == Mods().size() && std::ranges::all_of(mod_id, isMod), "no such mod or slot");
  expect(std::ranges::all_of(used_mod, isMod), "no such mod");
  UserData& user = *UserData::Instance();
  for (const int id : used_item) user.DecItem(id, 1);
  for (const int id : used_mod) user.DecMod(id, 1);
  user.DecChip(c_chip);
  user.DecGold(c_gold);
}
