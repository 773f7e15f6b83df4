#include "core/assets/asset_bundle_cdn_manager.h"

#include <algorithm>

#include "core/ui/ui_define.h"
#include "engine/base/bytes.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/data/json.h"
#include "engine/data/own_packages.h"
#include "engine/data/packages.h"
#include "engine/data/template.h"

using namespace engine;

namespace {

Path indexFile() { return folders().data / "assetsdata.json"; }

// An asset's name in the index: "ui/hero/Face_01.png" is "face_01".
std::string nameOf(std::string_view path) {
  const std::string file = lastPart(path);
  return lowerCase(file.substr(0, file.rfind('.')));
}

}  // namespace

void AssetBundleCDNManager::setAssetBundleManifest(const Ref<PackageManifest>& manifest) {
  std::string lists = toJson(*manifest);
  if (const OwnPackages* const own = OwnPackages::kept()) {
    manifest->add(own->manifest());
    // If the server offers the same packages as the program, the hash is the one for the client's own server, so that
    // the saved index remains valid.
    if (const std::string ours = toJson(own->manifest()); ours != lists) lists += ours;
  }
  assetBundleManifest = manifest;
  assetData.manifest = contentHash(lists);
}

IAssetManager::Names AssetBundleCDNManager::getAssetBundleNames() const {
  Names names;
  for (const PackageEntry& package : assetBundleManifest->packages) names.push_back(package.name);
  return names;
}

std::string AssetBundleCDNManager::GetAssetBundleHash(const std::string& name) const {
  const PackageEntry* const package = assetBundleManifest->find(name);
  return package ? package->hash : IAssetManager::GetAssetBundleHash(name);
}

Ref<Object> AssetBundleCDNManager::Load(std::string_view path) {
  const Ref<Package> package = packageOf(lastPart(path), false);
  return package ? package->assets().load(lastPart(path)) : IAssetManager::Load(path);
}

Ref<Object> AssetBundleCDNManager::Load(std::string_view path, const AssetKind& type) {
  const Ref<Package> package = packageOf(lastPart(path), &type == assetKind<Template>());
  return package ? package->assets().load(lastPart(path), type) : IAssetManager::Load(path, type);
}

// nullptr if no package has the asset, or its package can't be loaded.
Ref<Package> AssetBundleCDNManager::packageOf(std::string_view assetName, bool isTemplate) {
  const auto& list = isTemplate ? assetData.gameObjectList : assetData.noGameObjectList;
  const std::string* const package = list.find(lowerCase(assetName));
  return package ? loadBundle(*package) : nullptr;
}

Ref<Package> AssetBundleCDNManager::loadBundle(const std::string& name) {
  if (const Ref<Package>* const loaded = loadedAssetBundleList.find(name)) return *loaded;
  const Ref<Package> package = loadPackage(UIDefine::PATCH_URL_ASSETBUNDLE + name, GetAssetBundleHash(name));
  loadedAssetBundleList[name] = package;
  if (!package) return {};
  for (const std::string& needed : assetBundleManifest->dependencies(name)) loadBundle(needed);
  return package;
}

void AssetBundleCDNManager::SearchScene(std::string_view sceneName) {
  const std::string wanted = lowerCase(sceneName);
  for (const auto& [package, scenes] : assetData.SceneList) {
    if (std::ranges::count(scenes, wanted) == 0) continue;
    retireLoaded();
    loadBundle(package);
    return;
  }
}

void AssetBundleCDNManager::retireLoaded() {
  for (const auto& [name, package] : loadedAssetBundleList) lastScene.push_back(package);
  loadedAssetBundleList.clear();
}

void AssetBundleCDNManager::clearLastScene() {
  for (const Ref<Package>& package : std::exchange(lastScene, {})) unload(package, true);
}

void AssetBundleCDNManager::ClearScene() {
  retireLoaded();
  clearLastScene();
}

void AssetBundleCDNManager::Patch(const std::string& name, const Ref<Package>& package) {
  for (const std::string& path : package->assetPaths()) {
    const std::string asset = nameOf(path);
    const bool isSent = package->assets().isSent(path);
    if (isSent) sentNames.insert(asset);
    // An asset sent by the server wins over the program's own asset of that name, also if that is in another package.
    if (!isSent && isData(path) && sentNames.contains(asset)) continue;
    (assetKind<Template>()->fits(path) ? assetData.gameObjectList : assetData.noGameObjectList)[asset] = name;
  }
  Names scenes;
  for (const std::string& path : package->scenePaths()) scenes.push_back(nameOf(path));
  if (!scenes.empty()) assetData.SceneList[name] = scenes;
}

bool AssetBundleCDNManager::IsAssetsData() const { return fileExists(indexFile()); }

bool AssetBundleCDNManager::readAssetsData() {
  std::optional<std::string> text;
  guarded("reading what the packages hold", [&text] { text = readText(indexFile()); });
  if (!text) return false;
  AssetData read;
  if (const JsonError error = fromJson(*text, read)) {
    logWarning("assetsdata.json: " + error.text);
    return false;
  }
  // The saved index belongs to other content. A download would have deleted it, but there was none if all packages were
  // in the cache.
  if (read.manifest != assetData.manifest) return false;
  assetData = std::move(read);
  return !assetData.gameObjectList.empty() && !assetData.noGameObjectList.empty() && !assetData.SceneList.empty();
}

void AssetBundleCDNManager::removeAssetsData() {
  guarded("forgetting what the packages hold", [] { deleteFile(indexFile()); });
}
void AssetBundleCDNManager::saveAssetsData() const { writeFile(indexFile(), toJson(assetData)); }
