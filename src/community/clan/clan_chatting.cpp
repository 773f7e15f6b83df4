// The clan's chat on its screen: the lines, an input field, and buttons for phrases.
#include "community/chat/chat_log.h"
#include "community/chat/chat_messages.h"
#include "community/clan/chat.h"
#include "community/clan/clan_data.h"
#include "core/base/game_object.h"
#include "core/base/setting_manager.h"
#include "data/tables/macro_script.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "engine/ui/text_input.h"

using namespace engine;

namespace {

constexpr int CHAT_HIGH_GRAPHIC_MAX_COUNT = 100, CHAT_LOW_GRAPHIC_MAX_COUNT = 30;  // rows

int getChatMaxCount() {
  return SettingManager::Instance()->settingData.graphic == 1 ? CHAT_HIGH_GRAPHIC_MAX_COUNT
                                                              : CHAT_LOW_GRAPHIC_MAX_COUNT;
}

// Whether the chat's channel is ready. Connects to it if necessary.
bool canSpeak() {
  // CheckSocket only starts connecting, so the call that finds the channel closed can still return
  // false. The player then has to try again.
  ClanData::Instance()->CheckSocket();
  return ClanData::Instance()->isChannelReady();
}

// Shows the lines kept by ClanData and sends what the player writes or picks. A sent line isn't
// added here: rows come only from ClanData's list and its event.
class ClanChatting : public Component {
  LOCAL_COMPONENT(ClanChatting, Component)

  Ref<ChatLog> ChatScrollRect;
  Ref<TextInput> ChatInput;
  GameObject MacroChattingScrollContent, MacroChatTemplate;
  GameObject Offline;  // shown until the chat is connected
  FIELDS(ChatScrollRect, ChatInput, MacroChattingScrollContent, MacroChatTemplate, Offline)

  void onCreated() override {
    // The events are static members of ClanData, so listening needs no instance of it. New lines
    // are appended one by one, while a change of membership rebuilds the whole list.
    listen(ClanData::OnAddChatEvent, &ClanChatting::OnAddChat);
    listen(ClanData::OnChangeStateEvent, &ClanChatting::ClanChangeState);
    loadMacroChatsText();
  }
  void onEnabled() override { loadChat(); }
  void onFrame() override { Offline->setActive(!ClanData::Instance()->isChannelReady()); }
  void ClanChangeState(ClanData::State) { loadChat(); }

  // Clears the rows before filling them, because it runs at every opening and every change of
  // state; otherwise lines would appear twice. The call to CheckSocket also reopens a closed
  // channel.
  void loadChat() {
    ClanData::Instance()->CheckSocket();
    ChatScrollRect->clear();
    for (const ClanData::ChatData& line : ClanData::Instance()->chat_list) OnAddChat(line);
  }

  void OnAddChat(const ClanData::ChatData& line) {
    ChatScrollRect->showEnd();
    ChatScrollRect->addRow(getChatMaxCount())->get<Chat>()->setData(line);
  }

  void loadMacroChatsText() {
    // Makes one button for each clan phrase by copying the template.
    for (const TableRow<MacroScript>& phrase : MacroScript::GET_LIST(MacroScript::Clan)) {
      const GameObject button = copy(MacroChatTemplate, MacroChattingScrollContent);
      button->name = std::to_string(phrase->id);
      button->get<Text>()->setText(phrase->name);
      // The id is captured by value, because the handler runs long after this loop has ended. Only
      // the id is sent, so each receiver looks up the phrase in its own table.
      button->get<Button>()->clicked.add([id = phrase->id] {
        if (canSpeak()) Net::WebSocket::ClanMacroChat::REQ(id);
      });
      button->setActive(true);
    }
  }

  void Write() {
    const std::optional<std::string> line = lineToSend(*ChatInput);
    // Without a line, or before the channel is ready, the text stays in the field and can be sent
    // later.
    if (!line || !canSpeak()) return;
    Net::WebSocket::ClanChat::REQ(*line);
    ChatInput->setText("");
    ChatInput->focus();
  }
  OPERATIONS(Write)
};

}  // namespace
