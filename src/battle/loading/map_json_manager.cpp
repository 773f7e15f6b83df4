#include "battle/loading/map_json_manager.h"

#include <stdexcept>

#include "engine/data/json.h"
#include "tools/layout/layout_files.h"

using namespace engine;

namespace {

template <class Record>
Record read(std::string_view json) {
  Record record;
  if (const JsonError error = fromJson(json, record)) throw std::runtime_error("layout file: " + error.text);
  return record;
}

}  // namespace

MapJsonManager::SaveFileClass MapJsonManager::GetSaveJsonToObject(std::string_view json) {
  return read<SaveFileClass>(json);
}

MapJsonManager::CameraData MapJsonManager::GetCameraJsonToObject(std::string_view json) {
  return read<CameraData>(json);
}

MapJsonManager::FormationClass MapJsonManager::GetFormationJsonToObject(std::string_view json) {
  return read<FormationClass>(json);
}

MapJsonManager::StageData MapJsonManager::GetStageJsonToObject(std::string_view json) { return read<StageData>(json); }

PlacementUnitData MapJsonManager::GetJsonToDoData(std::string_view json) { return read<PlacementUnitData>(json); }

MapJsonManager::CameraData MapJsonManager::GetCameraJsonToFile(int type) {
  return layoutFiles::readCamera(type).value_or(CameraData());
}
