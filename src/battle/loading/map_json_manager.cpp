#include "battle/loading/map_json_manager.h"

#include <stdexcept>

#include "core/assets/edited_content.h"
#include "engine/base/format.h"
#include "engine/data/json.h"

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

Path MapJsonManager::cameraFile(int type) {
  return folders().content / "packages/battle/camera" / format("camera_{0}.json", type);
}

MapJsonManager::CameraData MapJsonManager::GetCameraJsonToFile(int type) {
  return readContentFile<CameraData>(cameraFile(type)).value_or(CameraData());
}
