// The map, formation and camera files as the editors read and write them: in the content's battle package, a record a
// line. Whatever is wrong is thrown, in words for the status line, before anything has changed.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "battle/loading/map_json_manager.h"
#include "engine/base/files.h"
#include "tools/layout/map_tool_tile_manager.h"

namespace layoutFiles {

using Map = MapJsonManager::SaveFileClass;

// What a file's name says.
struct Kind {
  MapToolTileManager::BATTLE_TYPE type;
  std::string scene{};
  int stage = 0;
};
std::optional<Kind> kindOf(const std::string& name);

std::vector<std::string> mapNames();  // "3-2.json", by stage
std::vector<std::string> formationNames();

// Names are bare: none leads out of its folder.
engine::Path pathOf(const std::string& name);
engine::Path cameraPath(int number);

// None when the file is missing or empty.
std::optional<Map> readMap(const std::string& name);
std::optional<MapJsonManager::FormationClass> readFormation(const std::string& name);
std::optional<MapJsonManager::CameraData> readCamera(int number);

void write(const std::string& name, const Map& map);
void write(const std::string& name, const MapJsonManager::FormationClass& formation);
void write(int number, const MapJsonManager::CameraData& camera);

}  // namespace layoutFiles
