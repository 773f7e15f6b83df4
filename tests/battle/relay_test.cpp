// A battle that one player hosts and another follows, through the server's chat.
#include "app/game_master.h"
#include "battle/commands/command_manager.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/loading/factory_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "community/chat/chatting_popup_manager.h"
#include "net/requests/chat_messages.h"
#include "net/transport/web_socket_agent.h"
#include "screen_test.h"

using namespace engine;

namespace {

// One program plays both roles in turn: it hosts a battle while the listener records the frames,
// then loads the same battle as a client and is fed that record.
struct RelayTest : ScreenTest {
  // Bea listens on a bare socket; what she hears is what a client is given afterwards.
  RelayTest() {
    logIn("Bea");
    listener.emplace("ws://" + ChattingPopupManager::Instance()->chatAddress);
    listener->onText = [this](std::string_view frame) { heard.emplace_back(frame); };
    listener->open();
    EXPECT_TRUE(comes([this] { return listener->isOpen(); }));
    listener->send(WebSocketAgent::Frame("NormalConnect", {{"nickname", "Bea"}}));
    // Without a session of its own, the game can enter the lobby as another player while the
    // listener stays connected.
    HttpAgent::SESSION.clear();  // her session stays
    enterLobby(prepared::heroesAt(10, 1));
    EXPECT_TRUE(comes([this] { return !heard.empty() && Nets::IsOpenGameChatting(); }));
    // Drops what was heard while connecting, so that the record holds only what follows.
    heard.clear();
  }

  // Seed and stage are the same for both roles, so the runs differ in the mode and in when the
  // commands arrive.
  void load(CommandManager::Mode mode) {
    const Ref<GameMaster> master = GameMaster::Instance();
    master->Seed = "1";
    master->SelectedStageID = 2;
    master->SelectedStageNow = 1;
    master->LoadScene(GameMaster::STAGE, View::main, "", mode);
    app->frames(2);
  }
  // The heroes' hit points when it is won.
  std::vector<int> playOut() {
    const auto battle = [] {
      return FactoryManager::Instance() ? FactoryManager::Instance()->PlayController : nullptr;
    };
    // The factory is looked up anew at each check, because it or its controller may not exist yet
    // while the scene loads.
    EXPECT_TRUE(app->runUntil([&] { return battle() && battle()->isOver; }, 300));
    std::vector<int> left;
    for (const Ref<StageUnitStatus>& hero : FactoryManager::Instance()->HeroManager->heroStatus)
      left.push_back(hero->curHp);
    destroy(GameMaster::Instance()->battleResource);
    return left;
  }

  // Optional, because the address is only read once Bea has logged in.
  std::optional<WebSocket> listener;
  std::vector<std::string> heard;
};

TEST_F(RelayTest, AClientFollowsItsHostWheneverTheTeamsArrive) {
  load(CommandManager::HOST);
  const std::vector<int> hosted = playOut();
  ASSERT_EQ(hosted.size(), 5u);
  // Sent after the battle as an end mark: its arrival is taken as the sign that the battle's
  // frames are in. It is then removed, so the client never gets it.
  Net::WebSocket::BattleLog::REQ("that is all");
  ASSERT_TRUE(comes([this] { return !heard.empty() && heard.back().find("that is all") != std::string::npos; }));
  heard.pop_back();

  // With 0 the frames come straight after loading, with 5 the client has already run for five
  // seconds. Both must end with the host's hit points.
  for (const float late : {0.f, 5.f}) {
    CommandManager::Instance()->close();
    load(CommandManager::CLIENT);
    app->runFor(late);
    for (const std::string& frame : heard) WebSocketAgent::OnMessageReceived(frame);
    EXPECT_EQ(playOut(), hosted) << late << " seconds late";
  }
  // The factory is held statically and would otherwise still be found after this test.
  FactoryManager::SetFactorMananger(nullptr);
}

}  // namespace
