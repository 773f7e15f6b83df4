// The eight slots in which a mail holds things with an id, and functions that return all of its contents.
#pragma once

#include <vector>

#include "data/player/add_resource_data.h"
#include "data/records/record_types.h"
#include "lobby/lobby_requests.h"

// Limit for the copies of a thing in one mail. When all mail is taken at once (MessageRecvAll), it limits the copies of
// all things in the same slot together. A player can own far fewer (thing::mostCopies).
inline constexpr int mostAttached = 99'999;

template <class Ids>
struct AttachmentSlot {
  RecordTypes::Kind kind;
  int rank;  // 0 for sprays, as all their ranks share one slot
  int MessageData::*id, MessageData::*count;
  Ids Attachments<Ids>::*takenId, Attachments<Ids>::*takenCount;  // the fields of a reply for this slot
};

template <class Ids = int>
const std::vector<AttachmentSlot<Ids>>& attachmentSlots() {
  using enum RecordTypes::Kind;
  using M = MessageData;
  using A = Attachments<Ids>;
  static const std::vector<AttachmentSlot<Ids>> slots{
      {Mod, 0, &M::normal_mod_id, &M::normal_mod_count, &A::r_normal_mod_id, &A::r_normal_mod_count},
      {Mod, 1, &M::rare_mod_id, &M::rare_mod_count, &A::r_rare_mod_id, &A::r_rare_mod_count},
      {Mod, 2, &M::legendary_mod_id, &M::legendary_mod_count, &A::r_legendary_mod_id, &A::r_legendary_mod_count},
      {Mod, 3, &M::super_mod_id, &M::super_mod_count, &A::r_super_mod_id, &A::r_super_mod_count},
      {Item, 0, &M::normal_item_id, &M::normal_item_count, &A::r_normal_item_id, &A::r_normal_item_count},
      {Item, 1, &M::rare_item_id, &M::rare_item_count, &A::r_rare_item_id, &A::r_rare_item_count},
      {Item, 2, &M::legendary_item_id, &M::legendary_item_count, &A::r_legendary_item_id, &A::r_legendary_item_count},
      {Spray, 0, &M::spray_id, &M::spray_count, &A::r_spray_id, &A::r_spray_count}};
  return slots;
}

std::vector<RecordTypes::ItemInfo> attachmentsOf(const MessageData& mail);  // in the order of display
AddResourceData goodsOf(const MessageData& mail);
AddResourceData goodsOf(const Attachments<int>& taken);
