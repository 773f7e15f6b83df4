#pragma once

#include "data/player/event_info.h"
#include "net/server_request.h"

struct EventFoolsDayBox : ServerRequest<EventFoolsDayBox> {
  int r_gold_1 = 0, r_gold_2 = 0, r_gold_3 = 0, r_chip_1 = 0, r_chip_2 = 0, r_chip_3 = 0;
  int r_spray_id_1 = 0, r_spray_id_2 = 0, r_spray_id_3 = 0, r_mod_id_1 = 0, r_mod_id_2 = 0, r_mod_id_3 = 0;
  int r_item_id_1 = 0, r_item_id_2 = 0, r_item_id_3 = 0;
  std::int64_t time = 0;  // seconds until the box opens again
  FIELDS_WITH(HttpHandler, r_gold_1, r_gold_2, r_gold_3, r_chip_1, r_chip_2, r_chip_3, r_spray_id_1, r_spray_id_2,
              r_spray_id_3, r_mod_id_1, r_mod_id_2, r_mod_id_3, r_item_id_1, r_item_id_2, r_item_id_3, time)

  static void Request(const Callback& callback) { Post({}, callback); }
  void Succeed() override;
};

// The gifts of the following requests come by mail. Words and exchanges are counted from 0.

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
