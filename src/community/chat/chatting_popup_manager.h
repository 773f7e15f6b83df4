// The chat of all players: its connection, its lines, and the announcements about the player's finds and progress.
#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "core/base/singleton.h"
#include "data/records/record_types.h"
#include "rules/chat.h"

class AddResourceData;
class ChattingPopupPanel;

struct LootingData;

class ChattingPopupManager : public Singleton<ChattingPopupManager> {
  COMPONENT(ChattingPopupManager, Singleton<ChattingPopupManager>)

  using Kind = chat::Kind;
  using enum chat::Kind;

  using LootingData = ::LootingData;
  struct ChatData {
    Kind kind = Normal;
    std::string nickname;
    std::string contents;   // a player's text as typed, or an announcement's with colour tags
    std::int64_t time = 0;  // Unix seconds
    bool isRecent = false;  // sent before the player entered the chat
    std::string data;       // an announcement's data
  };
  struct UpgradeData {
    int hero_id = 0;
    int value = 0;  // the new rank or tech
    FIELDS(hero_id, value)
  };
  static ChatData MAKE_NORMAL_CHAT_DATA(const std::string& nickname, const std::string& msg, std::int64_t time,
                                        bool isRecent);
  // Returns nullopt if the kind, or anything that the data names, doesn't exist. `data` is in Base64.
  static std::optional<ChatData> MAKE_CHAT_DATA(Kind kind, const std::string& nickname, const std::string& data,
                                                std::int64_t time, bool isRecent);
  // Returns the ids of the one or five heroes that a review is about; empty if the data isn't a review's.
  static std::vector<int> reviewedHeroes(const std::string& data);

  // These announce an event to all players: finds only if they are rare, upgrades only at the levels in UP_GRADE_LIST.
  static constexpr std::array UP_GRADE_LIST{70, 75, 80, 85, 90, 95, 99};
  void AddLooting(RecordTypes::Place place, const AddResourceData& resource, const std::string& data);
  void AddRankUp(int heroId, int resultRank);
  void AddTechUp(int heroId, int resultTech);
  void AddReview(int heroId);
  void AddReview(int id1, int id2, int id3, int id4, int id5);

  std::string chatAddress;
  std::deque<ChatData> AllChatDataList, NormalChatDataList, SystemChatDataList;  // oldest first
  bool AlramOn = true;  // whether announcements pop up as toasts

  // Connects, and regularly checks the connection to reconnect if necessary.
  void Init(const std::string& address);
  void CheckSocket();
  bool isChannelReady() const;

  void OnRecentChat(const ChatData& line, bool isAll);
  void OnRecentChatEnd();
  void OnAddNormalChat(const ChatData& line) { add(line, NormalChatDataList); }
  void OnAddSystemChat(const ChatData& line);

  void ReloadChattingPanel();  // creates the panel again; called after each loading
  void OnChattingPanel();
  void CloseChattingPanel();
  void SetAlramPanel(const GameObject& toast);  // the current screen's toast; nullptr destroys the previous one

  // Returns false if there is no connection, and connects then.
  bool OnClickSend(const std::string& text);
  void OnClickAlram();
  void OnClickDeclare(const ChatData& line);

  void onDestroyed() override;

 private:
  void connectSocket();
  engine::Sequence connect();
  void add(const ChatData& line, std::deque<ChatData>& ofItsKind);
  bool checkAlramShow(const ChatData& line) const;
  engine::Sequence OnAlram(std::string text);

  engine::SequenceHandle connecting, reconnecting, coAlram;
  engine::Ref<ChattingPopupPanel> panel;
  GameObject ChattingAlramPanel;
};
