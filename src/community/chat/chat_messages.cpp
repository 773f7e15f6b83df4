#include "community/chat/chat_messages.h"

#include <algorithm>
#include <span>

#include "community/chat/chatting_popup_manager.h"
#include "community/chat/loot_words.h"
#include "community/clan/clan_data.h"
#include "core/tables/lang.h"
#include "core/ui/plain_text.h"
#include "core/ui/popup_message.h"
#include "data/player/user_data.h"
#include "data/tables/macro_script.h"
#include "engine/base/bytes.h"
#include "engine/base/log.h"
#include "engine/base/number.h"
#include "rules/errors.h"

namespace Net::WebSocket {

namespace {

using Chat = ChattingPopupManager;

const ReceivedMessages<NormalConnect, NormalChat, NormalChatReport, SystemChat> ofTheWorld;
const ReceivedMessages<Connect, ClanChat, ClanMacroChat, ClanEventChat, ExitMember> ofTheClan;

// Adds the recent lines. A line that can't be read is skipped.
void remember(const std::vector<NormalConnect::RecentData>& history, bool isAll) {
  for (const NormalConnect::RecentData& old : history) {
    const std::optional<Chat::ChatData> line =
        old.kind == Chat::Normal ? Chat::MAKE_NORMAL_CHAT_DATA(old.nickname, old.msg, old.time, true)
                                 : Chat::MAKE_CHAT_DATA(old.kind, old.nickname, old.data, old.time, true);
    if (line)
      Chat::Instance()->OnRecentChat(*line, isAll);
    else if (isAll)
      engine::logWarning("a line of the world chat is dropped: no such announcement");
  }
}

// Returns the line as the clan's chat shows it; nullopt if it can't be read.
std::optional<std::string> wordsOf(const Connect::OldChatData& old) {
  if (old.kind == old.text) return plainText(old.msg);
  if (old.kind != old.phrase)
    return wordsFor({.place = RecordTypes::Place(old.place),
                     .mod_id = old.item_id > 0 ? 0 : old.mod_id,
                     .item_id = old.item_id,
                     .data = old.data});
  const auto phrase = MacroScript::GET(engine::parseInt(old.msg).value_or(0));
  return phrase ? std::optional(phrase->desc) : std::nullopt;
}

// Returns the lines that the client lacks: after a reconnection, those since the last one that it has.
std::span<const Connect::OldChatData> unknownLines(const ClanData& clan, std::span<const Connect::OldChatData> recent) {
  const auto isNotice = [](const ClanData::ChatData& line) { return line.kind == ClanData::Notice; };
  const auto last = std::find_if_not(clan.chat_list.rbegin(), clan.chat_list.rend(), isNotice);
  if (last == clan.chat_list.rend()) return recent;
  const auto known = std::find_if(recent.rbegin(), recent.rend(), [&](const Connect::OldChatData& old) {
    return old.nickname == last->nickname && wordsOf(old) == last->msg;
  });
  return recent.last(std::size_t(known - recent.rbegin()));
}

void remember(ClanData& clan, const Connect::OldChatData& old) {
  if (old.kind == old.text)
    clan.AddRecentChat(old.nickname, old.msg);
  else if (old.kind == old.phrase)
    clan.AddRecentChat(old.nickname, engine::parseInt(old.msg).value_or(0));
  else
    clan.AddLootingChat(old.nickname, RecordTypes::Place(old.place), old.mod_id, old.item_id, old.data, true);
}

}  // namespace

// ---- World chat

void NormalConnect::REQ() { Send({{"nickname", UserData::Instance()->Nickname}}); }

void NormalConnect::Succeeded() {
  remember(t_h, true);
  remember(n_h, false);
  remember(s_h, false);
  Chat::Instance()->OnRecentChatEnd();
}

void NormalChat::Succeeded() {
  Chat::Instance()->OnAddNormalChat(Chat::MAKE_NORMAL_CHAT_DATA(nickname, msg, time, false));
}

void NormalChatReport::Succeeded() { PopupMessage::MSG_TOP_PARENT("", Lang::MSG("CHATTING_DECLARE_OK")); }

void SystemChat::REQ(Chat::Kind what, const std::string& chatData) {
  Send({{"kind", std::to_string(what)}, {"data", engine::toBase64(chatData)}});
}

void SystemChat::Succeeded() {
  const std::optional<Chat::ChatData> line = Chat::MAKE_CHAT_DATA(kind, nickname, data, time, false);
  if (!line) throw UnreadableReply("no such announcement");
  Chat::Instance()->OnAddSystemChat(*line);
}

// ---- Clan chat

void Connect::REQ() { Send({{"nickname", UserData::Instance()->Nickname}}); }

void Connect::Succeeded() {
  ClanData& clan = *ClanData::Instance();
  if (!nickname.empty()) return clan.ConnectMember(nickname);
  clan.SetClanJoinWaitCount(c_w);
  for (const OldChatData& old : unknownLines(clan, c_h)) remember(clan, old);
  clan.SetConnectedMembers(c_m_l);
}

void FailClanLine(const std::string& err_msg) {
  WebSocketMessage().Failed(err_msg);
  if (err_msg != codeOf(Error::LineRefused) && err_msg != codeOf(Error::CannotSave) &&
      err_msg != HttpAgent::ERROR_NOT_FOUND_SESSION)
    ClanData::Instance()->endMembership();
}

void ClanChat::Succeeded() { ClanData::Instance()->RecvChat(nickname, msg); }
void ClanMacroChat::Succeeded() { ClanData::Instance()->RecvChat(nickname, MacroScript::sentId(msg)); }

void ClanEventChat::Succeeded() {
  ClanData::Instance()->AddLootingChat(nickname, RecordTypes::Place(place), mod_id, item_id, data, false);
}

void ExitMember::Succeeded() { ClanData::Instance()->DisconnectMember(nickname); }

}  // namespace Net::WebSocket
