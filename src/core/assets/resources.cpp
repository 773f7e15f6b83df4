/*
 * Loads assets through the current asset manager, which serves the built-in assets until
 * SetAsssetManager replaces it.
 */
#include "core/assets/resources.h"

#include "core/assets/asset_bundle_cdn_manager.h"
#include "engine/data/template.h"

using namespace engine;

Ref<Object> IAssetManager::Load(std::string_view path) { return builtin().load(path); }
Ref<Object> IAssetManager::Load(std::string_view path, const AssetKind& type) { return findAsset(path, type); }

void Resources::SetAsssetManager() {
  assetManager->ClearScene();
  // The assignment destroys the old manager, so it has to clear its scene before this.
  assetManager = std::make_unique<AssetBundleCDNManager>();
}

bool Resources::IsAsssetMode() { return dynamic_cast<AssetBundleCDNManager*>(assetManager.get()) != nullptr; }

GameObject Resources::LoadTemplate(std::string_view path) {
  const Ref<Template> found = Load<Template>(path);
  return found ? found->object : nullptr;
}
