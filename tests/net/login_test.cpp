// The shipped login screen against the local server, and what a player sees when the connection fails.
#include <gmock/gmock.h>

#include "app/game_end.h"
#include "app/game_master.h"
#include "app/start/game_start_manager.h"
#include "community/chat/chatting_popup_manager.h"
#include "community/clan/clan_requests.h"
#include "core/base/deployment.h"
#include "core/base/setting_manager.h"
#include "core/ui/popup_message_gm.h"
#include "engine/app/quit.h"
#include "engine/device/input.h"
#include "engine/net/network_faults.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/inspect.h"
#include "engine/ui/press.h"
#include "engine/ui/text_input.h"
#include "login/account_requests.h"
#include "login/login_handlers.h"
#include "login/select_server.h"
#include "login/sign_in_requests.h"
#include "net/http_wating.h"
#include "net/known_servers.h"
#include "online_test.h"
#include "phone_services.h"
#include "refusing_disk.h"
#include "rules/errors.h"
#include "server/sign_in.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;
using testing::HasSubstr;
using testing::Not;

namespace {

// Plays the login through its own buttons. `firstStart` and `nextStart` both end in `handOver`,
// which leaves the login on the screen; `touch` then logs in and `reachesLobby` waits for the
// result. An ASSERT in a helper ends just that helper, so tests assert the outcome themselves. The
// fixed device id lets them tell the true one from one made up for a stranger's server.
struct LoginTest : WithDisk, OnlineTest {
  LoginTest() {
    game->allowsDeveloperLogin = false;
    device().facts.id = "this one";
  }

  static SettingManager::SettingData& settings() { return SettingManager::Instance()->settingData; }
  static bool shows(const std::string& name) { return bool(findObject(name)); }

  // Ends the start scene as if patching had finished, so that the login appears.
  void handOver() {
    ASSERT_EQ(activeSceneName(), "GameStart");
    auto all = std::make_unique<TestContent>();
    // The resources own the new content; this plain pointer only gives tests access to it and is
    // valid until the manager is replaced.
    content = all.get();
    Resources::assetManager = std::move(all);
    addContentFolders();
    const Ref<GameStartManager> start = findFirst<GameStartManager>();
    // The scene's own sequence is stopped first, as it would otherwise run beside the step that is
    // forced here.
    start->stopAll();
    start->NextScene();
    awaitReplies();
  }
  void firstStart() {
    TutorialManager::Instance()->close(true);  // ends the tutorial of the guest who played before
    loadScene("GameStart");
    // Makes the login ask for the agreement again. The guest's id isn't cleared, so a test that
    // needs another one must set it before.
    SettingManager::Instance()->IsSettingData = false;
    handOver();
  }
  // A process that ends loses the one-time password and the session, so both are cleared. If they
  // were kept, the restart would lead past the login screen, as in
  // SoftRestartKeepsSecretsInMemory.
  void nextStart() {
    LogInHandler::otp.clear();
    HttpAgent::SESSION.clear();
    GameEnd::DestorySingletonAndGameStart();
    handOver();
  }

  void click(const std::string& path, float seconds = 1.1f) {
    ASSERT_EQ(press(path), "") << path;
    app->runFor(seconds);
  }
  // Doesn't run the game after the press, so what follows the touch is still to come when this
  // returns. The caller waits for it.
  void touch() {
    ASSERT_TRUE(app->runUntil([] { return shows("TouchButton"); }, 5));
    click("TouchButton", 0);
  }
  void agree() {
    for (const char* const path : {"ToggleUse", "ToggleInfo", "Agree"}) click(path, 0.1f);
  }
  void giveName(const std::string& name) {
    findFirst<LogInHandler>()->inputCreateId->setText(name);
    click("CreateIdBtn", 0.1f);
  }
  // The scene's name isn't enough, as the lobby may still be loading then.
  bool reachesLobby() {
    return app->runUntil([] { return activeSceneName() == "UIFlow" && GameMaster::Instance()->isLoadingComplete; });
  }
  void playAsGuest(const std::string& name = "Rowan") {
    firstStart();
    agree();
    click("JoinSelect/Body/Guest");
    click("YesButton");
    giveName(name);
    ASSERT_TRUE(reachesLobby()) << log.all();
  }

  // Expects a single message box with this text, and presses its button.
  void acknowledge(const std::string& text) {
    app->runFor(0.5f);
    const std::vector<Ref<PopupMessage>> boxes = findAll<PopupMessage>();
    ASSERT_EQ(boxes.size(), 1u);
    EXPECT_NE(text, "");
    EXPECT_EQ(boxes.back()->Desc->text(), text);
    ASSERT_EQ(press(boxes.back()->OkButton->object()), "");
  }
  // `run` returns when something quits. If the game doesn't, the timer quits after 2 seconds and
  // marks this as late, so the test can't hang. The flag is shared because the callback may
  // outlive this call.
  bool quits() {
    const auto isLate = std::make_shared<bool>(false);
    GameMaster::Instance()->after(2, [isLate] {
      *isLate = true;
      quit();
    });
    app->run();
    return !*isLate;
  }
  // Gets no further than the start scene; `handOver` has to follow before the login can be used.
  bool restarts() {
    return app->runUntil([] { return activeSceneName() == "GameStart"; }, 2);
  }
};

}  // namespace

TEST_F(LoginTest, NewGuestFromFirstToNextStart) {
  firstStart();
  nextStart();
  EXPECT_TRUE(shows("JoinSelect")) << "only the first run asks for the agreement";
  firstStart();
  click("ToggleUse");
  EXPECT_NE(press("Agree"), "") << "both are needed";
  // The second round shows that the text can be opened again after it was closed.
  for (int again = 0; again < 2; ++again) {
    click("Info/Read");
    click("InfoAgree/Frame/Box/Body/Close");
  }
  click("ToggleInfo");
  click("Agree");
  click("JoinSelect/Body/Guest");
  click("NoButton");
  click("JoinSelect/Body/Guest");
  click("YesButton");

  input().feedKeyDown(Key::Escape);
  input().feedKeyUp(Key::Escape);
  app->runFor(0.5f);
  EXPECT_TRUE(shows("JoinSelect")) << "the back key leads back, not out of the game";
  click("JoinSelect/Body/Guest");
  click("YesButton");

  // The client refuses these itself: nothing, a single letter, a space, signs and emoji. The field
  // keeps the focus, so the player can type on.
  for (const char* const name : {"", "R", "렌", "Ro wan", "!!!???", "🙂🙂", "R。"}) {
    giveName(name);
    EXPECT_TRUE(shows("CreateError")) << name;
    EXPECT_TRUE(findFirst<LogInHandler>()->inputCreateId->isFocused());
  }
  TextInput& field = *findFirst<LogInHandler>()->inputCreateId;
  field.setText("");
  // `type` goes through the field's limit: of these 14 characters it keeps 12.
  field.type("Thirteen runes");
  EXPECT_EQ(field.text(), "Thirteen run") << "it takes no more than the server does";
  // These pass the client's check, and the server refuses them: 37 for a name it doesn't give
  // away, in capitals or not, and 38 for one that looks like markup.
  for (const auto& [name, code] : {std::pair("Incunable", 37), {"incunable", 37}, {"<size=99>", 38}}) {
    giveName(name);
    EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(code));
    app->runFor(5);
  }
  giveName("로완");
  ASSERT_TRUE(reachesLobby());

  nextStart();
  EXPECT_TRUE(shows("SelectServerUI"));
  app->runFor(10);
  EXPECT_TRUE(shows("SelectServerUI")) << "the touch is waited for";
  click("Choices/Server");
  EXPECT_NE(press("SelectServerPanel/Frame/Box/Body/Buttons/Ok"), "") << "no server is chosen";
  click("Servers/1");
  click("SelectServerPanel/Frame/Box/Body/Buttons/Ok");
  EXPECT_FALSE(shows("SelectServerPanel"));
  click("Choices/Account");
  // No name is asked for this time, because the guest already has an account.
  click("JoinSelect/Body/Guest");
  click("YesButton");
  touch();
  ASSERT_TRUE(reachesLobby());
  EXPECT_EQ(UserData::Instance()->Nickname, "로완");
  EXPECT_EQ(log.all(), "");
}

TEST_F(LoginTest, SlowRegistrationSendsNameOnce) {
  const auto answerLate = [] {
    http::setNetworkFaults([](const std::string&) {
      // `due` is computed once, when the fault is made, so the answer comes 3 seconds after that
      // moment.
      return http::NetworkFault{.isDue = [due = gameClock().realTime + 3] { return gameClock().realTime >= due; }};
    });
  };
  firstStart();
  agree();
  click("JoinSelect/Body/Guest");
  click("YesButton");
  answerLate();
  findFirst<LogInHandler>()->inputCreateId->setText("Rowan");
  // Both presses fall within the 3 seconds before the answer. If the second one sent the name
  // again, the server would find it taken and a box would appear.
  for (int presses = 0; presses < 2; ++presses) {
    input().feedKeyDown(Key::Enter);
    input().feedKeyUp(Key::Enter);
    app->runFor(0.5f);
  }
  ASSERT_TRUE(reachesLobby());
  EXPECT_EQ(takeBoxText(), "") << "nobody else has the name";

  http::setNetworkFaults({});
  nextStart();
  app->runFor(1.1f);
  answerLate();
  // 2.5 seconds are less than the delay of 3, so the login is still waiting when the player asks
  // for another account. Its late answer must not carry him past that choice.
  click("TouchButton", 2.5f);
  EXPECT_TRUE(HttpWating::IsWaiting());
  click("Choices/Account", 10);
  http::setNetworkFaults({});
  EXPECT_TRUE(shows("JoinSelect"));
  click("JoinSelect/Body/Guest");
  click("YesButton");
  touch();
  EXPECT_TRUE(reachesLobby());
}

TEST_F(LoginTest, LostGuestIdIsFoundByDevice) {
  playAsGuest();
  // The id is lost on the client only. The server still knows the device, so choosing guest leads
  // back to the old account after a question, and "no" just closes that question.
  settings().GuestID.clear();
  SettingManager::Instance()->SaveSetting();
  nextStart();
  click("JoinSelect/Body/Guest");
  EXPECT_TRUE(shows("GuestLoginText"));
  click("NoButton");
  EXPECT_FALSE(shows("GuestLoginText"));
  click("JoinSelect/Body/Guest");
  click("YesButton", 5);
  EXPECT_TRUE(shows("SelectServerUI")) << "who has just chosen is waited for";
  click("TouchButton");
  ASSERT_TRUE(reachesLobby());
  EXPECT_EQ(UserData::Instance()->Nickname, "Rowan");
}

TEST_F(LoginTest, CanBeRepeatedAfterFullDisk) {
  playAsGuest();
  nextStart();
  // Refuses only now, after the start, so that the login itself is what fails to save.
  disk.refuseAll();
  setWallClock(
      [later = Date::utcNow() + std::chrono::minutes(1)] { return later; });  // so that the login has something to save
  touch();
  acknowledge(Lang::ERROR_MSG(int(Error::CannotSave)));
  disk.obey();
  app->runFor(1);
  touch();
  EXPECT_TRUE(reachesLobby());
}

TEST_F(LoginTest, GuestOfThirdPartyServerIsFoundWithoutSettings) {
  Credentials::ownServer.clear();  // so that the client takes it for a third-party server
  playAsGuest();
  // With the stored id gone too, the guest can be recognized only by something that is kept
  // outside these settings.
  settings().id.clear();
  SettingManager::Instance()->SaveSetting();
  nextStart();
  click("JoinSelect/Body/Guest");
  click("YesButton", 5);
  click("TouchButton");
  ASSERT_TRUE(reachesLobby());
  EXPECT_EQ(UserData::Instance()->Nickname, "Rowan");
}

TEST_F(LoginTest, ThirdPartyServerGetsOtherIds) {
  playAsGuest();
  EXPECT_EQ(game->sessionOf("Rowan")->device, "this one");
  const std::string guestId = settings().GuestID;
  const Path home = folder.path / "home", accounts = folder.path / "server";
  stopServer();
  // With its folder moved away, the next server starts without accounts and plays the stranger.
  // The folder comes back at the end, to show that the guest at home has lost nothing.
  std::filesystem::rename(accounts, home);

  startServer();
  Credentials::ownServer.clear();  // so that the client takes it for a third-party server
  nextStart();
  touch();
  app->runFor(1);
  giveName("Bea");
  ASSERT_TRUE(reachesLobby()) << log.all();
  const std::string heard = game->sessionOf("Bea")->device;
  EXPECT_NE(heard, "this one");
  // The id used at home must survive a login elsewhere, or the player couldn't return to his
  // account.
  EXPECT_EQ(settings().GuestID, guestId);

  nextStart();
  touch();
  ASSERT_TRUE(reachesLobby());
  EXPECT_EQ(UserData::Instance()->Nickname, "Bea");
  // The made-up id has to be the same at each start, or the stranger's server would take him for a
  // newcomer. Yet another server, as below, gets a different one.
  EXPECT_EQ(game->sessionOf("Bea")->device, heard);
  EXPECT_NE(Credentials("http://127.0.0.1:1/").device(), heard);

  stopServer();
  std::filesystem::remove_all(accounts);
  std::filesystem::rename(home, accounts);
  startServer();
  nextStart();
  touch();
  ASSERT_TRUE(reachesLobby());
  EXPECT_EQ(UserData::Instance()->Nickname, "Rowan");
}

TEST_F(LoginTest, TrueDeviceIdIsForOwnServer) {
  const auto isTold = [](const char* server) { return Credentials(server).device() == "this one"; };
  Credentials::ownServer = "http://127.0.0.1:8088";
  EXPECT_TRUE(isTold("http://127.0.0.1:8088/"));
  // Scheme, host and port must all match. "localhost" and "::1" mean the same machine but still
  // count as others, and so does an address without the port.
  for (const char* const other : {"https://127.0.0.1:8088/", "http://127.0.0.1:8089/", "http://[::1]:8088/",
                                  "http://localhost:8088/", "http://127.0.0.1/", "https://127.0.0.1/"})
    EXPECT_FALSE(isTold(other)) << other;

  // Over https the address isn't enough: the server counts as the player's own only if the key
  // expected there was remembered as own.
  expectedKeys()["192.168.1.5:9000"] = keyOf(makePrivateKey());
  EXPECT_FALSE(isTold("https://192.168.1.5:9000/"));
  const std::string key = keyOf(makePrivateKey());
  expectedKeys()["192.168.1.5:9000"] = key;
  known_servers::rememberOwn(key, 9000);  // as for a server that was started with the accounts of this data folder
  EXPECT_TRUE(isTold("https://192.168.1.5:9000/"));
  expectedKeys().clear();
}

TEST_F(LoginTest, GuestOfEarlierVersionCanLogIn) {
  prepareAccount("Rowan");
  const Account& account = storedAccount("Rowan");
  std::string record = toJson(account);
  // Position 1 is just behind the opening brace, so the digests become the record's first field.
  record.insert(1, R"("proofs":{"guestId":")" + digestOf("7") + R"(","device":")" + digestOf("this one") + R"("},)");
  game->database.write("accounts", "Rowan", record);
  game->facts.erase("proofs");
  // The first round finds the account by the guest's id, the second by the device alone. The
  // server is restarted for both, so that neither relies on a session of the other.
  for (const char* const id : {"7", ""}) {  // empty: the device has lost the guest's id
    stopServer();
    startServer();
    settings().GuestID = id;
    firstStart();
    agree();
    click("JoinSelect/Body/Guest");
    click("YesButton");
    touch();
    ASSERT_TRUE(reachesLobby()) << log.all();
    EXPECT_EQ(UserData::Instance()->Nickname, "Rowan");
  }
}

// As after an update that has changed a field's type.
TEST_F(LoginTest, UnreadableAccountWaitsToBeMended) {
  playAsGuest();
  const std::string text = storedText();
  std::string broken = text;
  // A number now stands where the reader expects another type, so the JSON is well formed but the
  // account can't be read.
  broken.insert(1, R"("hero_info":7,)");
  // The record is written between stop and start, so that no running server has the file in use or
  // overwrites the change.
  const auto restartWith = [&](const std::string& record) {
    stopServer();
    Database(folder.path / "server" / "accounts.sqlite").write("accounts", "Rowan", record);
    startServer();
  };
  restartWith(broken);
  nextStart();
  touch();
  acknowledge(Lang::ERROR_MSG(int(Error::AccountUnreadable)));
  EXPECT_EQ(ask<CheckAccount>().E, codeOf(Error::AccountUnreadable));
  takeBoxText();
  const auto errorOfNewGuest = [this](const char* deviceId, const char* name) {
    device().facts.id = deviceId;
    // The name is sent from the callback because the registration needs the key that this exchange
    // brings.
    ReqKey::Request("test", [name](const ReqKey&) { GuestRegister::Request(name); });
    awaitReplies();
    return takeBoxText();
  };
  // An unreadable account still holds its name, in any capitals, and its device. Otherwise a
  // newcomer could take the name, or the guest could get a second account beside the broken one.
  EXPECT_EQ(errorOfNewGuest("another one", "rowan"), Lang::ERROR_MSG(int(Error::NameTaken)));
  EXPECT_EQ(errorOfNewGuest("this one", "Bea"), Lang::ERROR_MSG(int(Error::AccountUnreadable)));

  restartWith(text);
  // Reading the mended record must not alter it.
  EXPECT_EQ(storedText("Rowan"), text);
  nextStart();
  touch();
  EXPECT_TRUE(reachesLobby()) << log.all();
}

TEST_F(LoginTest, MovedServerKnowsItsGuests) {
  const std::string privateKey = makePrivateKey();
  // Port 0 lets the system choose a free one, which is how the server moves. The key stays the
  // same, and the client has to derive the same device id from it.
  const auto serveAt = [&](int port) {
    stopServer();
    port_ = port;
    startServer(privateKey);
    Credentials::ownServer.clear();
    UIDefine::GAME_SERVER_URL = "https" + server->address().substr(4) + '/';
    UIDefine::SET_SERVER_URL("");
    expectedKeys()["127.0.0.1:" + std::to_string(server->port())] = keyOf(privateKey);
  };
  serveAt(port_);
  playAsGuest("Bea");
  const int before = server->port();
  serveAt(0);
  ASSERT_NE(server->port(), before);
  nextStart();
  touch();
  ASSERT_TRUE(reachesLobby()) << log.all();
  EXPECT_EQ(UserData::Instance()->Nickname, "Bea");
  expectedKeys()["127.0.0.1:1"] = keyOf(makePrivateKey());
  EXPECT_NE(Credentials("https://127.0.0.1:1/").device(), Credentials().device());
  expectedKeys().clear();
}

TEST_F(LoginTest, LostConnectionKeepsGuestId) {
  playAsGuest();
  nextStart();
  click("Choices/Account");
  http::setNetworkFaults([](const std::string&) { return http::NetworkFault{.error = "lost"}; });
  // Runs longer than the client goes on trying, so that it gives up and shows the error.
  click("JoinSelect/Body/Guest", HttpAgent::longestWait + 2);
  http::setNetworkFaults({});
  acknowledge(Lang::ERROR_MSG(6));
  ASSERT_TRUE(restarts());
  handOver();
  touch();
  ASSERT_TRUE(reachesLobby());
  EXPECT_EQ(UserData::Instance()->Nickname, "Rowan");
}

TEST_F(LoginTest, UnsavedSettingsShowAWarning) {
  const Path file = folders().data / SettingManager::fileName;
  deleteFile(file);
  // A folder with something in it takes the place of the file, so that saving fails. The player is
  // warned but can play on.
  std::filesystem::create_directories(file / "in the way");
  firstStart();
  agree();
  click("JoinSelect/Body/Guest");
  click("YesButton");
  giveName("Rowan");
  acknowledge(Lang::MSG("SETTINGS_UNSAVED"));
  EXPECT_TRUE(reachesLobby()) << log.all();
}

TEST_F(LoginTest, SoftRestartKeepsSecretsInMemory) {
  std::string written;
  // Listens from before the login, because the secrets are made during it.
  const int listener = addLogListener([&](std::string_view line, std::string_view, LogLevel) { written += line; });
  playAsGuest();
  // Restarts without `nextStart`, which would clear the very secrets that have to survive here.
  GameEnd::DestorySingletonAndGameStart();
  handOver();
  EXPECT_FALSE(shows("SelectServerUI"));
  EXPECT_EQ(UserData::Instance()->Nickname, "Rowan");
  removeLogListener(listener);

  // Covers what both sides have written, as the server's folder lies within this one.
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder.path))
    if (file.is_regular_file()) written += readFile(file.path()).value_or("");
  const std::string cookie = HttpAgent::SESSION["Cookie"];
  for (const std::string& secret : {LogInHandler::otp, ReqKey::AuthKey, cookie.substr(cookie.find('=') + 1, 32)}) {
    // The length shows that a real secret is searched for, and not an empty or shortened text.
    EXPECT_EQ(secret.size(), 32u);
    EXPECT_EQ(written.find(secret), written.npos);
  }
}

TEST_F(LoginTest, LostSessionLeadsToNewLogin) {
  playAsGuest();
  ASSERT_TRUE(ask<ClanCreate>("Readers", true).IsSucceed());
  const int gold = UserData::Instance()->Gold;
  // The new process has the accounts from the folder but neither sessions nor one-time passwords.
  // The client still holds its old password, offers it in vain and falls back to the login screen.
  stopServer();
  startServer();
  SessionCheck::Request();
  acknowledge(Lang::ERROR_MSG(6));
  ASSERT_TRUE(restarts());
  handOver();
  EXPECT_TRUE(shows("SelectServerUI")) << "the one-time password has gone with the server";
  touch();
  ASSERT_TRUE(reachesLobby());
  EXPECT_EQ(UserData::Instance()->Gold, gold);
  EXPECT_EQ(ask<ClanInfo>().my_clan.value().name, "Readers");
}

TEST_F(LoginTest, LoginOnAnotherDeviceEndsGame) {
  playAsGuest();
  ChattingPopupManager& chat = *ChattingPopupManager::Instance();
  const std::string otp = LogInHandler::otp, id = settings().GuestID, address = chat.chatAddress;
  // Puts the session aside so that the same client can play the second device. It comes back
  // below, when the first device is to notice what has happened.
  const auto here = std::exchange(HttpAgent::SESSION, {});
  device().facts.id = "the other one";
  ask<ReqKey>("test");
  // The first device's one-time password must not log in the second one. The guest's id does, and
  // thereby ends the first session.
  Login::Request(otp);
  awaitReplies();
  EXPECT_FALSE(ask<ClanList>(0).IsSucceed()) << "a password belongs to its device";
  takeBoxText();
  GuestLogin::Request(id, {});
  awaitReplies();
  EXPECT_TRUE(ask<ClanList>(0).IsSucceed());

  HttpAgent::SESSION = here;
  chat.Init(address);  // the client notices the other login when its chat can't connect
  ASSERT_TRUE(comes([] { return bool(findFirst<PopupMessage>()); }));
  acknowledge(Lang::ERROR_MSG(999));
  EXPECT_TRUE(quits());
}

TEST_F(LoginTest, OperatorsNoticeEndsGame) {
  playAsGuest();
  const auto close = [](const GameServer::Call&, auto& reply) {
    reply.E = codeOf(Error::Closed);
    // There is one text for each language, and the second is the one that the test's player sees.
    reply.S = {"점검", "Dusting", "Limpieza", "打扫"};
    reply.CON = {"곧", "Back soon", "Pronto", "很快"};
  };
  game->answer<SessionCheck>(close);
  const auto said = [this] {
    app->runFor(0.5f);
    std::string texts;
    for (const Ref<Text>& text : findFirst<PopupMessageGM>()->object().getAllInChildren<Text>()) texts += text->text();
    return texts;
  };
  SessionCheck::Request();
  EXPECT_THAT(said(), testing::AllOf(HasSubstr("Dusting"), HasSubstr("Back soon")));

  // The player is still in the tutorial, which limits what can be pressed. The notice must be
  // usable all the same, or he would be stuck.
  EXPECT_TRUE(TutorialManager::Instance()->isPlayTutorial());
  EXPECT_EQ(press("RewardButton"), "") << "it lies above a lesson";
  EXPECT_TRUE(quits());
}

TEST_F(LoginTest, MissingServerRestartsAndEndsGame) {
  playAsGuest();
  stopServer();
  SessionCheck::Request();
  app->runFor(HttpAgent::longestWait + 2);
  acknowledge(Lang::MSG("ERROR_6"));
  ASSERT_TRUE(restarts());
  app->runFor(0.1f);
  // The server is still missing. The first failure led back to the start, but a failure there ends
  // the game, as there is nowhere left to return to.
  handOver();
  acknowledge(Lang::MSG("NetworkError"));
  EXPECT_TRUE(quits());
}

TEST_F(LoginTest, DamagedTablesPreventLogin) {
  loadScene("GameStart");
  // `handOver` would install sound tables, so the scene is taken on by hand. The empty key at the
  // end shows that no key exchange succeeded with the damaged ones.
  auto damaged = std::make_unique<TestContent>();
  damaged->add("unit", "no row");
  Resources::assetManager = std::move(damaged);
  findFirst<GameStartManager>()->NextScene();
  awaitReplies();
  EXPECT_TRUE(shows("netErrorPopUp"));
  EXPECT_EQ(ReqKey::AuthKey, "");
}

TEST_F(LoginTest, RefusedLoginCanBeRepeated) {
  playAsGuest();
  // Atomic because the answer reads the code while requests are handled, and the test changes it
  // between them.
  std::atomic<int> code = 0;
  game->answer<GuestLogin>([&](const GameServer::Call&, GuestLogin&) { throw Refusal{Error(code.load())}; });
  nextStart();
  app->runFor(1.1f);
  // These refusals leave the player on the login screen, where he can touch again. 7 is different:
  // the server doesn't know the guest, so he is asked for a name.
  for (const int refusal : {1, 2, 3, 8}) {
    code = refusal;
    click("TouchButton");
    acknowledge(Lang::ERROR_MSG(refusal));
    app->runFor(1.1f);
  }
  code = 7;
  click("TouchButton");
  EXPECT_TRUE(shows("CreateIdSet"));
}

TEST_F(LoginTest, DeveloperLoginNeedsDeployment) {
  ask<ReqKey>("test");
  TestLogin::Request("Rowan");
  awaitReplies();
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(1009));

  // Both sides must allow it: the server accepts the request, and the deployment makes the client
  // show the field. The deployment is shared by all tests, so it is reset as soon as the login
  // stands.
  game->allowsDeveloperLogin = deployment().developerLogin = true;
  firstStart();
  deployment().developerLogin = false;
  EXPECT_EQ(typeText("DeveloperSet/Body/input", "Ada"), "");
  click("loginBtn");
  EXPECT_EQ(UserData::Instance()->Nickname, "Ada");
}

TEST_F(LoginTest, MissingServicesAreHidden) {
  firstStart();
  agree();
  EXPECT_FALSE(shows("Games"));
  EXPECT_FALSE(shows("Social"));
  EXPECT_TRUE(shows("Guest"));
}

TEST_F(LoginTest, FailedSignInEndsGame) {
  PhoneServices phone;
  // The player turns down the service's own dialog, so there is nothing to log in with.
  phone.games.playerAgrees = false;
  firstStart();
  agree();
  click("Games", 2);
  click("TouchButton");
  acknowledge(Lang::ERROR_MSG(1009));
  EXPECT_TRUE(quits());
}

TEST_F(LoginTest, AbandonedSignInKeepsGuest) {
  PhoneServices phone;
  firstStart();
  // Imitates a sign-in that was begun and never finished: an id is stored, but the player then
  // goes on as a guest. Later starts must use the guest's account and open no dialog for the
  // other.
  settings().facebookId = "social-user";
  agree();
  click("JoinSelect/Body/Guest");
  click("YesButton");
  giveName("Rowan");
  ASSERT_TRUE(reachesLobby());
  nextStart();
  touch();
  ASSERT_TRUE(reachesLobby());
  EXPECT_EQ(phone.social.dialogs, 0);
}

TEST_F(LoginTest, ServiceAccountSignsInSilently) {
  PhoneServices phone;
  firstStart();
  agree();
  click("Games", 2);
  click("TouchButton");
  giveName("Rowan");
  ASSERT_TRUE(reachesLobby());
  // The service has forgotten the player, so the next start must sign him in again. It does so
  // without a question: "asked" comes from the first login and "silent" from the second.
  phone.games.signedIn = false;
  nextStart();
  touch();
  ASSERT_TRUE(reachesLobby());
  EXPECT_EQ(phone.games.calls, "asked silent ");

  nextStart();
  click("Choices/Account");
  click("Social", 2);
  click("TouchButton");
  giveName("Bea");
  ASSERT_TRUE(reachesLobby());
  EXPECT_EQ(settings().ExpirationTime, "2030-03-01 12:00:00Z");
  nextStart();
  touch();
  ASSERT_TRUE(reachesLobby());
  EXPECT_EQ(UserData::Instance()->Nickname, "Bea") << "the social account counts first";
  // The dialog came up only when the account was chosen; the later start used what was stored
  // then.
  EXPECT_EQ(phone.social.dialogs, 1);
}

TEST_F(LoginTest, GuestLinksOrSwitchesAccount) {
  const PhoneServices phone;
  playAsGuest();
  // The service's account is still free, so it is joined to the guest's: name and progress stay,
  // and the guest's id is given up.
  FacebookLoginHandler().changeAccount();
  ASSERT_TRUE(restarts());
  nextStart();
  touch();
  ASSERT_TRUE(reachesLobby());
  EXPECT_EQ(UserData::Instance()->Nickname, "Rowan");
  EXPECT_EQ(settings().GuestID, "");

  // Otherwise the login would use the linked account, and no second guest could begin.
  settings().facebookId.clear();
  playAsGuest("Bea");
  std::string there, token;
  // That account belongs to "Rowan" by now. The listener stands in for the player's answer and
  // just notes the account found there and the sign-in, with which he could still switch.
  const int listener = FacebookLoginHandler::changeFailCallback.add(
      [&](const std::string& data, const std::string& signIn) { there = data, token = signIn; });
  FacebookLoginHandler().changeAccount();
  awaitReplies();
  FacebookLoginHandler::changeFailCallback.remove(listener);
  EXPECT_THAT(there, HasSubstr("Rowan"));
  EXPECT_EQ(takeBoxText(), "");
  EXPECT_EQ(settings().facebookId, "") << "who declines stays the guest";

  // A token that the service didn't give out changes nothing: the guest keeps his id. With the
  // true one below he leaves "Bea" and continues as "Rowan".
  EXPECT_FALSE(ask<GuestToMoveFacebook>("a stranger's").IsSucceed());
  EXPECT_NE(settings().GuestID, "");
  takeBoxText();
  GuestToMoveFacebook::Request(token);
  ASSERT_TRUE(restarts());
  handOver();
  click("Social", 2);
  click("TouchButton");
  EXPECT_EQ(UserData::Instance()->Nickname, "Rowan");
}

TEST_F(LoginTest, LostReplyToLinkCanBeRepeated) {
  const PhoneServices phone;
  playAsGuest();
  // The answer is never due, so the client gives up without learning whether the link was made.
  // The guest's id must therefore still work, and linking again must succeed rather than report a
  // taken account.
  http::setNetworkFaults([](const std::string&) { return http::NetworkFault{.isDue = [] { return false; }}; });
  FacebookLoginHandler().changeAccount();
  app->runUntil([] { return !http::busy(); });
  http::setNetworkFaults({});
  nextStart();
  touch();
  ASSERT_TRUE(reachesLobby());
  EXPECT_EQ(UserData::Instance()->Nickname, "Rowan");

  FacebookLoginHandler().changeAccount();
  ASSERT_TRUE(restarts());
  nextStart();
  touch();
  ASSERT_TRUE(reachesLobby());
  EXPECT_FALSE(isGuest(*game, "Rowan"));
}

TEST_F(LoginTest, GamesServiceLinksOneGuest) {
  const PhoneServices phone;
  playAsGuest();
  GoogleLoginHandler().changeAccount();
  GuestToFacebook::Request("social-token", {});  // presses the other button before the first request is answered
  ASSERT_TRUE(restarts());
  nextStart();
  touch();
  ASSERT_TRUE(reachesLobby());
  // Checks two things at once: the service's id is stored, and nothing follows it, so the guest's
  // id is gone.
  EXPECT_EQ(settings().googleId + settings().GuestID, "games-user");

  settings().googleId.clear();
  playAsGuest("Bea");
  // The account is taken by the first guest, so it can't be linked to a second. Switching to it is
  // still possible, and then drops both the guest's id and the password.
  EXPECT_EQ(ask<GuestToGoogle>("games-token").E, codeOf(Error::AccountTaken));
  GuestToMoveGoogle::Request("games-token");
  ASSERT_TRUE(restarts());
  EXPECT_EQ(settings().GuestID + LogInHandler::otp, "");
}

TEST_F(LoginTest, PushSettingsAndAccountReset) {
  PhoneServices phone;
  playAsGuest();
  std::atomic<bool> isRegistered = false;
  game->answer<FcmRegister>(
      [&](const GameServer::Call& call, FcmRegister&) { isRegistered = call.text("reg_id") == "device-1"; });
  phone.push.name("device-1");
  for (const char* kind : {"notice", "mission_complete"}) EXPECT_TRUE(ask<PushChange>(kind, false).IsSucceed());
  EXPECT_EQ(ask<PushChange>("notice", true).notice, "on");
  // The new start must bring back the choices from the server: notices on again, missions off.
  nextStart();
  touch();
  ASSERT_TRUE(reachesLobby());
  EXPECT_TRUE(isRegistered);
  EXPECT_EQ(settings().pushAnnounce, 1);
  EXPECT_EQ(settings().pushMission, 0);

  EXPECT_TRUE(ask<InitAccount>().IsSucceed());
  EXPECT_TRUE(game->accounts.all().empty());
  // A plain restart keeps the client's password and guest id. Both point to an account that is
  // gone, so the login must end at the choice of a name.
  GameEnd::DestorySingletonAndGameStart();
  handOver();
  touch();
  app->runFor(1);
  EXPECT_TRUE(shows("CreateIdSet")) << "neither the password nor the guest's id leads anywhere";
}

TEST_F(LoginTest, ServerListKeepsChoice) {
  playAsGuest();
  game->answer<ServerList>([](const GameServer::Call&, ServerList& reply) {
    reply.list = {{"A", "0"}, {"B", "1"}, {"C", "2"}, {"D", "0"}, {"E", "0"}};
  });
  nextStart();
  click("Choices/Server", 5);
  EXPECT_TRUE(shows("SelectServerPanel")) << "the login waits";
  EXPECT_EQ(faultsInSight(), std::vector<std::string>());
  click("Servers/3");
  click("SelectServerPanel/Frame/Box/Body/Buttons/Ok");
  nextStart();
  click("Choices/Server");
  std::vector<float> alphas;
  for (const auto& button : findFirst<SelectServer>()->ButtonList) alphas.push_back(button->get<CanvasGroup>()->alpha);
  // The five servers of the reply make four buttons. The one at full opacity is the third, chosen
  // before the restart.
  EXPECT_EQ(alphas, (std::vector{0.5f, 0.5f, 1.f, 0.5f}));

  const Ref<SelectServer> servers = findFirst<SelectServer>();
  // With a stored choice the panel stays closed, and without one it opens to ask.
  for (const bool isStored : {true, false}) {
    servers->SelectServerPanel->setActive(false);
    if (!isStored) settings().server.clear();
    servers->setServer();
    app->runFor(1);
    EXPECT_EQ(shows("SelectServerPanel"), !isStored);
  }

  settings().server = "C";
  Credentials::ownServer.clear();
  nextStart();
  click("Choices/Server");
  click("Servers/1");
  click("SelectServerPanel/Frame/Box/Body/Buttons/Ok");
  EXPECT_EQ(settings().server, "C") << "the choice at a stranger's is none at home";
}

TEST_F(LoginTest, OverlongNicknameIsRejected) {
  TestLogin reply;
  // The reply is refused before anything of it is stored, so the settings have no id afterwards.
  reply.nickname.assign(1'000'000, 'R');
  EXPECT_THROW(reply.Succeed(), UnreadableReply);
  EXPECT_EQ(settings().id, "");
}

TEST_F(LoginTest, LoginScreensFitInEveryLanguage) {
  for (const Lang::Language language : Lang::langValues) {
    settings().local = language;
    firstStart();
    const Ref<LogInHandler> screen = findFirst<LogInHandler>();
    // Error texts take up room too, so the name step is measured with its error showing.
    screen->CreateError->setActive(true);
    // The steps are shown one at a time and hidden again, so that faults are reported for the
    // right one and don't come from overlapping screens.
    for (const auto& step : {screen->FirstUserCheck, screen->JoinSelect, screen->CreateIdSet, screen->SelectServerUI,
                             screen->NotAgreePopup, screen->netErrorPopUp}) {
      step->setActive(true);
      app->runFor(1.1f);
      EXPECT_EQ(faultsInSight(), std::vector<std::string>()) << step->name << " in " << nameOf(language);
      step->setActive(false);
    }
  }
  EXPECT_THAT(log.all(), Not(HasSubstr("no text")));
}
