#include "community/chat/chatting_popup_manager.h"

#include "engine/base/bytes.h"
#include "engine/base/date.h"
#include "net/requests/chat_messages.h"

using namespace engine;

REGISTER(ChattingPopupManager)

namespace {

constexpr float checkInterval = 300;  // seconds
constexpr double oldestLine = 7200;   // seconds
constexpr std::size_t mostLines = 100;

}  // namespace

ChattingPopupManager::ChatData ChattingPopupManager::MAKE_NORMAL_CHAT_DATA(const std::string& nickname,
                                                                           const std::string& msg, int time,
                                                                           bool isRecent) {
  return {Normal, nickname, msg, time, isRecent, ""};
}

std::optional<ChattingPopupManager::ChatData> ChattingPopupManager::MAKE_CHAT_DATA(Kind kind,
                                                                                   const std::string& nickname,
                                                                                   const std::string& data, int time,
                                                                                   bool isRecent) {
  const std::optional<std::string> payload = fromBase64(data);
  if (!payload || kind < Normal || kind > Looting) return std::nullopt;
  return ChatData{kind, nickname, "", time, isRecent, *payload};
}

// The connection.

void ChattingPopupManager::Init(const std::string& address) {
  chatAddress = address;
  cancelAll();
  if (chatAddress.empty()) return;
  connectSocket();
  every(checkInterval, checkInterval, &ChattingPopupManager::CheckSocket);
}

void ChattingPopupManager::CheckSocket() {
  if (!Nets::IsOpenGameChatting()) connectSocket();
}

void ChattingPopupManager::connectSocket() {
  Nets::ResetGameChatting();
  Nets::GAME_CHATTING().Open();
  connecting.stop();
  connecting = start(connect());
}

// The server's answer brings the lines back.
Sequence ChattingPopupManager::connect() {
  co_await until(&Nets::IsOpenGameChatting);
  for (std::deque<ChatData>* const lines : {&AllChatDataList, &NormalChatDataList, &SystemChatDataList}) lines->clear();
  Net::WebSocket::NormalConnect::REQ();
}

void ChattingPopupManager::onDestroyed() { Nets::ResetGameChatting(); }

// Lines.

void ChattingPopupManager::OnRecentChat(const ChatData& line, bool isAll) {
  if (Date::utcNow().toUnix() - line.time >= oldestLine) return;
  (isAll ? AllChatDataList : line.kind == Normal ? NormalChatDataList : SystemChatDataList).push_back(line);
}

void ChattingPopupManager::add(const ChatData& line, std::deque<ChatData>& ofItsKind) {
  for (std::deque<ChatData>* const lines : {&AllChatDataList, &ofItsKind}) {
    lines->push_back(line);
    while (lines->size() > mostLines) lines->pop_front();
  }
}
