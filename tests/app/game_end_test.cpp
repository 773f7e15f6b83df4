#include "app/game_end.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "core/scene_test.h"
#include "core/ui/popup.h"
#include "core/ui/popup_message.h"
#include "core/ui/ui_define.h"
#include "data/player/user_data.h"
#include "engine/device/input.h"
#include "engine/scene/clock.h"
#include "engine/ui/press.h"
#include "lobby/ui_view_manager.h"
#include "net/session_requests.h"
#include "tutorial/tutorial_manager.h"
#include "web_server.h"

using namespace engine;

namespace {

struct GameEndTest : SceneTest {
  void back(int frames = 60) {
    input().feedKeyDown(Key::Escape);
    input().feedKeyUp(Key::Escape);
    app->frames(frames);
  }
  static bool quitBox() { return bool(findObject("GameEnd(Clone)")); }
  static bool question() { return bool(findObject("PopupPanelMsg(Clone)")); }
};

}  // namespace

TEST_F(GameEndTest, BackKeyClosesOneStepAtATime) {
  back();
  EXPECT_FALSE(quitBox()) << "without a lobby the key belongs to the scene's own screen";
  load(GameMaster::UIFLOW);
  UIViewManager::Instance()->PushView(View::mod);
  app->runFor(1);
  create("Box")->add<Popup>();
  back();
  EXPECT_FALSE(findObject("Box"));
  EXPECT_FALSE(UIViewManager::Instance()->IsMain());
  back();
  EXPECT_TRUE(UIViewManager::Instance()->IsMain());
  EXPECT_FALSE(quitBox());
  back();
  EXPECT_TRUE(quitBox());
  back();
  EXPECT_FALSE(quitBox());
  TutorialManager::Instance()->isPause = true;
  back();
  back();
  EXPECT_TRUE(quitBox()) << "a tutorial lets nobody go back";
}

TEST_F(GameEndTest, SecondBackKeyDuringViewChangeIsIgnored) {
  load(GameMaster::UIFLOW);
  UIViewManager::Instance()->PushView(View::mod);
  app->runFor(1);
  back(5);
  EXPECT_TRUE(UIViewManager::Instance()->IsMain());
  back();
  EXPECT_FALSE(quitBox());
  back();
  EXPECT_TRUE(quitBox());
}

TEST_F(GameEndTest, BackKeyInBattleAsksToLeave) {
  master->SelectedStageID = master->SelectedStageNow = 1;
  master->LoadScene(GameMaster::STAGE);
  ASSERT_TRUE(app->runUntil([this] { return master->isLoadingComplete; }));
  back(2);
  arrive();
  EXPECT_FALSE(question()) << "the loading panel was still fading";
  battle::play()->isOver = true;
  back();
  EXPECT_FALSE(question()) << "the result screen takes the key itself";
  battle::play()->isOver = false;
  back();
  EXPECT_TRUE(question());
  EXPECT_FALSE(quitBox());
  EXPECT_EQ(press("PopupPanelMsg(Clone)/Frame/Box/Body/Buttons/YesButton"), "");
  arrive();
  EXPECT_EQ(UIViewManager::Instance()->NowView(), View::world);
}

TEST_F(GameEndTest, BackKeyClosesQuitBoxAfterSceneLoad) {
  GameEnd::Show();
  load(GameMaster::STAGE, 1);
  back();
  EXPECT_FALSE(quitBox());
  EXPECT_FALSE(question());
}

TEST_F(GameEndTest, SessionCheckUsesRealTime) {
  WebServer server{[](const auto&) { return HttpServer::Response{.body = "{}"}; }};
  UIDefine::URL_GAME = server.address() + "Game/";
  HttpAgent::SESSION["Cookie"] = "session=1";
  const double start = gameClock().realTime;
  setTimeScale(0);
  while (gameClock().realTime < start + 1199) app->frame();
  EXPECT_EQ(server.takeRequests().size(), 0u);
  while (gameClock().realTime < start + 2399) app->frame();
  EXPECT_EQ(server.takeRequests().size(), 1u);
  HttpAgent::SESSION.clear();
  UIDefine::URL_GAME.clear();
}

TEST_F(GameEndTest, IsClickAbleIgnoresSecondClick) {
  app->runFor(2);
  EXPECT_TRUE(master->IsClickAble());
  master->LastClickTime = gameClock().realTime;
  app->runFor(0.9f);
  EXPECT_FALSE(master->IsClickAble());
  app->runFor(0.2f);
  EXPECT_TRUE(master->IsClickAble());
}

TEST_F(GameEndTest, JumpEndsWhenPopupRestartsTheGame) {
  load(GameMaster::UIFLOW);
  PopupMessage::MSG_TOP_PARENT("", "the connection is lost", true, GameEnd::DestorySingletonAndGameStart);
  master->SceneToWeeklyRewardView();
  app->frames(2);
  EXPECT_FALSE(UIViewManager::Instance());
  EXPECT_EQ(log.all(), "");
}

TEST_F(GameEndTest, SoftRestartResetsEverything) {
  load(GameMaster::STAGE, 1);
  UserData::Instance()->Nickname = "Rowan";
  GameEnd::Show();
  master->SceneToUIFlow();
  app->frames(5);
  setTimeScale(0);
  GameEnd::DestorySingletonAndGameStart();
  app->frames(5);
  EXPECT_EQ(gameClock().timeScale, 1) << "the start scene waits in game time";
  EXPECT_FALSE(master);
  EXPECT_FALSE(quitBox());
  EXPECT_NE(activeSceneName(), "UIFlow") << "the lobby that was loading doesn't open";
  EXPECT_EQ(UserData::Instance()->Nickname, "");
  EXPECT_EQ(GameMaster::Instance()->LoadedScene, GameMaster::UIFLOW);
}
