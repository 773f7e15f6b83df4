// One mail of the mailbox, as the server sends it. An id or amount of 0 means that nothing of the kind is attached.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/fields.h"

struct MessageData {
  std::int64_t seq = 0;
  std::string sender, subject, contents;
  int kind = 0;  // where the mail comes from, a RecordTypes::Place
  int gold = 0, chip = 0, ball = 0, ball_super = 0;
  int normal_mod_id = 0, normal_mod_count = 0;
  int rare_mod_id = 0, rare_mod_count = 0;
  int legendary_mod_id = 0, legendary_mod_count = 0;
  int super_mod_id = 0, super_mod_count = 0;
  int normal_item_id = 0, normal_item_count = 0;
  int rare_item_id = 0, rare_item_count = 0;
  int legendary_item_id = 0, legendary_item_count = 0;
  int spray_id = 0, spray_count = 0;
  std::string send_date, delete_date;  // UTC
  std::int64_t remain_time = 0;        // seconds until it is deleted
  FIELDS(seq, sender, subject, contents, kind, gold, chip, ball, ball_super, normal_mod_id, normal_mod_count,
         rare_mod_id, rare_mod_count, legendary_mod_id, legendary_mod_count, super_mod_id, super_mod_count,
         normal_item_id, normal_item_count, rare_item_id, rare_item_count, legendary_item_id, legendary_item_count,
         spray_id, spray_count, send_date, delete_date, remain_time)
};
