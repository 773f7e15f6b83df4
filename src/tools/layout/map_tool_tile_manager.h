// Grid of the editors: cells above a battle's scene, and the units and markers on them. It also stores the sections
// that aren't visible. A cell is an object named by its id; the units and markers on it are its children.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "battle/loading/map_json_manager.h"
#include "core/base/game_object.h"
#include "data/tables/unit.h"
#include "engine/base/math.h"

class MapToolManager;

// Exact position and rotation of a unit or marker on a cell, so that loaded values are saved unchanged.
class GridPose : public engine::Component {
  COMPONENT(GridPose, engine::Component)

  float x = 0, z = 0, yaw = 0;
  void turnTo(float degrees);
};

class MapToolTileManager : public engine::Component {
  COMPONENT(MapToolTileManager, engine::Component)

  enum BATTLE_TYPE { NONE = 0, WORLD = 1, LEAGUE = 2, SUMMON = 3, DEFENCE = 4, FORMATION = 5 };
  using Map = MapJsonManager::SaveFileClass;
  using Placements = std::vector<PlacementUnitData>;
  using RespawnSpots = std::vector<MapJsonManager::RespawnLocationData>;
  using SupplyBoxSpots = std::vector<MapJsonManager::SupplyBoxLocationData>;
  using InteractionSpots = std::vector<MapJsonManager::InteractionSpotLocationData>;

  static constexpr const char *respawnTag = "Respawn", *supplyBoxTag = "SupplyBox", *interactionTag = "Interaction",
                              *formationTag = "Formation";

  engine::Ref<MapToolManager> manager;
  GameObject tileGrid, gridLine, selectCanvas, cameraCanvas, mapCanvas;
  bool beginsWithCamera = false;
  FIELDS(manager, tileGrid, gridLine, selectCanvas, cameraCanvas, mapCanvas, beginsWithCamera)

  BATTLE_TYPE type = NONE;

  void openMapEditor() { showScreen(mapCanvas); }
  void openCameraEditor() { showScreen(cameraCanvas); }
  void openShowRoom();
  OPERATIONS(openMapEditor, openCameraEditor, openShowRoom)
  // Shows a scene behind the grid, replacing the previous one.
  void showScene(const std::string& name);

  // ---- Grid
  void CreateMap(int start);
  void ResetTile();
  void RemoveAll();
  void moveToSection(int section);
  void DrawLimitLine(int outline);
  int GetWidth() const;  // of the playable area, in cells
  int GetHeight() const;
  const std::vector<GameObject>& GetTiles() const { return grids; }
  GameObject GetGridTransform(int id) const;    // null if outside the grid
  int GetGridId(float posX, float posZ) const;  // -1 if outside the grid; 0 for NONE and FORMATION
  int GetCenterGridID() const;
  static int idOf(const GameObject& cellOrUnit);
  static GameObject cellOf(const engine::SceneObject& hit);  // `hit` or its parent, if one is a cell; else null
  static void highlight(const GameObject& cell, std::optional<engine::Color> color);

  // ---- Units

  // Places a unit with the id, rotation and entrance in `settings`. With `isLoad`, its exact position comes from there,
  // too, and it isn't counted. Returns null if there is no such cell, unit or model.
  GameObject PlaceUnit(const PlacementUnitData& settings, int gridId, bool isLoad);
  void SetUnitCount(Unit::KIND kind, bool isAdd);
  static std::vector<GameObject> unitsOn(const GameObject& cell);
  static PlacementUnitData placementOf(const GameObject& unit);
  void turn(const GameObject& thing, float degrees);  // `thing` is a unit or a marker

  // ---- Spots

  // Respawn, supply-box and interaction spots belong to no section. They are kept in lists; the markers on the grid
  // only show them.
  void PlaceRespawnLocation(int id, int gridId, bool isBoss);
  void PlaceSupplyBoxLocation(int gridId);
  void PlaceInteractionLocation(int gridId);
  GameObject PlaceFormationLocation(const GameObject& cell, bool isBlue);
  void LoadFormationLocation(bool isBlue, float x, float z);
  void LoadRespawnLocation(const RespawnSpots& list);
  void LoadSupplyBoxLocation(const SupplyBoxSpots& list) { supplyBoxSpots = list; }
  void LoadInteractionSpotLocation(const InteractionSpots& list) { interactionSpots = list; }
  void showSpots();
  void removeSpot(const GameObject& marker);
  const RespawnSpots& GetRespawnLocationData() const { return respawnSpots; }
  const SupplyBoxSpots& GetSupplyBoxLocationData() const { return supplyBoxSpots; }
  const InteractionSpots& GetInteractionSpotLocationData() const { return interactionSpots; }
  static GameObject markerOn(const GameObject& cell, const char* tag);

  // ---- Sections, numbered from 0
  void SetGridData(int sectionNo);
  Placements GetGridData(int section) const;
  Placements GetGridDatas() const;
  void SetLoadData(const Map& record);
  void LoadMap(const Map& record);  // counts the monsters of all sections, and shows section 0
  void LoadMap(const Placements& list, bool isFirst, const Map& record);
  void SectionMove(int ori, int copy);
  // Despite its name, this moves the units, like SectionMove. It also shifts them to the position of the new section.
  void SectionCopy(int ori, int copy);
  void SetSection(int start, int oldStart, int end);

  void LoadFormationMap(const std::vector<int>& ids);
  std::vector<int> GetFormationData() const;

  void onStarted() override;

 private:
  int margin() const;
  int rowLength() const { return GetWidth() + 2 * margin(); }
  int rowCount() const { return GetHeight() + 2 * margin(); }
  void showScreen(const GameObject& screen);
  engine::Sequence changeScene();
  void drawLines();
  void createCells();
  void showSpot(const MapJsonManager::RespawnLocationData& spot);
  void showSpot(const MapJsonManager::SupplyBoxLocationData& spot);
  void showSpot(const MapJsonManager::InteractionSpotLocationData& spot);
  template <class Spot>
  void addSpot(std::vector<Spot>& spots, const Spot& spot);
  float yawToCenter(const GameObject& cell) const;

  std::vector<GameObject> grids, limitLines;
  BATTLE_TYPE builtType = NONE;
  int startSection = 1;
  std::string shownScene, wantedScene;
  bool isChangingScene = false;

  std::map<int, Placements> SectionUnitsData;
  Placements unshown;  // units of the visible section that are outside the grid or have no model
  RespawnSpots respawnSpots;
  SupplyBoxSpots supplyBoxSpots;
  InteractionSpots interactionSpots;
};
