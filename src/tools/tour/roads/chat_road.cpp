// The world chat, and the record card beside it in the top bar.
#include "community/chat/chatting_popup_manager.h"
#include "data/player/add_resource_data.h"
#include "engine/base/bytes.h"
#include "tools/tour/road.h"

namespace {

// The first half shows the chat in the lobby, the second shows it during a battle.
void travel(Traveller& player) {
  player.arrive();
  ChattingPopupManager& chat = *ChattingPopupManager::Instance();
  player.go("ChatButton").look("silence");
  player.type("ChattingInput", "Hello! 안녕! ¡Hola! 你好！").go("Writing/Send");
  chat.AddRankUp(1, 70);
  chat.AddLooting(RecordTypes::Place::World, AddResourceData().AddMod(401), "3,1");
  chat.AddReview(1, 2, 3, 4, 5);
  // A review is sent last, so once one is at the back of the list, the picture can show the lines
  // before it, too.
  player.hear([&] { return !chat.AllChatDataList.empty() && chat.AllChatDataList.back().kind == chat.Review; });
  player.look("lines").back();
  player.go("RecordCard").look("record-card").back();

  player.go("Battles/World", 1.5f).go("Stages/Stage1").go("BattleButton").awaitFight(1);
  // Hands a finished line straight to the manager instead of sending it, so the toast doesn't
  // depend on a reply.
  chat.OnAddSystemChat(chat.MAKE_CHAT_DATA(chat.Review, "Folio", engine::toBase64("3"), 0, false).value());
  player.wait(0.5f).look("toast-in-battle").go("Chat").look("in-battle").back();
}

const Road road(Road::Community, "chat", travel);

}  // namespace
