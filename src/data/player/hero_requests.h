// Requests that change a hero. `Succeed` deducts the price; the hero is changed there, in HeroData::Replied or in the
// request's callback.
#pragma once

#include "net/server_request.h"
#include "rules/exploration.h"

struct HeroLevels {
  int rank = 0, tech = 0;      // the hero's new levels
  int c_gold = 0, c_chip = 0;  // the price
  FIELDS(rank, tech, c_gold, c_chip)
  void pay() const;
};

struct HeroUpgrade : ServerRequest<HeroUpgrade, HeroLevels> {
  static void Request(int hero_id, int new_rank, int new_tech, const Callback& callback) {
    Post({{"hero_id", hero_id}, {"new_rank", new_rank}, {"new_tech", new_tech}}, callback);
  }
  void Succeed() override { pay(); }
};

// Raises a hero above the highest levels of an upgrade. The attempt may fail, but costs the same then.
struct HeroOverclock : ServerRequest<HeroOverclock, HeroLevels> {
  static void Request(int hero_id, int new_rank, int new_tech, const Callback& callback) {
    Post({{"hero_id", hero_id}, {"new_rank", new_rank}, {"new_tech", new_tech}}, callback);
  }
  void Succeed() override { pay(); }
};

struct HeroChangeSkill : ServerRequest<HeroChangeSkill> {
  int skill_ix = 0;  // the selected one of the two additional skills
  FIELDS_WITH(HttpHandler, skill_ix)

  static void Request(int hero_id, int skill, const Callback& callback) {
    Post({{"hero_id", hero_id}, {"skill_ix", skill}}, callback);
  }
};

struct HeroEquipSkin : ServerRequest<HeroEquipSkin> {
  int skin_id = 0;  // 0: the hero's own look
  FIELDS_WITH(HttpHandler, skin_id)

  static void Request(int hero_id, int skin, const Callback& callback);
  void Succeed() override;

 private:
  int wearer = 0;
};

// Equipping a spray, mod or item removes a copy from the inventory.

struct HeroEquipSpray : ServerRequest<HeroEquipSpray> {
  int spray_id = 0;     // 0: none
  int spray_count = 0;  // left in the inventory
  FIELDS_WITH(HttpHandler, spray_id, spray_count)

  static void Request(int hero_id, int spray, const Callback& callback);
  void Succeed() override;

 private:
  int wearer = 0;
};

// The last copy of a super mod stays in the inventory when it is equipped; a price is paid instead.
struct ModEquip : ServerRequest<ModEquip> {
  int mod_index = 0, mod_id = 0;  // the slot, and the mod that is now in it
  int mod_count = 0;              // left in the inventory
  int c_chip = 0, c_gold = 0;
  FIELDS_WITH(HttpHandler, mod_index, mod_id, mod_count, c_chip, c_gold)

  static void Request(int hero_id, int slot, int mod, const Callback& callback) {
    Post({{"hero_id", hero_id}, {"mod_index", slot}, {"mod_id", mod}}, callback);
  }
  void Succeed() override;
};

struct ItemEquip : ServerRequest<ItemEquip> {
  int item_id = 0;
  int item_count = 0;  // left in the inventory
  FIELDS_WITH(HttpHandler, item_id, item_count)

  static void Request(int hero_id, int item, const Callback& callback) {
    Post({{"hero_id", hero_id}, {"item_id", item}}, callback);
  }
  void Succeed() override;
};

struct HeroExplorationStart : ServerRequest<HeroExplorationStart> {
  static constexpr int C_GOLD = exploration::price;  // price per hour
  enum Distance { callBack = 0, near = 1, far = 2 };
  int number = 0;  // the slot, from 1
  int exploration_hero = 0, exploration_hour = 0;
  std::string exploration_time;  // when it ends, in Unix seconds
  int c_gold = 0;
  FIELDS_WITH(HttpHandler, number, exploration_hero, exploration_hour, exploration_time, c_gold)

  static void Request(int hero_id, int distance, const Callback& callback) {
    Post({{"hero_id", hero_id}, {"distance", distance}}, callback);
  }
  void Succeed() override;
};

// The caller credits these rewards.
struct HeroExplorationEnd : ServerRequest<HeroExplorationEnd> {
  std::vector<int> r_chip, r_mod, r_item, r_spray;
  FIELDS_WITH(HttpHandler, r_chip, r_mod, r_item, r_spray)

  static void Request(int number, const Callback& callback) { Post({{"number", number}}, callback); }
};

// Results of all heroes in the battles of all players.
struct HeroRecord : ReadRequest<HeroRecord> {
  static constexpr bool isOfScene = false;
  static constexpr double minInterval = 600;
  std::vector<int> id;
  // Battles and wins: world, league, defence, summon, conquest, competition.
  std::vector<std::int64_t> w, w_w, l, l_w, d, d_w, s, s_w, q, q_w, p, p_w;
  FIELDS_WITH(HttpHandler, id, w, w_w, l, l_w, d, d_w, s, s_w, q, q_w, p, p_w)

  // `show` is also called if the server refuses, and at once if the last reply is recent enough.
  static void Request(const std::function<void()>& show);
  void setRecord() const;
};
