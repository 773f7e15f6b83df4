/*
 * Shows one of the chat's three lists and passes the player's input on to ChattingPopupManager,
 * which owns the lines and the connection. Opening the window or choosing a tab rebuilds the rows
 * from the manager's list; after that, AddChat appends single lines that belong to the visible
 * tab. While the window is inactive both do nothing, so the rebuild on opening is what brings in
 * the lines missed meanwhile.
 */
#include "community/chat/chatting_popup_panel.h"

#include "community/chat/chat_log.h"
#include "community/chat/game_chat.h"
#include "core/base/setting_manager.h"
#include "core/ui/tab_bar.h"
#include "data/player/user_data.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/ui/text_input.h"

using namespace engine;

REGISTER(ChattingPopupPanel)

int ChattingPopupPanel::chatMaxCount() {
  const int graphic = SettingManager::Instance()->settingData.graphic;
  return graphic == 2   ? CHAT_HIGH_GRAPHIC_MAX_COUNT
         : graphic == 1 ? CHAT_MID_GRAPHIC_MAX_COUNT
                        : CHAT_LOW_GRAPHIC_MAX_COUNT;
}

// Selects the current tab again, which also rebuilds the rows.
void ChattingPopupPanel::onEnabled() {
  ChattingPopupManager::Instance()->CheckSocket();
  OnClickDivision(nowDivision);
}

void ChattingPopupPanel::onFrame() { Offline->setActive(!ChattingPopupManager::Instance()->isChannelReady()); }

// ---- Lines

void ChattingPopupPanel::OnClickDivision(int index) {
  nowDivision = Division(index);
  Divisions->select(index);
  ReloadChatting();
}

void ChattingPopupPanel::ReloadChatting() {
  if (!activeAndEnabled()) return;
  const ChattingPopupManager& chat = *ChattingPopupManager::Instance();
  // The order must match Division, whose value is the index: All is 0, Players 1 and System 2. An
  // index outside this range makes `at` throw.
  const std::array lists{&chat.AllChatDataList, &chat.NormalChatDataList, &chat.SystemChatDataList};
  ChattingScroll->clear();
  ChattingScroll->Silence->getInChildren<Text>()->setText(
      Lang::MSG(nowDivision == System ? "CHATTING_NO_NEWS" : "CHATTING_SILENCE"));
  for (const ChatData& line : *lists.at(nowDivision)) addRow(line);
}

void ChattingPopupPanel::AddChat(const ChatData& line) {
  if (!activeAndEnabled() || !isInDivision(line)) return;
  addRow(line);
  // The list jumps to its end only for the player's own lines, so that lines by others don't
  // interrupt reading further up. The row must exist before that.
  if (line.nickname == UserData::Instance()->Nickname) ChattingScroll->showEnd();
}

bool ChattingPopupPanel::isInDivision(const ChatData& line) const {
  return nowDivision == All || nowDivision == (line.kind == ChattingPopupManager::Normal ? Players : System);
}

void ChattingPopupPanel::addRow(const ChatData& line) {
  ChattingScroll->addRow(chatMaxCount())->get<GameChat>()->SetData(line);
}

void ChattingPopupPanel::OnClickSend() {
  const std::optional<std::string> line = lineToSend(*ChattingInput);
  // The input is cleared only once the manager has accepted the line, so a refused text stays in
  // the field.
  if (!line || !ChattingPopupManager::Instance()->OnClickSend(*line)) return;
  ChattingInput->setText("");
  ChattingInput->focus();
}

// ---- Switch for toasts

void ChattingPopupPanel::OnClickAlram() { ChattingPopupManager::Instance()->OnClickAlram(); }

void ChattingPopupPanel::onChangeAlram(bool on) {
  AlramIcon->setMaterial(on ? nullptr : Grayscale);
  AlramDesc->setText(Lang::MSG(on ? "CHATTING_ALRAM_ON" : "CHATTING_ALRAM_OFF"));
}
