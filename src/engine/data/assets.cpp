#include "engine/data/assets.h"

#include <algorithm>
#include <typeindex>

#include "engine/base/files.h"
#include "engine/base/text.h"
#include "engine/data/packages.h"

namespace engine {

namespace {

std::unordered_map<std::type_index, AssetKind>& kinds() {
  static std::unordered_map<std::type_index, AssetKind> all;
  return all;
}

std::string_view withoutEnding(std::string_view path) {
  const std::size_t dot = path.rfind('.');
  return dot == path.npos || dot < path.rfind('/') + 1 ? path : path.substr(0, dot);
}

}  // namespace

bool AssetKind::fits(std::string_view path) const {
  const std::string ending = lowerCase(path.substr(path.rfind('.') + 1));
  return std::find(endings.begin(), endings.end(), ending) != endings.end();
}

const AssetKind* assetKind(const std::type_info& type) {
  const auto found = kinds().find(type);
  return found == kinds().end() ? nullptr : &found->second;
}

void detail::registerAssetKind(AssetKind kind) { kinds().emplace(*kind.type, std::move(kind)); }

AssetBank::AssetBank(std::unique_ptr<FileSource> files) : files_(std::move(files)), names_(files_->names()) {
  for (std::size_t i = 0; i < names_.size(); ++i) {
    const std::string path = lowerCase(withoutEnding(names_[i]));
    byPath_[path].push_back(i);
    byName_[lastPart(path)].push_back(i);
  }
}

AssetBank::~AssetBank() = default;

const std::string* AssetBank::fileFor(std::string_view path, const AssetKind& kind) const {
  const std::string wanted = lowerCase(path);
  for (const auto* places : {&byPath_, &byName_}) {
    const auto found = places->find(wanted);
    if (found == places->end()) continue;
    for (const std::size_t i : found->second)
      if (kind.fits(names_[i])) return &names_[i];
  }
  return nullptr;
}

Ref<Object> AssetBank::load(std::string_view path, const AssetKind& kind) {
  const std::string* const file = fileFor(path, kind);
  if (!file) return {};
  const std::string key = kind.name + ":" + *file;
  if (const auto known = loaded_.find(key); known != loaded_.end()) return known->second.get();
  loaded_[key] = nullptr;  // so that an asset which contains itself is only read once
  const std::optional<std::string> bytes = files_->read(*file);
  if (!bytes) return {};
  std::unique_ptr<Object> asset = kind.read(*bytes, std::string(withoutEnding(*file)));
  return (loaded_[key] = std::move(asset)).get();
}

Ref<Object> AssetBank::load(std::string_view path) {
  for (const auto& [type, kind] : kinds())
    if (fileFor(path, kind)) return load(path, kind);
  return {};
}

void AssetBank::forgetLoaded(bool destroy) {
  static std::vector<std::unique_ptr<Object>> orphans;  // never freed, as they may still be in use
  for (auto& [name, asset] : loaded_)
    if (asset && !destroy) orphans.push_back(std::move(asset));
  loaded_.clear();
}

AssetBank& builtin() {
  static AssetBank bank(folderSource((folders().content / "builtin").string()));
  return bank;
}

Ref<Object> findAsset(std::string_view path, const AssetKind& kind) {
  const std::vector<Ref<Package>>& packages = loadedPackages();
  for (auto package = packages.rbegin(); package != packages.rend(); ++package)
    if (const Ref<Object> found = (*package)->assets().load(path, kind)) return found;
  return builtin().load(path, kind);
}

}  // namespace engine
