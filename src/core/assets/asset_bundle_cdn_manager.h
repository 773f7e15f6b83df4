// Knows which downloaded package holds an asset or a scene, and loads packages when something of theirs is first asked
// for, with all that they depend on.
#pragma once

#include <set>

#include "core/assets/resources.h"
#include "core/base/game_object.h"
#include "engine/base/fields.h"

class AssetBundleCDNManager : public IAssetManager {
 public:
  // Names without folder and ending, in lower case. All but templates share one list, so no two files of the packages
  // may have the same name.
  struct AssetData {
    engine::OrderedMap<std::string, std::string> gameObjectList;    // templates, by their package
    engine::OrderedMap<std::string, std::string> noGameObjectList;  // all else
    engine::OrderedMap<std::string, Names> SceneList;               // a package's scenes
    std::string manifest;                                           // the hash of those that it belongs to
    FIELDS(gameObjectList, noGameObjectList, SceneList, manifest)
  };

  void setAssetBundleManifest(const engine::Ref<engine::PackageManifest>& manifest) override;
  Names getAssetBundleNames() const override;
  std::string GetAssetBundleHash(const std::string& name) const override;

  engine::Ref<engine::Object> Load(std::string_view path) override;
  engine::Ref<engine::Object> Load(std::string_view path, const engine::AssetKind& type) override;
  // The packages of the last scene stay until `clearLastScene`, for that scene still stands.
  void SearchScene(std::string_view sceneName) override;
  static void clearLastScene();
  void ClearScene() override;

  void Patch(const std::string& name, const engine::Ref<engine::Package>& package) override;
  bool IsAssetsData() const override;
  bool readAssetsData() override;
  void removeAssetsData() override;
  void saveAssetsData() const override;

 private:
  void retireLoaded();
  engine::Ref<engine::Package> packageOf(std::string_view assetName, bool isTemplate);
  engine::Ref<engine::Package> loadBundle(const std::string& name);

  AssetData assetData;
  std::set<std::string> sentNames;  // of assets that somebody else's server decides
  engine::Ref<engine::PackageManifest> assetBundleManifest;
  // None for one that could not be fetched: asking again for each of its assets would hold up the game.
  engine::OrderedMap<std::string, engine::Ref<engine::Package>> loadedAssetBundleList;
  static inline std::vector<engine::Ref<engine::Package>> lastScene;
};
