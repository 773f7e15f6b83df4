#include <future>

#include "app/game_end.h"
#include "app/start/game_start_manager.h"
#include "core/base/deployment.h"
#include "core/base/setting_manager.h"
#include "core/ui/popup_message.h"
#include "core/ui/ui_define.h"
#include "engine/base/application.h"
#include "engine/data/json.h"
#include "engine/data/own_packages.h"
#include "engine/data/pack.h"
#include "engine/device/input.h"
#include "engine/net/server_key.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/press.h"
#include "engine/ui/text.h"
#include "game_test.h"
#include "login/log_in_handler.h"
#include "login/select_lang_popup.h"
#include "net/http_agent.h"
#include "net/known_servers.h"
#include "server/patch_files.h"
#include "web_server.h"

using namespace engine;

namespace {

using Request = HttpServer::Request;
using Response = HttpServer::Response;

// Starts the shipped start scene with a server that offers a little content.
struct GameStartTest : GameTest {
  const Deployment before = deployment();
  const Path offered = folder.path / "offered";
  // Replaces the server's response for a file, unless it returns nullopt. Called on the server's thread.
  std::function<std::optional<Response>(const std::string& name)> instead;
  WebServer server{[this](const Request& request) -> Response {
    const std::string name = request.path.substr(request.path.rfind('/') + 1);
    const std::optional<Response> other = instead ? instead(name) : std::nullopt;
    if (other) return *other;
    return request.path.starts_with(PatchFiles::path) ? PatchFiles(offered)(request) : Response();
  }};

  GameStartTest() {
    const Path source = folder.path / "source";
    writeFile(source / "rooms" / "Hall.scene", R"({"children": [{"name": "Lamp"}]})");
    writeFile(source / "things" / "Chair.template", R"({"name": "Chair"})");
    for (const std::string name : {"a", "b", "c", "d", "e", "f"}) writeFile(source / name / (name + ".txt"), name);
    packContent(source, offered);
    deployment().patchServer = server.address();
    deployment().patchServer.pop_back();
  }
  ~GameStartTest() override { deployment() = before; }

  static bool shows(const std::string& path) {
    const GameObject object = findPath("Screen/" + path);
    return object && object->activeInTree();
  }
  static std::string text(const std::string& path) { return findPath("Screen/" + path)->get<Text>()->text(); }

  // Presses the buttons that lead on until one of the objects in `ends` is shown, and returns its path.
  std::string goOn(const std::vector<std::string>& ends, const std::function<void()>& eachFrame = [] {}) {
    // The login would fail, as this content lacks its tables.
    destroy(findFirst<LogInHandler>(SceneObject::Search::All));
    for (int frame = 0; frame < 20'000; ++frame) {
      for (const std::string& end : ends)
        if (shows(end)) return end;
      for (const char* const button : {"popupLang/Ok", "patchText/Yes"}) (void)press(button);
      app->frame();
      eachFrame();
    }
    return "";
  }
};

}  // namespace

TEST_F(GameStartTest, FirstStartDownloadsContentSecondSkipsIt) {
  loadScene("GameStart");
  app->runFor(0.5f);
  ASSERT_TRUE(shows("popupLang"));
  EXPECT_EQ(findFirst<SelectLangPopup>()->languageList.size(), Lang::langValues.size());
  EXPECT_FALSE(shows("Logo"));
  ASSERT_EQ(press("Languages/spa"), "");
  ASSERT_EQ(press("popupLang/Ok"), "");
  app->runFor(1);
  EXPECT_TRUE(shows("Logo"));
  EXPECT_EQ(SettingManager::Instance()->settingData.local, Lang::spa);
  EXPECT_TRUE(server.takeRequests().empty());

  app->runFor(3);
  EXPECT_EQ(text("mainPanel/patchText/patchTextLabel").find("Han llegado nuevas historias: 0,00MB"), 0u);
  EXPECT_EQ(server.takeRequests()[1].path, "/New");
  EXPECT_EQ(goOn({"loginManager", "popupError"}), "loginManager");
  server.takeRequests();
  GameEnd::DestorySingletonAndGameStart();
  EXPECT_EQ(goOn({"loginManager", "popupError", "mainPanel/patchScenePrefab"}), "loginManager");
  EXPECT_EQ(server.takeRequests().size(), 3u);  // version, manifest, sizes
  EXPECT_FALSE(findPath("Screen/bimg")->get<Image>()->sprite()) << "it would flash between logo and login";
  EXPECT_EQ(log.all(), "");
}

// A third-party server has mostly the same packages as the program.
TEST_F(GameStartTest, DownloadSkipsPackagesOfTheProgram) {
  const Path own = folder.path / "own";
  packContent(folder.path / "source", own);
  const OwnPackages kept(own);
  loadScene("GameStart");
  EXPECT_EQ(goOn({"loginManager", "popupError", "mainPanel/patchText"}), "loginManager");
  EXPECT_EQ(server.takeRequests().size(), 4u);  // the version, "New", manifest and sizes

  writeFile(folder.path / "source" / "a" / "a.txt", "another");
  packContent(folder.path / "source", offered);
  GameEnd::DestorySingletonAndGameStart();
  EXPECT_EQ(goOn({"loginManager", "popupError"}), "loginManager");
  const std::vector<Request> requests = server.takeRequests();
  EXPECT_EQ(std::ranges::count_if(requests, [](const Request& r) { return r.path.ends_with("content/a"); }), 1);
  EXPECT_EQ(requests.size(), 4u);
  EXPECT_EQ(log.all(), "");
}

TEST_F(GameStartTest, LanguageIsAskedOnlyWithoutSettingsFile) {
  loadScene("GameStart");
  app->runFor(0.5f);
  EXPECT_TRUE(shows("popupLang"));
  GameEnd::DestorySingletonAndGameStart();
  app->runFor(0.5f);
  EXPECT_FALSE(shows("popupLang")) << "the file has been there since the first start";
  writeFile(folders().data / SettingManager::fileName, "damaged");
  GameEnd::DestorySingletonAndGameStart();
  app->runFor(0.5f);
  EXPECT_FALSE(shows("popupLang"));
}

// Takes a copy of the device's files whenever they change, as they would be left by a client that is killed at that
// moment. The game must start with each copy.
TEST_F(GameStartTest, InterruptedDownloadResumesAtNextStart) {
  const Path device = folder.path / "device";
  folders().data = device / "data";
  folders().cache = device / "cache";
  std::map<std::string, std::string> disk;
  std::vector<Path> moments;
  const auto look = [&] {
    std::map<std::string, std::string> now;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(device))
      if (entry.is_regular_file()) now[entry.path().lexically_relative(device)] = *readFile(entry.path());
    if (now == disk) return;
    const Path moment = moments.emplace_back(folder.path / ("moment" + std::to_string(moments.size())));
    for (const auto& [name, bytes] : disk) writeFile(moment / name, bytes);
    // A file that was being written at that moment.
    for (const auto& [name, bytes] : now)
      if (disk[name] != bytes) writeFile(moment / (name + ".new"), bytes.substr(0, bytes.size() / 2));
    disk = now;
  };
  std::filesystem::create_directories(device);
  loadScene("GameStart");
  ASSERT_EQ(goOn({"loginManager"}, look), "loginManager");
  ASSERT_GE(moments.size(), 4u);

  for (const Path& moment : moments) {
    SCOPED_TRACE(moment);
    folders().data = moment / "data";
    folders().cache = moment / "cache";
    GameEnd::DestorySingletonAndGameStart();
    EXPECT_EQ(goOn({"loginManager", "popupError"}), "loginManager");
  }
}

TEST_F(GameStartTest, UnusableServerFilesShowAnError) {
  const std::string page = "<html>Welcome to the hotel's network</html>";
  const auto version = [](const std::string& least, const std::string& gameServer) {
    return toJson(GameStartManager::Version{"content", "1", least, gameServer});
  };
  PackageSizes sizes;
  for (const std::string name : {"a", "b", "c", "d", "e", "f"}) sizes.fileSizeList.push_back({name, INT64_MAX});
  const std::string tooMuch = toJson(sizes);
  const struct {
    const char* file;
    std::string answer;
    const char* popup;
  } cases[] = {
      {"version.json", page, "popupError"},
      {"version.json", "{}", "popupError"},
      {"version.json", version("one", server.address()), "popupError"},
      {"version.json", version("1.0.0", "http://thief.example/"), "popupError"},
      {"version.json", version("1.0.0", "http://127.0.0.1:1/"), "popupError"},
      {"AssetBundles", page, "popupError"},
      {"filesize.json", page, "popupError"},
      {"filesize.json", tooMuch, "popupError"},
  };
  for (const auto& [file, answer, popup] : cases) {
    SCOPED_TRACE(file + answer);
    instead = [file, answer](const std::string& name) -> std::optional<Response> {
      return name == file ? std::optional(Response{.body = answer}) : std::nullopt;
    };
    GameEnd::DestorySingletonAndGameStart();
    EXPECT_EQ(goOn({"popupError", "loginManager"}), popup);
  }
  // "Retry" restarts. Packages of unknown size are downloaded like the others.
  instead = [](const std::string& name) -> std::optional<Response> {
    return name == "filesize.json" ? std::optional(Response{.body = "{}"}) : std::nullopt;
  };
  ASSERT_EQ(press("Buttons/Retry"), "");
  EXPECT_EQ(goOn({"loginManager"}), "loginManager");
}

TEST_F(GameStartTest, ThirdPartyServerProblemsAreExplained) {
  loadScene("GameStart");
  EXPECT_EQ(goOn({"loginManager"}), "loginManager");  // also chooses the language and downloads the content
  const std::string privateKey = makePrivateKey(), key = keyOf(privateKey);
  bool isDamaged = false;
  const auto answer = [&](const Request& request) -> Response {
    if (isDamaged && request.path.ends_with("AssetBundles")) return {.body = "half of a man"};
    return PatchFiles(offered)(request);
  };
  std::optional<WebServer> friends(std::in_place, answer, privateKey);
  const std::string place = friends->address().substr(7, friends->address().size() - 8);
  const auto start = [&](const std::string& server) {
    expectedKeys() = {{place, key}};
    deployment().patchServer = server;
    GameEnd::DestorySingletonAndGameStart();
  };
  const auto problem = [&] {
    EXPECT_EQ(goOn({"popupError", "loginManager"}), "popupError");
    const std::string title = text("popupError/Frame/Box/Title");
    for (const char* const one : {"SERVER_SILENT", "SERVER_OTHER", "SERVER_OTHER_KEY", "SERVER_CONTENT"})
      if (title == format(Lang::MSG(one), place)) return std::string(one);
    return title;
  };

  start("https://" + place);
  EXPECT_EQ(goOn({"popupError", "loginManager"}), "loginManager");
  expectedKeys().clear();
  EXPECT_EQ(known_servers::enter(place), "https://" + place) << "its key is kept";
  isDamaged = true;
  start("https://" + place);
  EXPECT_EQ(problem(), "SERVER_CONTENT");

  const int port = std::stoi(place.substr(place.find(':') + 1));
  friends.reset();
  friends.emplace(answer, makePrivateKey(), port);
  start("https://" + place);
  deployment().isOfficialServer = true;
  EXPECT_EQ(problem(), Lang::MSG("PATCH_ERROR")) << "there is nobody who could be asked";
  deployment().isOfficialServer = false;
  start("https://" + place);
  EXPECT_EQ(problem(), "SERVER_OTHER_KEY");
  friends.reset();
  start("https://" + place);
  EXPECT_EQ(problem(), "SERVER_SILENT");
  const WebServer other([](const Request&) { return Response{.status = 404}; }, "", port);
  start("https://" + place);
  EXPECT_EQ(problem(), "SERVER_OTHER");
  expectedKeys().clear();
}

TEST_F(GameStartTest, VersionMismatchNamesTheSideToUpdate) {
  const std::string own(applicationVersion), host = deployment().patchServer.substr(std::string_view("http://").size());
  const struct {
    std::string version;
    bool isOfficialServer;
    const char* end;
  } servers[] = {
      {own, false, "loginManager"},
      {"999.1.1", false, "popupExitUI"},
      {"1.0.0", false, "popupError"},
      {"1.0.0", true, "loginManager"},
  };
  for (const auto& [version, isOfficialServer, end] : servers) {
    SCOPED_TRACE(version);
    deployment().isOfficialServer = isOfficialServer;
    instead = [&](const std::string& name) -> std::optional<Response> {
      if (name != "version.json") return std::nullopt;
      std::string file = PatchFiles(offered)({.path = PatchFiles::path + name, .headers = {{"Host", host}}}).body;
      return Response{.body = file.replace(file.find(own), own.size(), version)};
    };
    GameEnd::DestorySingletonAndGameStart();
    EXPECT_EQ(goOn({"popupError", "popupExitUI", "loginManager"}), end);
    if (end == std::string_view("popupExitUI")) {
      EXPECT_NE(text("popupExitUI/Frame/Box/Body/Words").find("999.1.1"), std::string::npos);
      EXPECT_FALSE(findShown("Store")) << "the deployment names none";
    }
    if (end == std::string_view("popupError"))
      EXPECT_EQ(text("popupError/Frame/Box/Title"), format(Lang::MSG("SERVER_OLD"), host));
  }
}

TEST_F(GameStartTest, SessionAndPasswordAreClearedForAnotherServer) {
  for (const bool isSame : {true, false}) {
    UIDefine::GAME_SERVER_URL = isSame ? server.address() : "https://game.example/";
    HttpAgent::SESSION["Cookie"] = "session=7";
    LogInHandler::otp = "1234";
    GameEnd::DestorySingletonAndGameStart();
    EXPECT_EQ(goOn({"loginManager"}), "loginManager");
    EXPECT_EQ(HttpAgent::SESSION.contains("Cookie"), isSame);
    EXPECT_EQ(LogInHandler::otp, isSame ? "1234" : "");
  }
  HttpAgent::SESSION.clear();
  LogInHandler::otp.clear();
}

TEST_F(GameStartTest, DamagedAccountsAreReported) {
  for (const std::string day : {"2026-06-10", ""}) {
    GameStartManager::restoredCopy = day;
    loadScene("GameStart");
    app->runFor(1);
    ASSERT_EQ(press("popupLang/Ok"), "");
    app->runFor(4);
    const std::string text = findFirst<PopupMessage>()->Desc->text();
    EXPECT_EQ(text, format(Lang::MSG(day.empty() ? "ACCOUNTS_LOST" : "ACCOUNTS_FROM_COPY"), day));
    ASSERT_EQ(press("OkButton"), "");
    EXPECT_EQ(goOn({"loginManager", "popupError"}), "loginManager");
  }
}

TEST_F(GameStartTest, FailedDownloadsAreRetried) {
  std::atomic<int> failures = 3;
  instead = [&](const std::string& name) -> std::optional<Response> {
    if (name.size() == 1 && failures-- > 0) return Response{.status = 500};
    return std::nullopt;
  };
  loadScene("GameStart");
  EXPECT_EQ(goOn({"loginManager", "popupError"}), "loginManager");
  EXPECT_LT(failures, 0);
}

TEST_F(GameStartTest, UnusableIndexFileDoesNotPreventStart) {
  writeFile(folders().data / "assetsdata.json" / "in the way", "");
  loadScene("GameStart");
  EXPECT_EQ(goOn({"loginManager", "popupError"}), "loginManager");
  GameEnd::DestorySingletonAndGameStart();
  EXPECT_EQ(goOn({"loginManager", "popupError"}), "loginManager");
}

TEST_F(GameStartTest, SlowServerShowsMessageButIsAccepted) {
  app.reset();
  app = std::make_unique<App>(AppOptions{.patience = std::chrono::milliseconds(0)});
  for (const std::string slow : {"version.json", "a"}) {
    SCOPED_TRACE(slow);
    std::promise<void> release;
    instead = [slow, answer = release.get_future().share()](const std::string& name) -> std::optional<Response> {
      if (name == slow) answer.wait();
      return std::nullopt;
    };
    packageCache::clear();
    GameEnd::DestorySingletonAndGameStart();
    EXPECT_EQ(goOn({"popupError", "loginManager"}), "popupError");
    release.set_value();
    EXPECT_EQ(goOn({"loginManager"}), "loginManager");
    EXPECT_FALSE(shows("popupError"));
  }
}

TEST_F(GameStartTest, BackKeyAsksToQuit) {
  loadScene("GameStart");
  for (const bool asks : {true, false, true}) {
    input().feedKeyDown(Key::Escape);
    input().feedKeyUp(Key::Escape);
    app->frames(10);
    EXPECT_EQ(bool(findObject("GameEndPrefab(Clone)")), asks);
  }
}

TEST(GameStartManager, VersionsCompareAsNumbers) {
  const struct {
    const char* text;
    std::optional<std::int64_t> number;
  } cases[] = {
      {"1.0.9", 1'000'009}, {"1.1", 1'001'000},          {"1.2.3.4", 1'002'003}, {"", 0},
      {"1.x", {}},          {"3000.0.0", 3'000'000'000},
  };
  for (const auto& [text, number] : cases) EXPECT_EQ(GameStartManager::getVersion(text), number) << text;
}
