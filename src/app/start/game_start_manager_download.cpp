// Downloads the missing packages, then saves an index of their contents. If the player quits meanwhile, the next start
// downloads only the packages that are still missing.
#include <tuple>

#include "app/start/game_loading_ui.h"
#include "app/start/game_start_manager.h"
#include "core/assets/resources.h"
#include "core/ui/ui_define.h"
#include "engine/base/log.h"
#include "engine/data/packages.h"
#include "engine/scene/scene_object.h"

using namespace engine;

namespace {

constexpr int mostErrors = 20;        // failed downloads that are ignored
constexpr int longestStall = 14'400;  // frames

std::string addressOf(const std::string& package) { return UIDefine::PATCH_URL_ASSETBUNDLE + package; }
std::string hashOf(const std::string& package) { return Resources::assetManager->GetAssetBundleHash(package); }
PackageRequest fetch(const std::string& package) { return {addressOf(package), hashOf(package)}; }

}  // namespace

bool GameStartManager::isCached(const std::string& package) {
  return packageCache::contains(addressOf(package), hashOf(package));
}

void GameStartManager::DoPatch() {
  patchText->setActive(false);
  start(downloadPackages());
}

Sequence GameStartManager::downloadPackages() {
  // Without an index, the next start opens all packages again if this download is interrupted.
  Resources::assetManager->removeAssetsData();
  loadingUI->object().setActive(true);
  loadingUI->SetProgress(0);
  loadingUI->SetAllProgress(0, PatchCount, true);
  const SequenceHandle watch = start(watchDownload());
  for (const std::string& name : assetBundleNames) {
    if (isCached(name)) continue;
    co_await until([this] { return downloads < PatchThreadNumber; });
    start(downloadPackage(name));
  }
  co_await until([this] { return downloads == 0; });
  watch.stop();
  popupError->setActive(false);  // closes the message about a stalled download
  co_await Verify();
}

// Failed packages are left to `Verify`, which fetches them again. After too many failures the download stops with a
// message: this returns without lowering `downloads`, so downloadPackages never gets to `Verify`.
Sequence GameStartManager::downloadPackage(std::string name) {
  ++downloads;
  const PackageRequest request = fetch(name);
  while (!request.done()) {
    nowProgress = request.progress();
    co_await nextFrame();
  }
  if (request.failed()) {
    if (errorCount >= mostErrors) co_return ShowPopupError();
    ++errorCount;
    co_await seconds(0.5f);
  } else {
    loadingUI->SetProgress(0);
    co_await nextFrame();
    loadingUI->SetProgress(1);
    co_await nextFrame();
    ++patchingCount;
    loadingUI->SetAllProgress(patchingCount, PatchCount, true);
    loadingUI->SetProgressText(float(patchingCount) / float(PatchCount));
  }
  --downloads;
}

Sequence GameStartManager::watchDownload() {
  const auto state = [this] { return std::tuple(patchingCount, errorCount, nowProgress); };
  auto last = state();
  for (int sameCount = 0; sameCount <= longestStall; ++sameCount) {
    co_await nextFrame();
    if (state() == last) continue;
    last = state();
    sameCount = 0;
  }
  ShowPopupError();
}

Sequence GameStartManager::Verify() {
  const int count = int(assetBundleNames.size());
  loadingUI->object().setActive(true);
  loadingUI->SetAllProgress(0, count, false);
  for (int i = 0; i < count; ++i) {
    const std::string& name = assetBundleNames[std::size_t(i)];
    const PackageRequest request = fetch(name);
    while (!request.done()) {
      loadingUI->SetProgress(request.progress());
      loadingUI->SetProgressText(request.progress());
      co_await nextFrame();
    }
    loadingUI->SetProgress(1);
    loadingUI->SetProgressText(1);
    co_await nextFrame();
    const Ref<Package> package = request.load();
    if (!package) co_return showUnusableContent();
    loadingUI->SetAllProgress(i + 1, count, false);
    Resources::assetManager->Patch(name, package);
    unload(package, true);
  }
  // If the disk is full, the next start opens all packages again.
  guarded("index of the packages", [] { Resources::assetManager->saveAssetsData(); });

  if (!IsPatchContinueHero) co_return NextScene();
  PatchAndStartButton->setActive(true);
  loadingUI->SetMsgPatchStart();
}
