// Everything that the game loads by path comes from here: from the downloaded content packages when one holds it, else
// from what is built into the application.
//   Resources::Load<engine::Sprite>("face/f_maren"), Resources::Load<engine::SceneObject>("LoadingDark")
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/base/game_object.h"
#include "engine/data/assets.h"

// Where the assets come from. As it stands here it knows no packages and serves what is built in.
class IAssetManager {
 public:
  using Names = std::vector<std::string>;

  virtual ~IAssetManager() = default;

  virtual void setAssetBundleManifest(const engine::Ref<engine::PackageManifest>&) {}
  virtual Names getAssetBundleNames() const { return {}; }
  virtual std::string GetAssetBundleHash(const std::string&) const { return std::string(32, '0'); }

  // None when there is no such asset, or it is of another kind. Without a kind templates aren't looked for.
  virtual engine::Ref<engine::Object> Load(std::string_view path);
  virtual engine::Ref<engine::Object> Load(std::string_view path, const engine::AssetKind& type);

  // Before a scene opens: loads the package that holds it, and lets go of all others.
  virtual void SearchScene(std::string_view) {}
  virtual void ClearScene() {}

  // The index of what the packages hold; a file keeps it from one start to the next.
  virtual void Patch(const std::string&, const engine::Ref<engine::Package>&) {}
  virtual bool IsAssetsData() const { return false; }
  virtual bool readAssetsData() { return false; }  // whether it is complete
  virtual void removeAssetsData() {}
  virtual void saveAssetsData() const {}
};
using NoAssetBundleManager = IAssetManager;

class Resources {
 public:
  static inline std::unique_ptr<IAssetManager> assetManager = std::make_unique<NoAssetBundleManager>();
  // From now on the content packages come first.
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
