// The window of the world chat, which can open above any scene. It creates rows only for the visible list, and runs on
// real time, because a battle behind it may be paused.
#pragma once

#include "community/chat/chatting_popup_manager.h"
#include "rules/chat.h"

class ChatLog;
class TabBar;

class ChattingPopupPanel : public engine::Component {
  COMPONENT(ChattingPopupPanel, engine::Component)
  using ChatData = ChattingPopupManager::ChatData;

  static constexpr int CHAT_HIGH_GRAPHIC_MAX_COUNT = chat::linesKept, CHAT_MID_GRAPHIC_MAX_COUNT = 60,
                       CHAT_LOW_GRAPHIC_MAX_COUNT = 30;
  static int chatMaxCount();  // maximum number of lines in a list, by the graphics setting

  void ReloadChatting();
  void AddChat(const ChatData& line);
  void onChangeAlram(bool on);

  void OnClickDivision(int index);
  void OnClickAlram();
  void OnClickSend();
  OPERATIONS(OnClickDivision, OnClickAlram, OnClickSend)

  engine::Ref<engine::Material> Grayscale;
  engine::Ref<engine::Image> AlramIcon;
  engine::Ref<engine::Text> AlramDesc;
  engine::Ref<TabBar> Divisions;
  engine::Ref<ChatLog> ChattingScroll;
  engine::Ref<engine::TextInput> ChattingInput;
  GameObject Offline;  // shown until the chat is connected
  FIELDS(Grayscale, AlramIcon, AlramDesc, Divisions, ChattingScroll, ChattingInput, Offline)

  void onEnabled() override;
  void onFrame() override;

 private:
  enum Division { All, Players, System };

  bool isInDivision(const ChatData& line) const;
  void addRow(const ChatData& line);

  Division nowDivision = All;
};
