#include "engine/data/scene_file.h"

#include "engine/base/text.h"
#include "engine/data/json_value.h"
#include "engine/data/packages.h"
#include "engine/data/pictures.h"
#include "engine/data/template.h"

namespace engine {

namespace {

// Whether the file contains that scene, as "scenes/UIFlow.scene" contains "UIFlow".
bool containsScene(std::string_view file, std::string_view scene) {
  constexpr std::string_view ending = ".scene";
  return file.ends_with(ending) && sameIgnoringCase(lastPart(file.substr(0, file.size() - ending.size())), scene);
}

std::optional<SceneFile> findIn(const AssetBank& bank, std::string_view scene) {
  for (const std::string& file : bank.names()) {
    if (!containsScene(file, scene)) continue;
    if (std::optional<std::string> text = bank.bytes(file)) return SceneFile{file, std::move(*text)};
  }
  return {};
}

void collectAssets(const JsonValue& block, std::vector<AssetName>& assets) {
  for (const auto& [key, value] : block.items()) {
    if (value.is_structured()) collectAssets(value, assets);
    if (!value.is_string()) continue;
    if (key == "use") assets.push_back({value.get<std::string>(), assetKind<Template>()});
    if (key == "sprite") assets.push_back({value.get<std::string>(), assetKind<Sprite>()});
  }
}

}  // namespace

std::optional<SceneFile> findSceneFile(const std::string& scene) {
  const std::vector<Ref<Package>>& packages = loadedPackages();
  for (auto package = packages.rbegin(); package != packages.rend(); ++package)
    if (std::optional<SceneFile> found = findIn((*package)->assets(), scene)) return found;
  return findIn(builtin(), scene);
}

std::vector<AssetName> assetsOfScene(const std::string& scene) {
  std::vector<AssetName> assets;
  if (const std::optional<SceneFile> file = findSceneFile(scene)) collectAssets(parseJson(file->text), assets);
  return assets;
}

}  // namespace engine
