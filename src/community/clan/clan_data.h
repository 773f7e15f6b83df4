// The player's clan: whether there is one, its channel, what was said there and who is present. So far it has no
// screens, and tells the clan of no find.
#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "core/base/singleton.h"
#include "data/records/record_types.h"
#include "engine/base/event.h"

class ClanData : public Singleton<ClanData> {
  COMPONENT(ClanData, Singleton<ClanData>)

  static constexpr int CLAN_CREATE_PRICE = 3000;  // gold
  static constexpr int CLAN_NAME_MAX = 12;        // characters
  static constexpr int CLAN_GREETING_TEXT_MAX = 256;
  static constexpr int CLAN_JOIN_COUNT_MAX = 30;  // members
  static constexpr int CHATTING_LOG_MAX = 100;    // lines

  enum State { None = 0, JoinWait = 1, Join = 2 };
  enum ChatKind { General = 0, Member = 1, Notice = 2, Recent = 3, Event = 4 };  // General: the player's own
  struct ChatData {
    ChatKind kind = General;
    std::string nickname, msg;
    std::int64_t msg_date = 0;  // when it came here, in Unix seconds
  };

  State state = None;
  std::string clan_name;  // also while the player waits to be let in
  std::string master_nickname;
  std::string chatAddress;
  int joinWaitCount = 0;
  bool ExistNewChat = false;       // something was said while the player looked elsewhere
  std::deque<ChatData> chat_list;  // the oldest first
  std::vector<std::string> connect_member_list;

  static inline engine::Event<State> OnChangeStateEvent;
  static inline engine::Event<const ChatData&> OnAddChatEvent;
  static inline engine::Event<const std::string&, bool> OnChangeClanMember;  // who came or left

  void init(const std::string& name, const std::string& master, bool wait, const std::string& address);
  void setClanData(const std::string& name, const std::string& master, bool wait);
  bool IsMaster() const;
  void SetClanJoinWaitCount(int count) { joinWaitCount = count; }
  void CheckSocket();  // connects a member whose channel is closed

  // A phrase, mod or item that doesn't exist gives no line.
  void RecvChat(const std::string& nickname, const std::string& msg);
  void RecvChat(const std::string& nickname, int macroId);
  void AddRecentChat(const std::string& nickname, const std::string& msg) { AddChat(Recent, nickname, msg); }
  void AddRecentChat(const std::string& nickname, int macroId);
  void AddLootingChat(const std::string& nickname, RecordTypes::Place place, int mod_id, int item_id,
                      const std::string& data, bool isRecent);

  void ConnectMember(const std::string& nickname);
  void DisconnectMember(const std::string& nickname);

  // Tells the clan of a find, when it is worth telling.
  void ReqLooting(RecordTypes::Place /*place*/, int /*mod_id*/, int /*item_id*/, const std::string& /*data*/) {}

  void onDestroyed() override;

 private:
  void changeState(State newState);
  void connectSocket();
  engine::Sequence connect();
  void AddChat(ChatKind kind, const std::string& nickname, const std::string& msg);

  engine::SequenceHandle connecting;
};
