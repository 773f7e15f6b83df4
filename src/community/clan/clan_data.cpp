/*
 * Keeps the membership, the channel and the lines of the clan in step. Changes of membership go
 * through changeState, which tears down everything tied to the old clan and connects for the new
 * one. Received lines are turned into text, stored in a limited list and published as events, so
 * that views can follow without being known here. Sending requires isChannelReady, which is true
 * only after the socket has opened and the request to connect has been sent.
 */
#include "community/clan/clan_data.h"

#include "community/chat/chat_messages.h"
#include "community/chat/loot_words.h"
#include "core/tables/lang.h"
#include "core/ui/plain_text.h"
#include "data/player/user_data.h"
#include "data/tables/macro_script.h"
#include "engine/base/log.h"
#include "engine/scene/world.h"
#include "lobby/main_views.h"
#include "lobby/ui_view_manager.h"

using namespace engine;

REGISTER(ClanData)

namespace {

constexpr float entryTime = 1;  // seconds to wait after connecting before a find is reported

void dropLine(const std::string& what) { logWarning("a line of the clan is dropped: it names no " + what); }

}  // namespace

// ---- Membership

void ClanData::init(const std::string& name, const std::string& master, bool wait, const std::string& address) {
  // The address must be set before the state changes, because connectSocket does nothing while it
  // is empty. Ending the membership first forces a fresh start even if the name is the same;
  // setClanData alone would return early.
  chatAddress = address;
  endMembership();
  setClanData(name, master, wait);
}

void ClanData::setClanData(const std::string& name, const std::string& master, bool wait) {
  const State newState = name.empty() ? None : wait ? JoinWait : Join;
  if (name == clan_name && newState == state) return;
  clan_name = name;
  master_nickname = master;
  changeState(newState);
}

void ClanData::changeState(State newState) {
  if (newState == state) return;
  // Cleans up while the state is still Join. Both sequences are stopped before the channel is
  // reset, so that neither goes on working for the old clan.
  if (state == Join) {
    IsAddNotice = ExistNewChat = false;
    chat_list.clear();
    SetConnectedMembers({});
    connecting.stop();
    reconnecting.stop();
    Nets::ResetClanChatting();
  }
  state = newState;
  if (state == Join) {
    connectSocket();
    // Keeps watching the channel during the membership and calls CheckSocket to reopen it.
    reconnecting = start(Nets::keepOpen(&Nets::IsOpenClanChatting, [this] { CheckSocket(); }));
  }
  OnChangeStateEvent(state);
}

bool ClanData::IsMaster() const { return master_nickname == UserData::Instance()->Nickname; }

// ---- Channel

void ClanData::CheckSocket() {
  if (state == Join && Nets::CLAN_CHATTING().IsClosed()) connectSocket();
}

// The server refuses everything that is sent before `Connect`, and a refusal ends the membership.
bool ClanData::isChannelReady() const { return Nets::IsOpenClanChatting() && !connecting.running(); }

void ClanData::connectSocket() {
  if (chatAddress.empty()) return;
  Nets::ResetClanChatting();
  Nets::CLAN_CHATTING().Open();
  // An earlier attempt may still be waiting for the socket. Stopping it keeps two sequences from
  // both sending Connect.
  connecting.stop();
  connecting = start(connect());
}

Sequence ClanData::connect() {
  co_await until(&Nets::IsOpenClanChatting);
  Net::WebSocket::Connect::REQ();
}

void ClanData::onDestroyed() { Nets::ResetClanChatting(); }

void ClanData::SetConnectedMembers(const std::vector<std::string>& present) {
  // Loops over a copy, because DisconnectMember erases from the list itself. If A and B are listed
  // and B and C are present, A is reported as gone and C as new, while B causes no event.
  for (const std::string& member : std::vector(connect_member_list))
    if (std::ranges::count(present, member) == 0) DisconnectMember(member);
  for (const std::string& member : present) ConnectMember(member);
}

void ClanData::ConnectMember(const std::string& nickname) {
  if (std::ranges::count(connect_member_list, nickname) > 0) return;
  connect_member_list.push_back(nickname);
  OnChangeClanMember(nickname, true);
}

void ClanData::DisconnectMember(const std::string& nickname) {
  if (std::erase(connect_member_list, nickname) > 0) OnChangeClanMember(nickname, false);
}

// ---- Finds

void ClanData::ReqLooting(RecordTypes::Place place, int mod_id, int item_id, const std::string& data) {
  const LootingData loot{.place = place, .mod_id = mod_id, .item_id = item_id, .data = sharedData(place, data)};
  if (isWorthTelling(loot)) start(tellLooting(loot));
}

// Waits until a clan's channel is ready, even if it is that of the next clan.
Sequence ClanData::tellLooting(LootingData loot) {
  // The channel can close again during the extra second, so readiness is tested once more before
  // sending. The find is held by value, because this sequence outlives the call that started it.
  while (!isChannelReady()) {
    CheckSocket();
    co_await until([this] { return isChannelReady(); });
    co_await seconds(entryTime);
  }
  Net::WebSocket::ClanEventChat::REQ(int(loot.place), loot.mod_id, loot.item_id, loot.data);
}

void ClanData::AddLootingChat(const std::string& nickname, RecordTypes::Place place, int mod_id, int item_id,
                              const std::string& data, bool isRecent) {
  if (state != Join) return;
  // If both ids arrive, the item wins. The mod's id has to be cleared for that, because wordsFor
  // looks for mods first.
  const std::optional<std::string> words =
      wordsFor({.place = place, .mod_id = item_id > 0 ? 0 : mod_id, .item_id = item_id, .data = data});
  if (!words) return dropLine("find");
  AddChat(isRecent ? Recent : Event, nickname, *words);
  markNewChat();
}

// ---- Lines

void ClanData::RecvChat(const std::string& nickname, const std::string& msg) {
  // Text by players passes through plainText before it is stored, because rows show the message
  // unchanged.
  AddChat(nickname == UserData::Instance()->Nickname ? General : Member, nickname, plainText(msg));
  markNewChat();
}

void ClanData::RecvChat(const std::string& nickname, int macroId) {
  const auto phrase = MacroScript::GET(macroId);
  phrase ? RecvChat(nickname, phrase->desc) : dropLine("phrase");
}

// Lines from before the player entered don't count as new, so markNewChat isn't called.
void ClanData::AddRecentChat(const std::string& nickname, const std::string& msg) {
  AddChat(Recent, nickname, plainText(msg));
}

void ClanData::AddRecentChat(const std::string& nickname, int macroId) {
  const auto phrase = MacroScript::GET(macroId);
  phrase ? AddRecentChat(nickname, phrase->desc) : dropLine("phrase");
}

void ClanData::AddNoticeChat(const std::string& text) { AddChat(Notice, Lang::MSG("CLAN"), text); }

// Adds a line and drops the oldest beyond CHATTING_LOG_MAX. Lines of every kind count, so that repeated finds can't
// fill the memory.
void ClanData::AddChat(ChatKind kind, const std::string& nickname, const std::string& msg) {
  // With 100 lines stored, the oldest goes before the new one is added, so the list never exceeds
  // the limit.
  if (chat_list.size() >= CHATTING_LOG_MAX) chat_list.pop_front();
  chat_list.push_back({kind, nickname, msg, std::int64_t(Date::utcNow().toUnix())});
  OnAddChatEvent(chat_list.back());
}

void ClanData::markNewChat() {
  const Ref<UIViewManager> views = UIViewManager::Instance();
  if (!views || views->NowView() == View::clan_info) return;
  ExistNewChat = true;
  if (!mainviews) mainviews = findFirst<MainViews>();
  if (mainviews) mainviews->ClanNewMarkShow(true);
}
