// What the player makes of a hero. A reply takes what it cost; the hero changes by its own doing (HeroData::Replied) or
// in the reply's handler.
#pragma once

#include "net/server_request.h"
#include "rules/exploration.h"

struct HeroLevels {
  int rank = 0, tech = 0;      // the hero's new ones
  int c_gold = 0, c_chip = 0;  // what it cost
  FIELDS(rank, tech, c_gold, c_chip)
  void pay() const;
};

struct HeroUpgrade : ServerRequest<HeroUpgrade, HeroLevels> {
  static void Request(int hero_id, int new_rank, int new_tech, const Callback& callback) {
    Post({{"hero_id", hero_id}, {"new_rank", new_rank}, {"new_tech", new_tech}}, callback);
  }
  void Succeed() override { pay(); }
};

// Beyond what an upgrade reaches. It may be in vain, and costs all the same.
struct HeroOverclock : ServerRequest<HeroOverclock, HeroLevels> {
  static void Request(int hero_id, int new_rank, int new_tech, const Callback& callback) {
    Post({{"hero_id", hero_id}, {"new_rank", new_rank}, {"new_tech", new_tech}}, callback);
  }
  void Succeed() override { pay(); }
};

struct HeroChangeSkill : ServerRequest<HeroChangeSkill> {
  int skill_ix = 0;  // which of the two additional ones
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

// Sprays, mods and items are used up when they are put on.

struct HeroEquipSpray : ServerRequest<HeroEquipSpray> {
  int spray_id = 0;     // 0: none
  int spray_count = 0;  // left in the inventory
  FIELDS_WITH(HttpHandler, spray_id, spray_count)

  static void Request(int hero_id, int spray, const Callback& callback);
  void Succeed() override;

 private:
  int wearer = 0;
};

// The last copy of a super mod stays, and a price is paid in its place.
struct ModEquip : ServerRequest<ModEquip> {
  int mod_index = 0, mod_id = 0;  // the slot and what is in it now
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
  static constexpr int C_GOLD = exploration::price;  // for an hour
  enum Distance { callBack = 0, near = 1, far = 2 };
  int number = 0;  // the slot, from 1
  int exploration_hero = 0, exploration_hour = 0;
  std::string exploration_time;  // its end, in Unix seconds
  int c_gold = 0;
  FIELDS_WITH(HttpHandler, number, exploration_hero, exploration_hour, exploration_time, c_gold)

  static void Request(int hero_id, int distance, const Callback& callback) {
    Post({{"hero_id", hero_id}, {"distance", distance}}, callback);
  }
  void Succeed() override;
};

// The caller credits what the hero brings home.
struct HeroExplorationEnd : ServerRequest<HeroExplorationEnd> {
  std::vector<int> r_chip, r_mod, r_item, r_spray;
  FIELDS_WITH(HttpHandler, r_chip, r_mod, r_item, r_spray)

  static void Request(int number, const Callback& callback) { Post({{"number", number}}, callback); }
};

// How each hero did in the hands of all players.
struct HeroRecord : Question<HeroRecord> {
  static constexpr bool isOfScene = false;
  static constexpr double holdsFor = 600;
  std::vector<int> id;
  // Battles and wins: world, league, defence, summon, conquest, competition.
  std::vector<std::int64_t> w, w_w, l, l_w, d, d_w, s, s_w, q, q_w, p, p_w;
  FIELDS_WITH(HttpHandler, id, w, w_w, l, l_w, d, d_w, s, s_w, q, q_w, p, p_w)

  // `show` runs also after a failure, and at once while the last figures are new enough.
  static void Request(const std::function<void()>& show);
  void setRecord() const;
};
