// The state of the player's clan: membership, chat channel, chat lines, and the members who are online.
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
  static constexpr int CLAN_NAME_MAX = text_length::longestName;  // UTF-16 code units
  static constexpr int CLAN_GREETING_TEXT_MAX = text_length::longestClanGreeting;
  static constexpr int CLAN_JOIN_COUNT_MAX = clan::mostMembers;  // members
  static constexpr int CHATTING_LOG_MAX = 100;                   // lines

  enum State { None = 0, JoinWait = 1, Join = 2 };
  enum ChatKind { General = 0, Member = 1, Notice = 2, Recent = 3, Event = 4 };  // General: lines of the player
  struct ChatData {
    ChatKind kind = General;
    std::string nickname;
    std::string msg;            // ready to be shown: texts by players have passed through plainText
    std::int64_t msg_date = 0;  // when the line was received, Unix seconds
  };

  State state = None;
  std::string clan_name;  // also set while the player waits to be accepted
  std::string master_nickname;
  std::string chatAddress;
  int joinWaitCount = 0;           // number of applicants; the server sends it only to the master
  bool ExistNewChat = false;       // a line has arrived since the player last left the clan's view
  bool IsAddNotice = false;        // the chat has reminded the player of attendance and mission, if necessary
  std::deque<ChatData> chat_list;  // the oldest first
  std::vector<std::string> connect_member_list;

  static inline engine::Event<State> OnChangeStateEvent;
  static inline engine::Event<const ChatData&> OnAddChatEvent;
  static inline engine::Event<const std::string&, bool> OnChangeClanMember;  // sent with true if the member came online

  void init(const std::string& name, const std::string& master, bool wait, const std::string& address);
  // Does nothing if the name and the waiting state stay the same, even if the master has changed.
  void setClanData(const std::string& name, const std::string& master, bool wait);
  void endMembership() { setClanData("", "", false); }
  bool IsMaster() const;
  std::string GetJoinedClanName() const { return state == Join ? clan_name : ""; }
  void SetClanJoinWaitCount(int count) { joinWaitCount = count; }
  void CheckSocket();  // connects if the player is a member and the channel is closed
  bool isChannelReady() const;

  // Lines with an unknown phrase, mod or item are dropped.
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

  // Reports a find to the clan if it is valuable enough; without a clan, once the player has joined one.
  void ReqLooting(RecordTypes::Place place, int mod_id, int item_id, const std::string& data);

  void onDestroyed() override;

 private:
  void changeState(State newState);
  void connectSocket();
  engine::Sequence connect();
  engine::Sequence tellLooting(LootingData loot);
  void AddChat(ChatKind kind, const std::string& nickname, const std::string& msg);
  void markNewChat();

  engine::SequenceHandle connecting, reconnecting;
  engine::Ref<MainViews> mainviews;
};
