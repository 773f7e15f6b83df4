/*
 * Builds mails with gifts and the letters that wrap them. The functions stack: thankForFirstWeek
 * picks the texts by language, sendLetter adds sender and text, and sendGift sends the goods and
 * fills the mail's attachment slots. Both sendGift and sendLetter edit the last mail of the
 * account, so nothing may add another in between.
 */
#include "server/letters.h"

#include "core/tables/lang.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "lobby/mail/attachments.h"
#include "server/account.h"
#include "server/game_tables.h"

using Kind = thing::Kind;

namespace {

void attach(MessageData& mail, Kind kind, int rank, int id) {
  for (const auto& slot : attachmentSlots()) {
    // An id of 0 marks a free slot. For mods 201, 201 and 202 of one rank, the slot takes 201,
    // counts to 2, and 202 is passed over.
    if (slot.kind != kind || slot.rank != rank || (mail.*slot.id != 0 && mail.*slot.id != id)) continue;
    mail.*slot.id = id;
    ++(mail.*slot.count);
  }
}

}  // namespace

// The result refers into `texts` or to a static empty string, so `texts` must outlive it.
const std::string& inLanguageOf(const Account& account, const std::vector<std::string>& texts) {
  static const std::string none;
  for (const auto language : {std::size_t(account.language), std::size_t(Lang::eng)})
    if (language < texts.size()) return texts[language];
  return none;
}

void sendGift(Account& account, const GameTables& tables, RecordTypes::Place from, const Goods& gift) {
  account.send(from, gift);
  MessageData& mail = account.mail.back();
  for (const int id : gift.mod) attach(mail, Kind::Mod, tables.mods.named(id).Rank, id);
  for (const int id : gift.item) attach(mail, Kind::Item, tables.items.named(id).Rank, id);
  for (const int id : gift.spray) attach(mail, Kind::Spray, 0, id);
}

void sendLetter(Account& account, const GameTables& tables, const std::string& subject, const std::string& contents,
                const Goods& gift) {
  sendGift(account, tables, RecordTypes::Place::MessageAdmin, gift);
  MessageData& mail = account.mail.back();
  mail.sender = "Spilled Ink";
  mail.subject = subject;
  mail.contents = contents;
}

void thankForFirstWeek(Account& account, const GameTables& tables) {
  const ServerNotice& letter = tables.firstWeekLetter;
  sendLetter(account, tables, inLanguageOf(account, letter.title), inLanguageOf(account, letter.content),
             Goods().AddMod(201).AddItem(101).AddSpray(1));
}
