// Requests that open balls and buy today's hero.
#pragma once

#include "data/player/add_resource_data.h"
#include "net/server_request.h"

struct BallOpen : ServerRequest<BallOpen> {
  bool is_super = false;
  int ball = 0, ball_super = 0;  // balls left afterwards
  int r_gold = 0, r_chip_1 = 0, r_chip_2 = 0;
  int r_spray_id = 0, r_mod_id_1 = 0, r_mod_id_2 = 0, r_item_id_1 = 0, r_item_id_2 = 0, r_skin_id = 0, r_hero_id = 0;
  int open_ball_super = 0;  // super balls opened since the last one with a hero
  FIELDS_WITH(HttpHandler, is_super, ball, ball_super, r_gold, r_chip_1, r_chip_2, r_spray_id, r_mod_id_1, r_mod_id_2,
              r_item_id_1, r_item_id_2, r_skin_id, r_hero_id, open_ball_super)

  AddResourceData addresourceData;  // everything that was credited, for the callback

  // `kind`: 0: a ball, 1: a super ball.
  static void Request(int kind, const Callback& callback) { Post({{"super", kind}}, callback); }
  // Call `action` for each id above 0; the second form with a count of 1.
  static void incResource(const std::vector<int>& ids, const std::function<void(int id)>& action);
  static void incResource(const std::vector<int>& ids, const std::function<void(int id, int count)>& action);
  void Succeed() override;
};

struct TodayHeroPurchase : ServerRequest<TodayHeroPurchase> {
  int hero_id = 0;      // 0: only skins were bought
  int ball_super = 0;   // super balls left afterwards
  std::string skin_id;  // comma-separated ids
  FIELDS_WITH(HttpHandler, hero_id, ball_super, skin_id)

  static void Request(int hero, const std::string& skins, const Callback& callback) {
    Post({{"hero_id", hero}, {"skin_id", skins}}, callback);
  }
  void Succeed() override;
};
