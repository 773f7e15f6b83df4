// Requests for mail, notices, missions and players' banners.
#pragma once

#include "data/player/message_data.h"
#include "data/records/record_types.h"
#include "net/server_request.h"

// Lists a page of mail, beginning after the mail with the number `num`; 0: the first page.
struct MessageList : ReadRequest<MessageList> {
  std::vector<MessageData> message_list;
  FIELDS_WITH(HttpHandler, message_list)

  static void Request(std::int64_t num, const Callback& callback) { Post({{"num", num}}, callback); }
  void Failed() override {}
};

// What the player received with one mail (Ids is int), or with all mails (Ids is std::string: comma-separated lists).
template <class Ids>
struct Attachments {
  int r_gold = 0, r_chip = 0, r_ball = 0, r_ball_super = 0;
  Ids r_normal_mod_id{}, r_normal_mod_count{}, r_rare_mod_id{}, r_rare_mod_count{};
  Ids r_legendary_mod_id{}, r_legendary_mod_count{}, r_super_mod_id{}, r_super_mod_count{};
  Ids r_normal_item_id{}, r_normal_item_count{}, r_rare_item_id{}, r_rare_item_count{};
  Ids r_legendary_item_id{}, r_legendary_item_count{}, r_spray_id{}, r_spray_count{};
  FIELDS(r_gold, r_chip, r_ball, r_ball_super, r_normal_mod_id, r_normal_mod_count, r_rare_mod_id, r_rare_mod_count,
         r_legendary_mod_id, r_legendary_mod_count, r_super_mod_id, r_super_mod_count, r_normal_item_id,
         r_normal_item_count, r_rare_item_id, r_rare_item_count, r_legendary_item_id, r_legendary_item_count,
         r_spray_id, r_spray_count)
};

// Takes the attachments of a mail. `from` and `detail` say where the mail came from. They aren't sent: `Succeed` stores
// them in the client's history.
struct MessageRecv : ServerRequest<MessageRecv, Attachments<int>> {
  static void Request(std::int64_t seq, RecordTypes::Place from, const std::string& detail, const Callback& callback);
  void Succeed() override;

 private:
  RecordTypes::Place origin{};
  std::string originDetail;
};

struct MessageRecvAll : ServerRequest<MessageRecvAll, Attachments<std::string>> {
  static void Request(const Callback& callback) { Post({{"EMPTY", ""}}, callback); }
  void Succeed() override;
};

struct NoticeList : ReadRequest<NoticeList> {
  static constexpr bool isQuiet = true;
  static constexpr bool isOfScene = false;
  static constexpr double minInterval = 300;
  std::optional<std::vector<int>> numbers;  // the newest first; nullopt: the stored notices stay
  std::vector<std::string> titles, date;
  int m_c = 0;  // number of unclaimed mails
  FIELDS_WITH(HttpHandler, numbers, titles, date, m_c)

  static inline engine::Event<> noticesStored;

  static void Request(const Callback& callback, const std::function<void()>& tooSoon = {});
  void Succeed() override;
};

struct NoticeContent : ServerRequest<NoticeContent> {
  std::string content;
  FIELDS_WITH(HttpHandler, content)

  static void Request(int number, const Callback& callback) { Post({{"number", number}}, callback); }
  // Shows no error if the notice was withdrawn, because the caller reports that.
  void Failed() override;
};

struct MissionReward : ServerRequest<MissionReward> {
  int number = 0;  // the slot, from 1
  int user_exp = 0, r_gold = 0, r_ball_super = 0;
  FIELDS_WITH(HttpHandler, number, user_exp, r_gold, r_ball_super)

  static void Request(int index, const Callback& callback) { Post({{"number", index + 1}}, callback); }
  void Succeed() override;
};

struct BannerChange : ServerRequest<BannerChange> {
  int banner_id = 0;
  FIELDS_WITH(HttpHandler, banner_id)

  static void Request(int banner, const Callback& callback) { Post({{"banner_id", banner}}, callback); }
  void Succeed() override;
};

// Gets a player's banner: "banner;clan;nickname;what the banner tells".
struct BannerInfo : ReadRequest<BannerInfo> {
  static constexpr bool isQuiet = true;
  std::string banner;
  FIELDS_WITH(HttpHandler, banner)

  static void Request(const std::string& nickname, const Callback& callback) {
    Post({{"nickname", nickname}}, callback);
  }
};

// Gets the player's own banner as it would be with `banner_id`.
struct BannerIdInfo : ReadRequest<BannerIdInfo> {
  std::string banner;
  FIELDS_WITH(HttpHandler, banner)

  static void Request(int banner_id, const Callback& callback) { Post({{"banner_id", banner_id}}, callback); }
};
