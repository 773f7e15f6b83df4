// Scenes are files with the ending "scene" (template.h). They come from the loaded packages or from what is built in.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/assets.h"

namespace engine {

struct SceneFile {
  std::string name;
  std::string text;
};
std::optional<SceneFile> findSceneFile(const std::string& scene);

// The templates and pictures that the file names, in its order. Whoever loads them before spares the frame that opens
// the scene.
struct AssetName {
  std::string path;
  const AssetKind* kind;
};
std::vector<AssetName> assetsOfScene(const std::string& scene);

}  // namespace engine
