#include "community/clan/clan_data.h"

#include "community/chat/macro_script.h"
#include "data/player/user_data.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "net/requests/chat_messages.h"

using namespace engine;

REGISTER(ClanData)

// Membership.

void ClanData::init(const std::string& name, const std::string& master, bool wait, const std::string& address) {
  chatAddress = address;
  setClanData(name, master, wait);
}

void ClanData::setClanData(const std::string& name, const std::string& master, bool wait) {
  clan_name = name;
  master_nickname = master;
  changeState(name.empty() ? None : wait ? JoinWait : Join);
}

void ClanData::changeState(State newState) {
  if (newState == state) return;
  if (state == Join) {
    chat_list.clear();
    connecting.stop();
    Nets::ResetClanChatting();
  }
  state = newState;
  if (state == Join) connectSocket();
  OnChangeStateEvent(state);
}

// The channel.

void ClanData::CheckSocket() {
  if (state == Join && !Nets::IsOpenClanChatting()) connectSocket();
}

void ClanData::connectSocket() {
  if (chatAddress.empty()) return;
  Nets::ResetClanChatting();
  Nets::CLAN_CHATTING().Open();
  connecting.stop();
  connecting = start(connect());
}

Sequence ClanData::connect() {
  co_await until(&Nets::IsOpenClanChatting);
  Net::WebSocket::Connect::REQ();
}

void ClanData::onDestroyed() { Nets::ResetClanChatting(); }

void ClanData::ConnectMember(const std::string& nickname) {
  if (std::ranges::count(connect_member_list, nickname) > 0) return;
  connect_member_list.push_back(nickname);
  OnChangeClanMember(nickname, true);
}

void ClanData::DisconnectMember(const std::string& nickname) {
  if (std::erase(connect_member_list, nickname) > 0) OnChangeClanMember(nickname, false);
}

// Lines.

void ClanData::RecvChat(const std::string& nickname, const std::string& msg) {
  AddChat(nickname == UserData::Instance()->Nickname ? General : Member, nickname, msg);
}

void ClanData::RecvChat(const std::string& nickname, int macroId) {
  if (const auto phrase = MacroScript::GET(macroId)) RecvChat(nickname, phrase->desc);
}

void ClanData::AddRecentChat(const std::string& nickname, int macroId) {
  if (const auto phrase = MacroScript::GET(macroId)) AddRecentChat(nickname, phrase->desc);
}

// So far the line names what was found, but not where.
void ClanData::AddLootingChat(const std::string& nickname, RecordTypes::Place, int mod_id, int item_id,
                              const std::string&, bool isRecent) {
  if (state != Join) return;
  if (const auto item = ItemScript::GET(item_id))
    AddChat(isRecent ? Recent : Event, nickname, item->GetNameWithColor());
  else if (const auto mod = ModScript::GET(mod_id))
    AddChat(isRecent ? Recent : Event, nickname, mod->GetNameWithColor());
}

void ClanData::AddChat(ChatKind kind, const std::string& nickname, const std::string& msg) {
  if (chat_list.size() >= CHATTING_LOG_MAX) chat_list.pop_front();
  chat_list.push_back({kind, nickname, msg, std::int64_t(Date::utcNow().toUnix())});
  OnAddChatEvent(chat_list.back());
}

bool ClanData::IsMaster() const { return master_nickname == UserData::Instance()->Nickname; }
