// Finds the files of scenes, which have the ending "scene" (template.h), in the loaded packages and content/builtin.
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

struct AssetName {
  std::string path;
  const AssetKind* kind;
};
// Returns the templates and pictures that the scene's file names, in the order of the file. They can be loaded in
// advance, so that opening the scene takes less time.
std::vector<AssetName> assetsOfScene(const std::string& scene);

}  // namespace engine
