// How the game uses the phone's services, such as sign-ins, statistics, push messages and permissions.
#include "app/start/game_start_manager.h"
#include "app/start/patch_scene_prefab.h"
#include "core/base/deployment.h"
#include "core/base/setting_manager.h"
#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "data/player/fellowship_info.h"
#include "data/player_test.h"
#include "engine/device/input.h"
#include "engine/scene/world.h"
#include "engine/ui/press.h"
#include "engine/ui/text.h"
#include "lobby/alarms/popup_alarm.h"
#include "phone_services.h"
#include "rules/raid_bosses.h"
#include "services/facebook_manager.h"
#include "services/firebase_manager.h"
#include "services/google_play_manager.h"
#include "services/permission_check.h"

using namespace engine;

namespace {

struct ServicesTest : PlayerTest {
  ServicesTest() { Lang::Instance()->init(); }
  static SettingManager::SettingData& settings() { return SettingManager::Instance()->settingData; }
  PhoneServices phone;
};

}  // namespace

TEST_F(ServicesTest, AnalyticsEventsAreSentInTurn) {
  login();
  FirebaseAnalytics& analytics = *FirebaseManager::Instance()->Analytics;
  analytics.SendTutorial(false);
  FirebaseManager::Instance()->Initialize();
  const auto hero = std::make_shared<HeroData>(1, 1, 1);
  hero->ModID = {101, 0, 77777, 0, 0};
  analytics.SendBattleEvent(FirebaseAnalytics::Category::League, hero);
  analytics.SendBattleEvent(FirebaseAnalytics::Category::League, nullptr);
  app->runFor(1.4f);
  EXPECT_EQ(phone.statistics.events.size(), 1u);
  app->runFor(8);
  analytics.SendWorldChallengePlay(105, 2);
  analytics.SendLocale("eng");
  app->runFor(1.6f);
  EXPECT_EQ(
      phone.statistics.events,
      (std::vector<std::string>{"League use_hero=maren", "League use_item=1", "League use_mod=101",
                                "League use_skill=maren_6", "League use_skill=maren_3", "League use_skill=maren_4",
                                "World challenge_play=105_C2", "Locale eng=" + device().facts.language}));
}

TEST_F(ServicesTest, PushTokenAndMessages) {
  FirebaseManager::Instance()->Initialize();
  phone.push.name("first");
  phone.push.name("second");
  EXPECT_EQ(FirebaseManager::Instance()->Push->getRegistrationId(), "first");

  const PushMessages::Message message{"News", "A long text", {{"Simple", "A short one"}}};
  phone.push.deliver(message);
  EXPECT_EQ(findFirst<PopupAlarm>()->DescText->text(), "A short one");
  destroy(findFirst<PopupAlarm>()->object());
  loadScene("GameStart");
  phone.push.deliver(message);
  EXPECT_FALSE(findFirst<PopupAlarm>());
}

TEST_F(ServicesTest, ScoresNeedAccountOfService) {
  const GooglePlayManager& manager = *GooglePlayManager::Instance();
  phone.games.signedIn = true;
  phone.games.achievements = {{"lesson_2000", false}, {"lesson_2001", true}, {"lesson_2002", false}};
  record.Init({}, {}, {}, {}, {1, 2000, 2001, 2003}, {});
  const auto report = [&] {
    manager.Leaderboard->ReportLeaderBoard(GooglePlayLeaderboard::world, 7);
    manager.Leaderboard->ReportLeaderBoard(GooglePlayLeaderboard::gargoyle_slayer, 8);
    for (const int rank : {0, 6, 7}) manager.Leaderboard->ReportSummonSlayerLeaderBoard(raidBoss::bookworm, rank, 9);
    manager.Leaderboard->ReportSummonSlayerLeaderBoard(raidBoss::bookworm + 1, 1, 10);
    manager.Achievement->Init();
    manager.Achievement->Init();
  };
  report();
  EXPECT_EQ(phone.games.calls, "");
  settings().googleId = "games-user";
  report();
  manager.Leaderboard->ShowSummonLeaderBoardUI(raidBoss::overdue, 7);
  manager.Leaderboard->ShowSummonLeaderBoardUI(raidBoss::overdue, 2);
  EXPECT_EQ(phone.games.calls, "stories=7 goblin_king_slayer_6=9 lesson_2000 kerberos_slayer_2? ");
  std::optional<std::int64_t> score;
  manager.Leaderboard->LoadScore("league", [&](std::optional<std::int64_t> loaded) { score = loaded; });
  EXPECT_EQ(score, 6);

  phone.games.calls.clear();
  deployment().gamesServiceIds = {{"league", "CgkI"}};
  manager.Leaderboard->ReportLeaderBoard(GooglePlayLeaderboard::league, 7);
  manager.Leaderboard->ShowLeaderBoardUI("league");
  deployment().gamesServiceIds.clear();
  EXPECT_EQ(phone.games.calls, "CgkI=7 CgkI? ");
}

TEST_F(ServicesTest, FriendsAreListedAndInvited) {
  const FacebookManager& network = *FacebookManager::Instance();
  std::string friends;
  network.GetFriend([&](const std::string& answer) { friends = answer; });
  network.onChallengeClicked();
  network.CheckLogin();
  EXPECT_NE(friends.find("R. Reader"), friends.npos);
  EXPECT_EQ(phone.social.invited, "Spilled Ink: Invite app_non_users");
  EXPECT_EQ(phone.social.appLinks, 1);
}

TEST_F(ServicesTest, FailedSilentSignInAsksOnce) {
  Lang::Instance()->GetPatchMsg();
  phone.games.signsInSilently = phone.games.playerAgrees = false;
  GooglePlayManager::Instance()->Login(true);
  EXPECT_EQ(phone.games.calls, "silent asked ");
  EXPECT_EQ(findFirst<PopupMessage>()->Desc->text(), Lang::ERROR_MSG(1009));
}

TEST_F(ServicesTest, PermissionsAreRequestedUntilGranted) {
  struct Wary : Device {
    int requests = 0;
    Permissions missingPermissions(const Permissions& wanted) const override { return wanted; }
    void requestPermissions(const Permissions& wanted,
                            std::function<void(const Permissions&, const Permissions&)> done) override {
      if (++requests == 1)
        done({wanted.front()}, {wanted.back()});
      else
        done(wanted, {});
    }
  };
  setDevice(std::make_unique<Wary>());
  loadScene("GameStart");
  for (const char* const button : {"Body/Allow", "Buttons/Ask"}) {
    EXPECT_FALSE(findFirst<PermissionCheck>()->permissionCheckComplete);
    app->frame();
    ASSERT_EQ(press(button), "");
    app->runFor(1.1f);
  }
  EXPECT_TRUE(findFirst<PermissionCheck>()->permissionCheckComplete);
}

TEST_F(ServicesTest, LongSwipeTurnsPage) {
  loadScene("GameStart");
  const Ref<GameStartManager> start = findFirst<GameStartManager>();
  start->stopAll();
  start->mainPanel->setActive(true);
  start->patchScenePrefab->Open();
  app->runFor(1);
  start->patchScenePrefab->PlayMode(PatchScenePrefab::TOOLTIP);
  app->runFor(1);
  const auto swipe = [&](float pixels) {
    input().feedPointerDown({600, 100});
    app->frame();
    input().feedPointerMove({600 + pixels, 100});
    app->frame();
    input().feedPointerUp({600 + pixels, 100});
    app->runFor(1);
    return start->patchScenePrefab->tip->text();
  };
  const std::string first = swipe(0);
  EXPECT_EQ(swipe(200), first);
  EXPECT_NE(swipe(-201), first);
  EXPECT_EQ(swipe(201), first);
}
