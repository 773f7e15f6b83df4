// The clan's chat on its screen: the lines, a field to write in, and the quick phrases.
#pragma once

#include "community/clan/clan_data.h"
#include "core/base/game_object.h"

class ChatLog;

class ClanChatting : public engine::Component {
  COMPONENT(ClanChatting, engine::Component)

  static constexpr int CHAT_HIGH_GRAPHIC_MAX_COUNT = 100, CHAT_LOW_GRAPHIC_MAX_COUNT = 30;  // rows
  static int getChatMaxCount();

  void Write();
  OPERATIONS(Write)

  engine::Ref<ChatLog> ChatScrollRect;
  engine::Ref<engine::TextInput> ChatInput;
  GameObject MacroChattingScrollContent, MacroChatTemplate;
  FIELDS(ChatScrollRect, ChatInput, MacroChattingScrollContent, MacroChatTemplate)

  void onCreated() override;
  void onEnabled() override { loadChat(); }

 private:
  void loadChat();
  void loadMacroChatsText();
  void OnAddChat(const ClanData::ChatData& line);
  void ClanChangeState(ClanData::State) { loadChat(); }
};
