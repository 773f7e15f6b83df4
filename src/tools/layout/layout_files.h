// Reads and writes the map, formation and camera files for the editors. They are in the battle package; each
// contains one JSON record. Errors are thrown before anything is changed, with a message for the status line.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "battle/loading/map_json_manager.h"
#include "engine/base/files.h"
#include "tools/layout/map_tool_tile_manager.h"

namespace layoutFiles {

using Map = MapJsonManager::SaveFileClass;

// Kind of battle, scene and stage that a map file's name stands for.
struct Kind {
  MapToolTileManager::BATTLE_TYPE type;
  std::string scene{};
  int stage = 0;
};
std::optional<Kind> kindOf(const std::string& name);

std::vector<std::string> mapNames();  // such as "3-2.json", sorted by stage
std::vector<std::string> formationNames();

// Returns the path of a map or formation; throws if `name` has characters such as "/" that could lead out of the
// folder.
engine::Path pathOf(const std::string& name);
engine::Path cameraPath(int number);

// These return nullopt if the file is missing or empty.
std::optional<Map> readMap(const std::string& name);
std::optional<MapJsonManager::FormationClass> readFormation(const std::string& name);
std::optional<MapJsonManager::CameraData> readCamera(int number);

void write(const std::string& name, const Map& map);
void write(const std::string& name, const MapJsonManager::FormationClass& formation);
void write(int number, const MapJsonManager::CameraData& camera);

}  // namespace layoutFiles
