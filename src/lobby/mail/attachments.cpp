#include "lobby/mail/attachments.h"

using Kind = RecordTypes::Kind;

namespace {

void add(AddResourceData& goods, Kind kind, int id, int count) {
  const int copies = std::min(count, mostAttached);
  if (kind == Kind::Mod) goods.AddMod(id, copies);
  if (kind == Kind::Item) goods.AddItem(id, copies);
  if (kind == Kind::Spray) goods.AddSpray(id, copies);
}

}  // namespace

std::vector<RecordTypes::ItemInfo> attachmentsOf(const MessageData& mail) {
  std::vector<RecordTypes::ItemInfo> all{{Kind::Gold, 0, mail.gold},
                                         {Kind::Chip, 0, mail.chip},
                                         {Kind::Ball, 0, mail.ball},
                                         {Kind::BallSuper, 0, mail.ball_super}};
  for (const auto& slot : attachmentSlots())
    if (mail.*slot.id > 0) all.push_back({slot.kind, mail.*slot.id, mail.*slot.count});
  std::erase_if(all, [](const RecordTypes::ItemInfo& item) { return item.count < 1; });
  return all;
}

AddResourceData goodsOf(const MessageData& mail) {
  AddResourceData goods;
  goods.AddGold(mail.gold).AddChip(mail.chip).AddBall(mail.ball).AddBallSuper(mail.ball_super);
  for (const auto& slot : attachmentSlots()) add(goods, slot.kind, mail.*slot.id, mail.*slot.count);
  return goods;
}

AddResourceData goodsOf(const Attachments<int>& taken) {
  AddResourceData goods;
  goods.AddGold(taken.r_gold).AddChip(taken.r_chip).AddBall(taken.r_ball).AddBallSuper(taken.r_ball_super);
  for (const auto& slot : attachmentSlots()) add(goods, slot.kind, taken.*slot.takenId, taken.*slot.takenCount);
  return goods;
}
