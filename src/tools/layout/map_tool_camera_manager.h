// The editor of camera files, in the scene "StageTool": views are captured from the tool's camera, marker figures on
// the grid give the centre and the radius of the closest one, and a map is told which camera is its own.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "battle/loading/map_json_manager.h"
#include "core/base/game_object.h"
#include "engine/base/math.h"

class MapToolManager;
class MapToolTileManager;

class MapToolCameraManager : public engine::Component {
  COMPONENT(MapToolCameraManager, engine::Component)

  engine::Ref<MapToolManager> toolmanager;
  engine::Ref<MapToolTileManager> tilemanager;
  engine::Ref<engine::Camera> mainCamera;
  FIELDS(toolmanager, tilemanager, mainCamera)

  float defaultFov = 0, minFov = 0, maxFov = 0;

  const std::vector<std::string>& GetMapList() const;
  const std::vector<std::string>& GetFileList() const { return fileNames; }
  void LoadMap(int no);

  // The marker that the next press moves.
  void SetHero() { select(centerUnit); }
  void SetHero(int no) { select(sideUnits.at(std::size_t(no))); }
  bool placeMarker(engine::Vec2 pixel);

  void SaveMaxCamera();
  void SaveMinCamera(float f);
  void SaveDefaultCamera(float f);
  void SetMaxCamera();
  void SetDefaultCamera() { SetCameraFOV(defaultFov); }
  void SetMinCamera() { SetCameraFOV(minFov); }
  void SetCameraFOV(float f);  // 0 would show nothing, and is left out

  // These throw, and change nothing, when a file is there but can't be read.
  MapJsonManager::CameraData SaveFile(int fileNo);
  MapJsonManager::CameraData LoadFile(int fileNo);
  void SaveMapFile(int fileno, int type);

  void onCreated() override;

 private:
  void select(GameObject& marker);
  void placeReferenceFigures();

  engine::Vec3 defaultPos{0}, defaultRot{0};
  bool isMinSave = false, isDefaultSave = false, isMaxSave = false;
  // Hidden until they are placed or restored for the loaded file; only those that show are saved.
  GameObject centerUnit, selectedUnit;
  std::array<GameObject, 4> sideUnits;
  std::vector<std::string> fileNames;
};
