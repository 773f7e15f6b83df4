// The player's clan: whether there is one, its channel, what was said there and who is present.
#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "core/base/singleton.h"
#include "data/records/record_types.h"
#include "engine/base/event.h"
#include "rules/clans.h"
#include "rules/text_lengths.h"

class MainViews;
struct LootingData;

class ClanData : public Singleton<ClanData> {
  COMPONENT(ClanData, Singleton<ClanData>)

  static constexpr int CLAN_CREATE_PRICE = clan::price;           // gold
  static constexpr int CLAN_NAME_MAX = text_length::longestName;  // 16-bit units
  static constexpr int CLAN_GREETING_TEXT_MAX = text_length::longestClanGreeting;
  static constexpr int CLAN_JOIN_COUNT_MAX = clan::mostMembers;  // members
  static constexpr int CHATTING_LOG_MAX = 100;                   // lines

  enum State { None = 0, JoinWait = 1, Join = 2 };
  enum ChatKind { General = 0, Member = 1, Notice = 2, Recent = 3, Event = 4 };  // General: the player's own
  struct ChatData {
    ChatKind kind = General;
    std::string nickname;
    std::string msg;            // fit to be shown: a player's marks stand as letters
    std::int64_t msg_date = 0;  // when it came here, in Unix seconds
  };

  State state = None;
  std::string clan_name;  // also while the player waits to be let in
  std::string master_nickname;
  std::string chatAddress;
  int joinWaitCount = 0;           // which the server tells only the master
  bool ExistNewChat = false;       // something was said while the player looked elsewhere
  bool IsAddNotice = false;        // attendance and mission were pointed out in this membership
  std::deque<ChatData> chat_list;  // the oldest first
  std::vector<std::string> connect_member_list;

  static inline engine::Event<State> OnChangeStateEvent;
  static inline engine::Event<const ChatData&> OnAddChatEvent;
  static inline engine::Event<const std::string&, bool> OnChangeClanMember;  // who came or left
  static inline engine::Event<> OnChangeJoinWaitCount;

  void init(const std::string& name, const std::string& master, bool wait, const std::string& address);
  // Nothing changes, not even the master, while the name and the waiting stay the same.
  void setClanData(const std::string& name, const std::string& master, bool wait);
  void endMembership() { setClanData("", "", false); }
  bool IsMaster() const;
  std::string GetJoinedClanName() const { return state == Join ? clan_name : ""; }
  void SetClanJoinWaitCount(int count);
  void CheckSocket();  // connects a member whose channel is closed
  bool isChannelReady() const;

  // A phrase, mod or item that doesn't exist gives no line.
  void RecvChat(const std::string& nickname, const std::string& msg);
  void RecvChat(const std::string& nickname, int macroId);
  void AddRecentChat(const std::string& nickname, const std::string& msg);
  void AddRecentChat(const std::string& nickname, int macroId);
  void AddNoticeChat(const std::string& text);
  void AddLootingChat(const std::string& nickname, RecordTypes::Place place, int mod_id, int item_id,
                      const std::string& data, bool isRecent);

  void SetConnectedMembers(const std::vector<std::string>& present);
  void ConnectMember(const std::string& nickname);
  void DisconnectMember(const std::string& nickname);

  // Tells the clan of a find, when it is worth telling.
  void ReqLooting(RecordTypes::Place place, int mod_id, int item_id, const std::string& data);

  void onDestroyed() override;

 private:
  void changeState(State newState);
  void connectSocket();
  engine::Sequence connect();
  engine::Sequence tellLooting(LootingData loot);
  void AddChat(ChatKind kind, const std::string& nickname, const std::string& msg);
  void markNewChat();

  engine::SequenceHandle connecting;
  engine::Ref<MainViews> mainviews;
};
