// Cache of assets that were loaded by path, for fast access in battles. Templates are cached by their path, other
// assets by its last part: "face/f_maren" and "f_maren" are the same sprite.
#pragma once

#include <string>
#include <unordered_map>

#include "core/base/game_object.h"

class LoadingPrefabs : public engine::Component {
  COMPONENT(LoadingPrefabs, engine::Component)

  // These return nullptr if there is no such asset; the next call tries again.
  GameObject getPrefab(const std::string& path);
  engine::Ref<engine::Sprite> getSprite(const std::string& path);
  engine::Ref<engine::Texture> getTex(const std::string& path);
  engine::Ref<engine::TextAsset> getTextAsset(const std::string& path);
  // A picture that is shipped beside the program. Returns only what the loading panel has put into `spriteSteamings`;
  // destroyed with this component.
  engine::Ref<engine::Sprite> getSpriteStreaming(const std::string& fileName) const;

  // The shader that tints units, e.g. when they are hit or dead.
  static constexpr const char* deadShader = "Mobile/Bumped SpecularHit";
  static const char* GetDeadShader() { return deadShader; }

  template <class T>
  using Kept = std::unordered_map<std::string, engine::Ref<T>>;
  Kept<engine::SceneObject> prefabs;
  Kept<engine::Sprite> sprites;
  Kept<engine::Sprite> spriteSteamings;
  Kept<engine::Texture> textures;
  Kept<engine::SoundClip> Sounds;
  Kept<engine::TextAsset> TextAssets;

  void onDestroyed() override;
};
