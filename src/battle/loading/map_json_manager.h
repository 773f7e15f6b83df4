// The layout files of a battle: the map with all that stands on it, the camera's framing, and the heroes' formations.
// Places are x and z on the ground, angles are degrees, times are seconds.
#pragma once

#include <string_view>
#include <vector>

#include "engine/base/fields.h"
#include "engine/base/files.h"

// One unit of a map.
struct PlacementUnitData {
  int ID = 0;  // in the table "unit"
  int S = 0;   // its section, counted from the battle's first
  float PX = 0, PZ = 0, RY = 0;
  int DK = 0;            // how it enters: a MobAppearDirection::DIRECTION_KIND
  int DD = 0;            // distance of the entrance
  float DT = 0, DH = 0;  // time and height of a jump
  int FN = 0;            // the fence that it waits behind
  bool LO = false;       // the unit stands outside the battlefield
  float T = 0;           // how long the unit waits before its entrance
  int WN = 0;            // its wave
  bool PL = false;       // the unit is visible before its section begins
  FIELDS(ID, S, PX, PZ, RY, DK, DD, DT, DH, FN, LO, T, WN, PL)

  PlacementUnitData Clone() const { return *this; }
};

class MapJsonManager {
 public:
  struct StageData {
    int WC = 0;          // number of sections or waves; the set-up corrects it
    int S = 0;           // only for the editor
    int SS = 1, ES = 5;  // the first and the last section of the scene that the battle uses
    int CT = 0;          // the camera file
    int WT = 10;         // time from one wave to the next
    FIELDS(WC, S, SS, ES, CT, WT)
  };

  // Cells of the defence's grid, for the editor.
  struct AreaData {
    int AreaIndex = 0;
    std::vector<float> PX, PY;  // PY holds z
    FIELDS(AreaIndex, PX, PY)
  };

  struct RespawnLocationData {
    int ID = 0;
    float PX = 0, PZ = 0;
    bool C = false;  // the boss's place
    FIELDS(ID, PX, PZ, C)
  };

  struct SupplyBoxLocationData {
    int ID = 0;
    float PX = 0, PZ = 0, RY = 0;
    FIELDS(ID, PX, PZ, RY)
  };

  struct InteractionSpotLocationData {
    int ID = 0;
    float PX = 0, PZ = 0;
    FIELDS(ID, PX, PZ)
  };

  // A file such as "map/3-2".
  struct SaveFileClass {
    StageData S;
    std::vector<PlacementUnitData> P;
    std::vector<AreaData> A;
    std::vector<RespawnLocationData> RL;
    std::vector<SupplyBoxLocationData> SL;
    std::vector<InteractionSpotLocationData> IL;
    float BFPX = 0, BFPZ = 0, RFPX = 0, RFPZ = 0;  // the centres of the blue and the red formation
    FIELDS(S, P, A, RL, SL, IL, BFPX, BFPZ, RFPX, RFPZ)
  };

  // A file such as "camera/camera_0". At its default place the camera looks at the centre unit.
  struct CameraData {
    float DefaultCameraRotationX = 0, DefaultCameraRotationY = 0, DefaultCameraRotationZ = 0;
    float DefaultCameraPositionX = 0, DefaultCameraPositionY = 0, DefaultCameraPositionZ = 0;
    float DefaultCameraFOV = 0, MaxCameraFOV = 0, MinCameraFOV = 0;
    float CenterUnitPositionX = 0, CenterUnitPositionY = 0, CenterUnitPositionZ = 0;
    float ZoomInRadius = 0;  // the camera uses its narrowest angle while all units are within this radius
    FIELDS(DefaultCameraRotationX, DefaultCameraRotationY, DefaultCameraRotationZ, DefaultCameraPositionX,
           DefaultCameraPositionY, DefaultCameraPositionZ, DefaultCameraFOV, MaxCameraFOV, MinCameraFOV,
           CenterUnitPositionX, CenterUnitPositionY, CenterUnitPositionZ, ZoomInRadius)
  };

  // A file such as "formation/Formation_0".
  struct FormationClass {
    std::vector<int> posArray;  // cells of a grid with five in a row
    FIELDS(posArray)
  };

  // These throw if the text is no such record.
  static SaveFileClass GetSaveJsonToObject(std::string_view json);
  static CameraData GetCameraJsonToObject(std::string_view json);
  static FormationClass GetFormationJsonToObject(std::string_view json);
  static StageData GetStageJsonToObject(std::string_view json);
  static PlacementUnitData GetJsonToDoData(std::string_view json);

  // The camera file as the editor has saved it; all values are 0 if there is none.
  static engine::Path cameraFile(int type);
  static CameraData GetCameraJsonToFile(int type);
};
