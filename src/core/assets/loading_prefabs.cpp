#include "core/assets/loading_prefabs.h"

#include "core/assets/resources.h"
#include "engine/base/text.h"
#include "engine/data/pictures.h"

using namespace engine;

REGISTER(LoadingPrefabs)

namespace {

template <class T>
Ref<T> found(LoadingPrefabs::Kept<T>& all, const std::string& key, const std::string& path) {
  Ref<T>& asset = all[key];
  if (!asset) asset = Resources::Load<T>(path);
  return asset;
}

}  // namespace

GameObject LoadingPrefabs::getPrefab(const std::string& path) { return found(prefabs, path, path); }
Ref<Sprite> LoadingPrefabs::getSprite(const std::string& path) { return found(sprites, lastPart(path), path); }
Ref<Texture> LoadingPrefabs::getTex(const std::string& path) { return found(textures, lastPart(path), path); }
Ref<TextAsset> LoadingPrefabs::getTextAsset(const std::string& path) { return found(TextAssets, lastPart(path), path); }

Ref<Sprite> LoadingPrefabs::getSpriteStreaming(const std::string& fileName) const {
  const auto place = spriteSteamings.find(fileName);
  return place == spriteSteamings.end() ? nullptr : place->second;
}

void LoadingPrefabs::onDestroyed() {
  for (const auto& [file, sprite] : spriteSteamings) destroy(sprite);
}
