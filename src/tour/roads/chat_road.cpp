// World chat, and the record card beside it in the top bar.
#include "community/chat/chatting_popup_manager.h"
#include "core/base/setting_manager.h"
#include "data/player/add_resource_data.h"
#include "server/community/socket_server.h"
#include "server/game_server.h"
#include "tour/tour_script.h"

namespace {

// Makes a rival send two chat messages, one about a find and one that cheers, and waits for them.
void hearARival(TourDriver& player, const ChattingPopupManager& chat) {
  const std::size_t before = chat.AllChatDataList.size();
  player.atServer([](GameServer& game) { game.sockets->isFindDue = true; });
  player.awaitMessage([&] { return chat.AllChatDataList.size() == before + 2; });
}

void reportALine(TourDriver& player) {
  player.go("PlayersTab").go("Line/Nickname").look("report").go("Declare").look("report-question").go("NoButton");
  player.go("AllTab");
}

void readTheRecordCard(TourDriver& player) {
  player.go("RecordCard").look("record-card").back();
  SettingManager::Instance()->settingData.googleId = "reader";  // as if signed in with the games service
  player.go("RecordCard").go("GooglePlayLeaderBoardButton").look("leaderboards").back();
  SettingManager::Instance()->settingData.googleId.clear();
}

void play(TourDriver& player) {
  player.arrive();
  ChattingPopupManager& chat = *ChattingPopupManager::Instance();
  player.go("ChatButton").look("silence").back();
  hearARival(player, chat);
  player.look("toast").go("ChatButton");
  reportALine(player);
  const std::size_t before = chat.NormalChatDataList.size();
  player.type("ChattingInput", "Hello! 안녕! ¡Hola! 你好！").go("Writing/Send");
  player.awaitMessage(
      [&] { return chat.NormalChatDataList.size() == before + 2; });  // own message and a rival's answer
  chat.AddRankUp(1, 70);
  chat.AddLooting(RecordTypes::Place::World, AddResourceData().AddMod(401), "3,1");
  chat.AddReview(1, 2, 3, 4, 5);
  player.awaitMessage([&] { return !chat.AllChatDataList.empty() && chat.AllChatDataList.back().kind == chat.Review; });
  player.look("lines").go("SystemTab").go("Lead", 1.5f).look("reviewed-line-up").back();
  readTheRecordCard(player);

  player.go("Battles/World", 1.5f).go("Stages/Stage1").go("BattleButton").awaitFight(1);
  hearARival(player, chat);
  player.look("toast-in-battle").go("Chat").look("in-battle").back();
}

const TourScript road(TourScript::Community, "chat", play);
const TourScript friendsRoad(TourScript::Community, "friends-chat", play, TourProcess::Friends);

}  // namespace
