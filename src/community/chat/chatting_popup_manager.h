// The chat of all players: its connection and its lines. So far it has no panel, announces nothing, and puts the game's
// announcements into no words.
#pragma once

#include <deque>
#include <optional>
#include <string>

#include "core/base/game_object.h"
#include "core/base/singleton.h"
#include "data/records/record_types.h"
#include "lobby/not_yet.h"

class AddResourceData;

class ChattingPopupManager : public Singleton<ChattingPopupManager> {
  COMPONENT(ChattingPopupManager, Singleton<ChattingPopupManager>)

  // All but the first are announcements of the game.
  enum Kind : int { Normal = 0, Macro = 1, Event = 2, Review = 3, WeekReward = 4, RankUp = 5, TechUp = 6, Looting = 7 };

  struct ChatData {
    Kind kind = Normal;
    std::string nickname;
    std::string contents;   // what is shown
    int time = 0;           // Unix seconds
    bool isRecent = false;  // it was said before the player came
    std::string data;       // what an announcement is about
  };
  static ChatData MAKE_NORMAL_CHAT_DATA(const std::string& nickname, const std::string& msg, int time, bool isRecent);
  // None for a kind that doesn't exist, or data that is no Base64.
  static std::optional<ChatData> MAKE_CHAT_DATA(Kind kind, const std::string& nickname, const std::string& data,
                                                int time, bool isRecent);

  std::string chatAddress;
  std::deque<ChatData> AllChatDataList, NormalChatDataList, SystemChatDataList;  // the oldest first

  // Connects, and does so again whenever the connection is found closed.
  void Init(const std::string& address);
  void CheckSocket();

  void OnRecentChat(const ChatData& line, bool isAll);
  void OnAddNormalChat(const ChatData& line) { add(line, NormalChatDataList); }
  void OnAddSystemChat(const ChatData& line) { add(line, SystemChatDataList); }

  void OnChattingPanel() { TellNotYetWritten(); }
  void CloseChattingPanel() {}
  void SetAlramPanel(const GameObject&) {}  // where a screen wants new lines told
  void ReloadChattingPanel() {}             // after every load
  // Tells everybody of a find, or of a hero that reached a rank or tech, when it is worth telling.
  void AddLooting(RecordTypes::Place /*place*/, const AddResourceData& /*resource*/, const std::string& /*data*/) {}
  void AddRankUp(int /*heroId*/, int /*resultRank*/) {}
  void AddTechUp(int /*heroId*/, int /*resultTech*/) {}

  void onDestroyed() override;

 private:
  void connectSocket();
  engine::Sequence connect();
  void add(const ChatData& line, std::deque<ChatData>& ofItsKind);

  engine::SequenceHandle connecting;
};
