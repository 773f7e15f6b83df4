// Editor of camera files, in the scene "StageTool". Views are captured from the tool's camera. Marker figures on the
// grid set the centre and the radius of the closest view. Finally, a map is assigned its camera.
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

  // Select the marker that the next press places: the centre, or one of the four sides.
  void SetHero() { select(centerUnit); }
  void SetHero(int no) { select(sideUnits.at(std::size_t(no))); }
  bool placeMarker(engine::Vec2 pixel);

  void SaveMaxCamera();
  void SaveMinCamera(float f);
  void SaveDefaultCamera(float f);
  void SetMaxCamera();
  void SetDefaultCamera() { SetCameraFOV(defaultFov); }
  void SetMinCamera() { SetCameraFOV(minFov); }
  void SetCameraFOV(float f);  // ignores 0, which would show nothing

  // These throw and change nothing if an existing file can't be read.
  MapJsonManager::CameraData SaveFile(int fileNo);
  MapJsonManager::CameraData LoadFile(int fileNo);
  void SaveMapFile(int fileno, int type);

  void onCreated() override;

 private:
  void select(GameObject& marker);
  void placeReferenceFigures();

  engine::Vec3 defaultPos{0}, defaultRot{0};
  bool isMinSave = false, isDefaultSave = false, isMaxSave = false;
  // Markers. They are hidden until they are placed. Loading a file hides them, except for the centre if the file has
  // it. Only visible markers are saved.
  GameObject centerUnit, selectedUnit;
  std::array<GameObject, 4> sideUnits;
  std::vector<std::string> fileNames;
};
