// Loads assets by path: from the downloaded content packages if one has the asset, otherwise from the application's
// built-in assets.
//   Resources::Load<engine::Sprite>("face/f_maren"), Resources::Load<engine::SceneObject>("LoadingDark")
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/base/game_object.h"
#include "engine/data/assets.h"

// Source of assets. This base class has no packages and serves the built-in assets.
class IAssetManager {
 public:
  using Names = std::vector<std::string>;

  virtual ~IAssetManager() = default;

  virtual void setAssetBundleManifest(const engine::Ref<engine::PackageManifest>&) {}
  virtual Names getAssetBundleNames() const { return {}; }
  virtual std::string GetAssetBundleHash(const std::string&) const { return std::string(32, '0'); }

  // nullptr if there is no such asset, or it is of another kind. Templates in content packages are only found with
  // their kind.
  virtual engine::Ref<engine::Object> Load(std::string_view path);
  virtual engine::Ref<engine::Object> Load(std::string_view path, const engine::AssetKind& type);

  // Called before a scene opens: loads the scene's package. The old scene's packages are unloaded once that scene has
  // closed.
  virtual void SearchScene(std::string_view) {}
  virtual void ClearScene() {}

  // The index of assets by package. It is saved in a file between starts.
  virtual void Patch(const std::string&, const engine::Ref<engine::Package>&) {}
  virtual bool IsAssetsData() const { return false; }
  virtual bool readAssetsData() { return false; }  // returns false if there is no valid index
  virtual void removeAssetsData() {}
  virtual void saveAssetsData() const {}
};
using NoAssetBundleManager = IAssetManager;

class Resources {
 public:
  static inline std::unique_ptr<IAssetManager> assetManager = std::make_unique<NoAssetBundleManager>();
  // Switches to the content packages.
  static void SetAsssetManager();
  static bool IsAsssetMode();

  template <class T>
  static engine::Ref<T> Load(std::string_view path) {
    if constexpr (std::is_same_v<T, engine::SceneObject>)
      return LoadTemplate(path);
    else
      return engine::as<T>(assetManager->Load(path, *engine::assetKind<T>()));
  }

 private:
  static GameObject LoadTemplate(std::string_view path);
};
