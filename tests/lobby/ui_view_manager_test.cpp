#include "lobby/ui_view_manager.h"
#include "app/game_master.h"
#include "data/player/ui_data_manager.h"
#include "data/tables/world_mission.h"
#include "engine/data/packages.h"
#include "engine/device/services.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/press.h"
#include "engine/ui/text.h"
#include "game_test.h"
#include "lobby/alarms/popup_alarm.h"
#include "lobby/alarms/popup_alarm_manager.h"
#include "lobby/top_panel.h"
#include "services/firebase_manager.h"

using namespace engine;

namespace {

// Loads the real scene of the lobby.
struct ViewStackTest : GameTest {
  std::vector<std::string> opened;
  Ref<UIViewManager> views;

  ViewStackTest() {
    addContentFolders();
    UIDataManager::Instance()->Init();
    EXPECT_TRUE(loadScene("UIFlow"));
    views = UIViewManager::Instance();
    for (const Ref<UIView>& view : views->ViewList) {
      destroy(Ref<Component>(view->object().get(*findClass("InventoryView"))));
      view->InitAction = [this, name = view->object().name](const std::string& data) {
        opened.push_back(name + (data.empty() ? "" : ":" + data));
      };
    }
  }
  // Returns the visible views, and whether the back button is shown.
  std::string shown() {
    app->runFor(1);
    EXPECT_FALSE(views->IsChangingView());
    std::string names;
    for (const Ref<UIView>& view : views->ViewList)
      if (view && view->object().activeInTree()) names += view->object().name + " ";
    if (views->SubBackgroundView->object().activeInTree()) names += "backdrop ";
    return names + (TopPanel::Instance->BackButton->active() ? "back" : "");
  }
};

}  // namespace

TEST_F(ViewStackTest, PushedViewsFormStack) {
  EXPECT_TRUE(views->IsMain());
  views->PushView(View::mod, "a");
  EXPECT_EQ(shown(), "mod backdrop back");
  views->PushView(View::mod, "b");
  views->SaveDataPushView("c", View::item);
  views->PushView(View::book);
  EXPECT_EQ(shown(), "item backdrop back") << "a second request while screens change is dropped";
  views->PushView(View::mod);
  EXPECT_EQ(shown(), "mod backdrop back");
  EXPECT_EQ(views->NowView(), View::mod);
  opened.clear();
  views->PopView();
  EXPECT_EQ(shown(), "item backdrop back");
  views->PopView();
  EXPECT_EQ(shown(), "mod backdrop back");
  EXPECT_EQ(opened, (std::vector<std::string>{"item", "mod:c"}));
  views->PopView();
  EXPECT_EQ(shown(), "main ");
  views->PopView();
  EXPECT_EQ(shown(), "main ");
}

TEST_F(ViewStackTest, GoViewReplacesOpenViews) {
  views->GoView(View::league);
  EXPECT_EQ(shown(), "league backdrop back");
  views->PushView(View::hero);
  EXPECT_EQ(shown(), "hero backdrop back");
  views->GoView(View::hero, "again");
  EXPECT_EQ(shown(), "hero backdrop back");
  views->PopView();
  EXPECT_EQ(shown(), "main ");
  views->GoView(View::tutorialHeroSelect);
  EXPECT_EQ(shown(), "tutorialHeroSelect backdrop ") << "there is no lobby yet to go back to";
  views->GoMain();
  EXPECT_EQ(shown(), "main ");
  views->PushView(View::mod);
  shown();
  views->GoView(View::main, "data");
  EXPECT_EQ(shown(), "main ") << "without the backdrop of the others";
  EXPECT_EQ(opened.back(), "main:data");
  views->GoView(View::league);
  EXPECT_EQ(shown(), "league backdrop back");

  Ref<UIView>& league = views->ViewList[std::size_t(View::league)];
  bool isGone = false;
  views->ViewList[std::size_t(View::item)]->InitAction = [&](const std::string&) {
    isGone = !league->object().active();
  };
  views->GoView(View::item);
  shown();
  EXPECT_TRUE(isGone) << "what a screen does on leaving comes first";
}

TEST_F(ViewStackTest, WaitingNoticeAppearsOnMainView) {
  GameMaster::Instance()->isLoadingComplete = true;
  const std::function<void()> ways[] = {[&] { views->PopView(); }, [&] { views->GoMain(); },
                                        [&] { views->GoView(View::main); }};
  for (const auto& back : ways) {
    views->PushView(View::mod);
    shown();
    PopupAlarmManager::Instance()->PushWorldMission(WorldMissionScript::ANN);
    back();
    shown();
    EXPECT_EQ(PopupAlarm::CountPopupAlarm, 1);
    app->runFor(6);
  }
}

TEST_F(ViewStackTest, BackdropStaysOpaqueBetweenViews) {
  views->PushView(View::WarIsland);
  shown();
  const Ref<CanvasGroup> backdrop = views->SubBackgroundView->object().get<CanvasGroup>();
  const std::function<void()> ways[] = {[&] { views->PushView(View::lineup); }, [&] { views->PopView(); },
                                        [&] { views->GoView(View::clan_main); },
                                        [&] { views->PushView(View::clan_guest); }};
  for (const auto& go : ways) {
    go();
    float least = 1;
    while (views->IsChangingView()) {
      app->frame();
      least = std::min(least, backdrop->object().active() ? backdrop->alpha : 0);
    }
    EXPECT_EQ(least, 1) << "on the way to " << nameOf(views->NowView());
  }
}

TEST_F(ViewStackTest, SameViewTwiceStaysVisible) {
  views->PushView(View::item, "1");
  shown();
  views->SaveDataPushView("", View::item, "2");
  EXPECT_EQ(shown(), "item backdrop back");
  views->PopView();
  EXPECT_EQ(shown(), "item backdrop back");
  EXPECT_EQ(opened, (std::vector<std::string>{"item:1", "item:2", "item"}));
}

TEST_F(ViewStackTest, MissingViewChangesNothing) {
  views->ViewList[std::size_t(View::none)] = nullptr;
  views->PushView(View::none);
  views->GoView(View(99));
  EXPECT_EQ(shown(), "main ");
  EXPECT_EQ(log.count("the lobby has no view"), 2);
}

TEST_F(ViewStackTest, ViewChangesAreReported) {
  struct Diary : Analytics {
    std::vector<std::string>& lines;
    explicit Diary(std::vector<std::string>& to) : lines(to) {}
    void send(const std::string& event, const std::optional<Parameter>& parameter) override {
      lines.push_back(event + " " + parameter->name + " " + parameter->value);
    }
  };
  std::vector<std::string> lines;
  const auto before = std::exchange(services().analytics, std::make_unique<Diary>(lines));
  FirebaseManager::Instance()->Analytics->Initialize(true);
  views->PushView(View::mod);
  views->GoMain();
  shown();
  views->GoMain();
  app->runFor(5);  // events are sent one by one
  services().analytics = std::make_unique<Analytics>();
  EXPECT_EQ(lines, (std::vector<std::string>{"SendView UIFLOW mod", "SendView UIFLOW main"}));
}
