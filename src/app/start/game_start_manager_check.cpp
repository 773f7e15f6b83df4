// Checks with the patch server which version is current, and which of its packages are missing on this device.
#include <algorithm>
#include <unordered_map>

#include "app/start/game_start_manager.h"
#include "app/start/patch_scene_prefab.h"
#include "core/assets/resources.h"
#include "core/base/deployment.h"
#include "core/base/setting_manager.h"
#include "core/sound/sound_manager.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/text_manager.h"
#include "core/ui/ui_define.h"
#include "engine/base/application.h"
#include "engine/base/budget.h"
#include "engine/base/format.h"
#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/data/json.h"
#include "engine/data/pack.h"
#include "engine/data/packages.h"
#include "engine/net/address.h"
#include "engine/net/http.h"
#include "engine/ui/text.h"
#include "login/log_in_handler.h"
#include "net/credentials.h"
#include "net/known_servers.h"
#include "net/session_requests.h"

using namespace engine;

namespace {

// In seconds.
constexpr float patience = 5;    // until the player is told that the server doesn't respond
constexpr float briefCheck = 1;  // if the present files are checked more quickly, the patch screen would only flash

// The random number prevents caches from answering.
std::string versionFile() { return UIDefine::PATCH_URL() + "version.json?v=" + toText(randomFloat()); }

// The address as players write it: "game.example:9000".
std::string placeOf(const std::string& server) {
  const std::optional<http::Address> address = http::Address::read(server);
  return address ? address->place() : server;
}

// Returns the address of the game server that a version file names: an official one, or the patch server itself, by the
// address at which the client has reached it. nullopt for any other server.
std::optional<std::string> gameServerOf(const std::string& url) {
  const std::optional<http::Address> named = http::Address::read(url),
                                     asked = http::Address::read(deployment().patchServer);
  if (!named || !asked || !url.ends_with('/')) return std::nullopt;
  if (UIDefine::IS_GAME_SERVER(url) && !named->isThisMachine()) return url;
  return named->isItself(*asked) && named->query.empty() ? std::optional(deployment().patchServer + '/') : std::nullopt;
}

}  // namespace

// Waits for a request. After some seconds a message says that the server doesn't respond, but a late reply is still
// accepted.
template <class Request>
Sequence GameStartManager::awaitReply(Request request) {
  const SequenceHandle complaint = start([this]() -> Sequence {
    co_await seconds(patience);
    if (isThirdPartyServer())
      showProblem("SERVER_SILENT");
    else
      ShowPopupError();
  });
  co_await request;
  complaint.stop();
  popupError->setActive(false);
}

Sequence GameStartManager::checkVersion() {
  const http::Request file = http::get(versionFile());
  co_await awaitReply(file);
  if (file.failed() && isThirdPartyServer())
    co_return showProblem(file.isKeyRefused() ? "SERVER_OTHER_KEY"
                          : file.isReached()  ? "SERVER_OTHER"
                                              : "SERVER_SILENT");
  if (file.failed()) co_return ShowPopupError();
  if (!readVersion(file.body())) co_return isThirdPartyServer() ? showProblem("SERVER_OTHER") : ShowPopupError();
  if (isThirdPartyServer()) known_servers::remember(deployment().patchServer);

  if (!SettingManager::Instance()->IsSettingData) New::Request();
  const std::string own(applicationVersion);
  showVersion(own + " " + patchVersion.asset_version);
  const std::optional<std::int64_t> installed = getVersion(own), needed = getVersion(patchVersion.apk_version);
  if (installed > needed && isThirdPartyServer()) co_return showProblem("SERVER_OLD");
  if (installed < needed) {
    popupExitUI->findByName("Words")->get<TextManager>()->parameters = {patchVersion.apk_version};
    popupExitUI->findByName("Store")->setActive(!UIDefine::GOOGLE_PLAY_URL().empty());
    leaveLogo();
    co_return popupExitUI->setActive(true);
  }
  co_await checkContent();
}

bool GameStartManager::isThirdPartyServer() {
  const std::string& server = deployment().patchServer;  // https counts, even if this player runs the server
  return !deployment().isOfficialServer &&
         (server.starts_with("https://") || !Credentials(server + '/').thirdPartyServer().empty());
}

void GameStartManager::showUnusableContent() {
  isThirdPartyServer() ? showProblem("SERVER_CONTENT") : ShowPopupError();
}

void GameStartManager::showProblem(const std::string& text) {
  leaveLogo();
  popupError->setActive(true);
  const auto say = [this](const char* place, const std::string& key) {
    popupError->findByName(place)->get<Text>()->setText(format(Lang::MSG(key), placeOf(deployment().patchServer)));
  };
  say("Title", text);
  say("Words", text + "_DESC");
}

// False if the file can't be used: some networks answer every request with a page of their own.
bool GameStartManager::readVersion(const std::string& file) {
  Version read;
  const JsonError error = fromJson(file, read);
  if (!read.server_url.ends_with('/')) read.server_url += '/';
  const std::optional<std::string> gameServer = gameServerOf(read.server_url);
  if (error || !getVersion(read.apk_version) || !gameServer) {
    logWarning("version.json can't be used: " + (error ? error.text : file));
    return false;
  }
  read.server_url = *gameServer;
  patchVersion = read;
  // Session cookie and one-time password are only for the server that has issued them.
  if (read.server_url != UIDefine::GAME_SERVER_URL) {
    HttpAgent::SESSION.clear();
    LogInHandler::otp.clear();
  }
  UIDefine::GAME_SERVER_URL = read.server_url;
  UIDefine::SET_SERVER_URL(SettingManager::Instance()->settingData.server);
  UIDefine::PATCH_URL_ASSETBUNDLE = UIDefine::PATCH_URL() + read.path + "/";
  return true;
}

std::optional<std::int64_t> GameStartManager::getVersion(const std::string& text) {
  std::int64_t version = 0;
  std::string_view rest = text;
  for (const int worth : {1'000'000, 1'000, 1}) {
    if (rest.empty()) break;
    const std::string_view part = rest.substr(0, rest.find('.'));
    const std::optional<int> number = parseInt(part);
    if (!number) return {};
    version += std::int64_t(worth) * *number;
    rest.remove_prefix(std::min(part.size() + 1, rest.size()));
  }
  return version;
}

Sequence GameStartManager::checkContent() {
  const PackageRequest list(UIDefine::PATCH_URL_ASSETBUNDLE + manifestPackage);
  const http::Request file = http::get(UIDefine::PATCH_URL_ASSETBUNDLE + "filesize.json");
  co_await awaitReply(list);
  const Ref<Package> package = list.load();
  const Ref<PackageManifest> manifest = package ? package->assets().load<PackageManifest>(manifestPackage) : nullptr;
  unload(package, false);
  if (!manifest) co_return showUnusableContent();
  Resources::assetManager->setAssetBundleManifest(manifest);
  assetBundleNames = Resources::assetManager->getAssetBundleNames();

  co_await awaitReply(file);
  if (file.failed()) co_return ShowPopupError();
  PackageSizes said;
  if (const JsonError error = fromJson(file.body(), said)) {
    logWarning("filesize.json can't be used: " + error.text);
    co_return showUnusableContent();
  }

  std::unordered_map<std::string, std::int64_t> sizes;
  for (const PackageSizes::Entry& entry : said.fileSizeList)
    sizes[entry.id] = std::clamp<std::int64_t>(entry.size, 0, budget::packages);
  std::uint64_t missing = 0;
  for (const std::string& name : assetBundleNames) {
    if (isCached(name)) continue;
    ++PatchCount;
    missing += std::uint64_t(sizes[lastPart(name)]);
  }
  if (missing > budget::packages) {
    logWarning("the server's packages are too large together");
    co_return showUnusableContent();
  }
  SoundManager::instance()->StartBGM();

  if (PatchCount == 0 && Resources::assetManager->readAssetsData()) co_return NextScene();
  if (PatchCount > 0) {
    openPatchScreen();
    co_await askForDownload(missing);
  } else {
    after(briefCheck, &GameStartManager::openPatchScreen);
    co_await Verify();
  }
}

void GameStartManager::openPatchScreen() {
  leaveLogo();
  mainPanel->setActive(true);
  patchScenePrefab->Open();
}

Sequence GameStartManager::askForDownload(std::uint64_t bytes) {
  co_await seconds(0.5f);
  const std::string size = written(double(bytes) / (1 << 20), "0.00") + "MB";
  patchTextLabel->setText(format(Lang::MSG("PATCH_UPDATE_WIFI_DESC"), size));
  patchText->setActive(true);
}
