// Keeps what was loaded by path, so that battles find it at once. Templates are kept by their path, all else by the
// last part of it: "face/f_maren" and "f_maren" are the same sprite.
#pragma once

#include <string>
#include <unordered_map>

#include "core/base/game_object.h"

class LoadingPrefabs : public engine::Component {
  COMPONENT(LoadingPrefabs, engine::Component)

  // None when there is no such asset; then the next call looks again.
  GameObject getPrefab(const std::string& path);
  engine::Ref<engine::Sprite> getSprite(const std::string& path);
  engine::Ref<engine::Texture> getTex(const std::string& path);
  engine::Ref<engine::TextAsset> getTextAsset(const std::string& path);
  // Of the files shipped beside the program; whoever made the sprite has put it there, and it goes with this.
  engine::Ref<engine::Sprite> getSpriteStreaming(const std::string& fileName) const;

  // What the dead are drawn with.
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
