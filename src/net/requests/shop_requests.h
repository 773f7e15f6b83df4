// Balls, banners, research and the events.
#pragma once

#include "data/player/add_resource_data.h"
#include "data/player/event_info.h"
#include "net/transport/server_request.h"

struct BallOpen : ServerRequest<BallOpen> {
  bool is_super = false;
  int ball = 0, ball_super = 0;  // those that are left
  int r_gold = 0, r_chip_1 = 0, r_chip_2 = 0;
  int r_spray_id = 0, r_mod_id_1 = 0, r_mod_id_2 = 0, r_item_id_1 = 0, r_item_id_2 = 0, r_skin_id = 0, r_hero_id = 0;
  int open_ball_super = 0;  // opened so far
  FIELDS_WITH(HttpHandler, is_super, ball, ball_super, r_gold, r_chip_1, r_chip_2, r_spray_id, r_mod_id_1, r_mod_id_2,
              r_item_id_1, r_item_id_2, r_skin_id, r_hero_id, open_ball_super)

  AddResourceData addresourceData;      // all that was credited, for the callback
  int heldBall = 0, heldBallSuper = 0;  // when it was sent

  // `kind`: 0 a ball, 1 a super ball.
  static void Request(int kind, const Callback& callback);
  // Hands on those that are ids, and not 0; the second form as one piece each.
  static void incResource(const std::vector<int>& ids, const std::function<void(int id)>& action);
  static void incResource(const std::vector<int>& ids, const std::function<void(int id, int count)>& action);
  void Succeed() override;
};

struct BannerChange : ServerRequest<BannerChange> {
  int banner_id = 0;
  FIELDS_WITH(HttpHandler, banner_id)

  static void Request(int banner, const Callback& callback) { Post({{"banner_id", banner}}, callback); }
  void Succeed() override;
};

// A player's card: "banner;clan;nickname;what the banner tells".
struct BannerInfo : Question<BannerInfo> {
  std::string banner;
  FIELDS_WITH(HttpHandler, banner)

  static void Request(const std::string& nickname, const Callback& callback) {
    Post({{"nickname", nickname}}, callback);
  }
};

// The player's own, as it would be with that banner.
struct BannerIdInfo : Question<BannerIdInfo> {
  std::string banner;
  FIELDS_WITH(HttpHandler, banner)

  static void Request(int banner_id, const Callback& callback) { Post({{"banner_id", banner_id}}, callback); }
};

// Price and reward are those of the table.
struct ResearchReward : ServerRequest<ResearchReward> {
  int research_id = 0;
  FIELDS_WITH(HttpHandler, research_id)

  static void Request(int goal, const Callback& callback) { Post({{"research_id", goal}}, callback); }
  void Succeed() override;
};

struct EventFoolsDayBox : ServerRequest<EventFoolsDayBox> {
  int r_gold_1 = 0, r_gold_2 = 0, r_gold_3 = 0, r_chip_1 = 0, r_chip_2 = 0, r_chip_3 = 0;
  int r_spray_id_1 = 0, r_spray_id_2 = 0, r_spray_id_3 = 0, r_mod_id_1 = 0, r_mod_id_2 = 0, r_mod_id_3 = 0;
  int r_item_id_1 = 0, r_item_id_2 = 0, r_item_id_3 = 0;
  std::int64_t time = 0;  // seconds until it opens again
  FIELDS_WITH(HttpHandler, r_gold_1, r_gold_2, r_gold_3, r_chip_1, r_chip_2, r_chip_3, r_spray_id_1, r_spray_id_2,
              r_spray_id_3, r_mod_id_1, r_mod_id_2, r_mod_id_3, r_item_id_1, r_item_id_2, r_item_id_3, time)

  static void Request(const Callback& callback) { Post({}, callback); }
  void Succeed() override;
};

// The gifts of the following come by mail. Words and exchanges are counted from 0.

struct EventFoolsDayLulu : ServerRequest<EventFoolsDayLulu> {
  static void Request(const Callback& callback) { Post({}, callback); }
  void Succeed() override;
};

struct EventWordCompletion : ServerRequest<EventWordCompletion> {
  static void Request(int word, const Callback& callback);
  void Succeed() override;

 private:
  int completed = 0;
};

struct EventWordExchange : ServerRequest<EventWordExchange> {
  static void Request(int exchange, const Callback& callback);
  void Succeed() override;
  static int priceOf(int exchange) { return EventWordCompletionInfo::EXCHANGE_NEED_POINTS.at(std::size_t(exchange)); }

 private:
  int chosen = 0;
};

struct AppReview : ServerRequest<AppReview> {
  static void Request(const Callback& callback) { Post({}, callback); }
  void Succeed() override;
};
