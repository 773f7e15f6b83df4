// Loads the downloaded content packages: finds the one that holds an asset or a scene, and loads it with its
// dependencies when it is first needed.
#pragma once

#include <set>

#include "core/assets/resources.h"
#include "core/base/game_object.h"
#include "engine/base/fields.h"

class AssetBundleCDNManager : public IAssetManager {
 public:
  // Names are without folder and extension, in lower case. All assets but templates share one list, so even a picture
  // and a sound can't have the same name.
  struct AssetData {
    engine::OrderedMap<std::string, std::string> gameObjectList;    // template name -> package
    engine::OrderedMap<std::string, std::string> noGameObjectList;  // name of any other asset -> package
    engine::OrderedMap<std::string, Names> SceneList;               // package -> its scenes
    std::string manifest;  // hash of the package lists that this index was made for
    FIELDS(gameObjectList, noGameObjectList, SceneList, manifest)
  };

  void setAssetBundleManifest(const engine::Ref<engine::PackageManifest>& manifest) override;
  Names getAssetBundleNames() const override;
  std::string GetAssetBundleHash(const std::string& name) const override;

  engine::Ref<engine::Object> Load(std::string_view path) override;
  engine::Ref<engine::Object> Load(std::string_view path, const engine::AssetKind& type) override;
  // Loads the scene's package. The packages of the last scene stay loaded until `clearLastScene`, as that scene still
  // exists.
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
  std::set<std::string> sentNames;  // assets that come from a third-party server
  engine::Ref<engine::PackageManifest> assetBundleManifest;
  // nullptr if the package could not be fetched: fetching it again for each of its assets would block the game.
  engine::OrderedMap<std::string, engine::Ref<engine::Package>> loadedAssetBundleList;
  static inline std::vector<engine::Ref<engine::Package>> lastScene;
};
