// Requests for the player's inquiries to the support, and for its answers. `wr_time` is the server's time of writing.
#pragma once

#include <string>
#include <vector>

#include "net/server_request.h"

// The category and the state of an inquiry.
struct QuestionDefine {
  enum class QuestionSort {
    Account = 0,
    ConnectAndExecute = 1,
    Payment = 2,
    Bug = 3,
    Restore = 4,
    Suggest = 5,
    Event = 6,
    Etc = 7,
  };
  enum class QuestionState { NoCheck = 1, Check = 2, Check2 = 3, answer = 4 };
};

struct CustomerList : ReadRequest<CustomerList> {
  struct ListItem {
    int seq = 0;
    std::string subject, wr_time;
    QuestionDefine::QuestionState action_kind{};
    FIELDS(seq, subject, wr_time, action_kind)
  };
  std::vector<ListItem> list;
  int max_page = 0;
  FIELDS_WITH(HttpHandler, list, max_page)

  // Pages are counted from 1.
  static void Request(int page, const Callback& callback) { Post({{"page", page}}, callback); }
};

struct CustomerContent : ReadRequest<CustomerContent> {
  struct ListItem {
    int seq = 0;
    std::string contents, wr_time;
    FIELDS(seq, contents, wr_time)
  };
  int seq = 0;
  std::string subject, contents, nickname;
  QuestionDefine::QuestionSort kind{};
  std::string model, os_info, run_time, wr_time;
  QuestionDefine::QuestionState action_kind{};
  std::vector<ListItem> list;  // the answers
  FIELDS_WITH(HttpHandler, seq, subject, contents, nickname, kind, model, os_info, run_time, wr_time, action_kind, list)

  static void Request(int number, const Callback& callback) { Post({{"seq", number}}, callback); }
};

struct CustomerWrite : ServerRequest<CustomerWrite> {
  // `run_time` is when the problem occurred, as in "24-03-15 09:05:00", or empty. Pictures aren't sent.
  static void Request(const std::string& subject, const std::string& contents, QuestionDefine::QuestionSort kind,
                      const std::string& model, const std::string& os_info, const std::string& run_time,
                      const std::vector<std::string>& /*images*/, const Callback& callback) {
    Post({{"subject", subject},
          {"contents", contents},
          {"kind", int(kind)},
          {"model", model},
          {"os_info", os_info},
          {"run_time", run_time}},
         callback);
  }
  void Succeed() override;  // thanks the player
};
