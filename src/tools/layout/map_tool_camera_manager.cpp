/*
 * Edits the views of a battle camera over a chosen scene, with markers for its centre and sides.
 * The Save...Camera methods keep a view in memory and raise a flag; SaveFile() then merges the
 * flagged views and placed markers into the camera's file. LoadFile() goes the other way: it
 * replaces the values in memory, lowers the flags and moves the camera to the widest view.
 * SaveMapFile() enters a camera's number in a map's file. onCreated() has to run first, as it
 * fetches the file names and places the figures.
 */
#include "tools/layout/map_tool_camera_manager.h"

#include <algorithm>

#include "core/assets/resources.h"
#include "engine/physics/queries.h"
#include "engine/scene/world.h"
#include "engine/view/camera.h"
#include "tools/layout/layout_files.h"
#include "tools/layout/map_tool_manager.h"

using namespace engine;
using CameraData = MapJsonManager::CameraData;

REGISTER(MapToolCameraManager)

namespace {

constexpr const char* markerTemplate = "lumen";

struct Reference {
  const char* model;
  Vec3 position;
  float yaw, scale = 1;
};
// Figures for orientation: at the corners of a section, a line-up, and a boss.
constexpr Reference references[] = {
    {"vix", {0.5f, 0, 0.5f}, 180},    {"vix", {23.5f, 0, 0.5f}, 180},           {"vix", {0.5f, 0, 14.5f}, 180},
    {"vix", {23.5f, 0, 14.5f}, 180},  {"corvin", {7.5f, 0, 4.5f}, 90},          {"corvin", {7.5f, 0, 7.5f}, 90},
    {"corvin", {7.5f, 0, 10.5f}, 90}, {"erratum", {23.5f, 0, 7.5f}, 270, 1.2f},
};

// Works by prefix, and what matches none, such as "stage_1", counts as a world scene.
MapToolTileManager::BATTLE_TYPE typeOfScene(const std::string& name) {
  if (name.starts_with("League")) return MapToolTileManager::LEAGUE;
  if (name.starts_with("WI_ruins")) return MapToolTileManager::SUMMON;
  if (name.starts_with("WI_colosseum")) return MapToolTileManager::DEFENCE;
  return MapToolTileManager::WORLD;
}

// A marker exists from the moment it is selected, but is active only once it stands on a cell, so
// both must be checked.
bool isPlaced(const GameObject& marker) { return marker && marker->active(); }

// Returns half the diagonal of the rectangle around the markers. In x and z it begins at 15 or below and ends at 0 or
// above, wherever the markers are.
float radiusAround(const std::array<GameObject, 4>& markers) {
  // The y of these vectors holds z. Markers from x 5 to 20 and z 2 to 10 give sides of 15 and 8, a
  // diagonal of 17 and a radius of 8.5.
  Vec2 least(15), most(0);
  for (const GameObject& marker : markers) {
    const Vec3 at = marker->position();
    least = {std::min(least.x, at.x), std::min(least.y, at.z)};
    most = {std::max(most.x, at.x), std::max(most.y, at.z)};
  }
  return length(most - least) / 2;
}

void store(Vec3 value, float& x, float& y, float& z) { std::tie(x, y, z) = std::tie(value.x, value.y, value.z); }

}  // namespace

void MapToolCameraManager::onCreated() {
  toolmanager->InitMapFile();
  placeReferenceFigures();
  fileNames = layoutFiles::mapNames();
  // Replaces only a missing angle; one that is set in the scene stays.
  if (mainCamera->fieldOfView == 0) mainCamera->fieldOfView = 30;
}

void MapToolCameraManager::placeReferenceFigures() {
  for (const Reference& each : references) {
    const Place place{each.position, fromEuler(0, each.yaw, 0)};
    copy(Resources::Load<SceneObject>(each.model), place, tilemanager->object().parent())
        ->setLocalScale(Vec3(each.scale));
  }
}

const std::vector<std::string>& MapToolCameraManager::GetMapList() const { return toolmanager->sceneNames; }

void MapToolCameraManager::LoadMap(int no) {
  // at() throws if the index is out of range.
  const std::string& name = GetMapList().at(std::size_t(no));
  tilemanager->showScene(name);
  tilemanager->type = typeOfScene(name);
  tilemanager->CreateMap(1);
}

// ---- Markers

// The markers aren't children of the grid, whose cells are cleared for each scene.
void MapToolCameraManager::select(GameObject& marker) {
  // `marker` refers to the manager's own field, so the copy made at the first selection is kept
  // there and used again later.
  if (!marker) {
    marker = copy(Resources::Load<SceneObject>(markerTemplate), {Vec3(0), fromEuler(0, 180, 0)},
                  tilemanager->object().parent());
    // An active marker would count as placed, and SaveFile() would store its position at the
    // origin.
    marker->setActive(false);
  }
  selectedUnit = marker;
}

bool MapToolCameraManager::placeMarker(Vec2 pixel) {
  if (!selectedUnit) return false;
  for (const Hit& hit : rayCast(mainCamera->rayThrough(pixel))) {
    // The ray may also meet other things, such as figures; these are passed over until a cell
    // turns up.
    if (hit.collider->object().tag != "Grid") continue;
    selectedUnit->setPosition(hit.collider->object().toWorld({0, 0.5f, 0}));
    selectedUnit->setActive(true);
    return true;
  }
  return false;
}

// ---- Views

void MapToolCameraManager::SaveMaxCamera() {
  // The widest view is the one that brings a position and rotation with it. The other two store
  // only an angle.
  maxFov = mainCamera->fieldOfView;
  defaultPos = mainCamera->object().position();
  defaultRot = mainCamera->object().euler();
  isMaxSave = true;
}

void MapToolCameraManager::SaveMinCamera(float f) {
  minFov = f;
  isMinSave = true;
}

void MapToolCameraManager::SaveDefaultCamera(float f) {
  defaultFov = f;
  isDefaultSave = true;
}

void MapToolCameraManager::SetMaxCamera() {
  // 0 means that there is no widest view, so the camera stays where it is.
  if (maxFov <= 0) return;
  mainCamera->object().setPosition(defaultPos);
  mainCamera->object().setRotation(fromEuler(defaultRot));
  SetCameraFOV(maxFov);
}

void MapToolCameraManager::SetCameraFOV(float f) {
  if (f > 0) mainCamera->fieldOfView = f;
}

// ---- Files

CameraData MapToolCameraManager::SaveFile(int fileNo) {
  // Starts from what the file holds, so that views not captured since the last load or save keep
  // their stored values. If only the closest view was captured, the widest and usual angles come
  // from the file.
  CameraData data = MapJsonManager::GetCameraJsonToFile(fileNo);
  if (isMinSave) data.MinCameraFOV = minFov;
  if (isDefaultSave) data.DefaultCameraFOV = defaultFov;
  if (isMaxSave) {
    data.MaxCameraFOV = maxFov;
    store(defaultPos, data.DefaultCameraPositionX, data.DefaultCameraPositionY, data.DefaultCameraPositionZ);
    store(defaultRot, data.DefaultCameraRotationX, data.DefaultCameraRotationY, data.DefaultCameraRotationZ);
  }
  if (isPlaced(centerUnit))
    store(centerUnit->position(), data.CenterUnitPositionX, data.CenterUnitPositionY, data.CenterUnitPositionZ);
  // Needs all four side markers; with fewer, the radius in the file is kept.
  if (std::ranges::all_of(sideUnits, isPlaced)) data.ZoomInRadius = radiusAround(sideUnits);
  layoutFiles::write(fileNo, data);
  // Comes after the write, so if that throws, the flags stay up and the next attempt still
  // includes the views.
  isMinSave = isDefaultSave = isMaxSave = false;
  return data;
}

CameraData MapToolCameraManager::LoadFile(int fileNo) {
  const CameraData data = MapJsonManager::GetCameraJsonToFile(fileNo);
  defaultFov = data.DefaultCameraFOV;
  maxFov = data.MaxCameraFOV;
  minFov = data.MinCameraFOV;
  defaultPos = {data.DefaultCameraPositionX, data.DefaultCameraPositionY, data.DefaultCameraPositionZ};
  defaultRot = {data.DefaultCameraRotationX, data.DefaultCameraRotationY, data.DefaultCameraRotationZ};
  // Markers left from the previous camera would otherwise count as placed and be saved into this
  // one.
  for (const GameObject& marker : {centerUnit, sideUnits[0], sideUnits[1], sideUnits[2], sideUnits[3]})
    if (marker) marker->setActive(false);
  // An x of 0 means that no centre was stored. The side markers can't be brought back, as the file
  // has only their radius.
  if (data.CenterUnitPositionX > 0) {
    // SetHero() makes the centre the selected marker, so the user's own choice is remembered here
    // and restored below.
    const GameObject selected = selectedUnit;
    SetHero();
    centerUnit->setPosition({data.CenterUnitPositionX, data.CenterUnitPositionY, data.CenterUnitPositionZ});
    centerUnit->setActive(true);
    selectedUnit = selected;
  }
  // Uses the angle, position and rotation that were just read, so it must come after them.
  SetMaxCamera();
  isMinSave = isDefaultSave = isMaxSave = false;
  return data;
}

void MapToolCameraManager::SaveMapFile(int fileno, int type) {
  const std::string& name = fileNames.at(std::size_t(fileno));
  // Reads the whole record and changes one value, so that the rest of the map survives. A missing
  // or empty file starts as a default record.
  layoutFiles::Map map = layoutFiles::readMap(name).value_or(layoutFiles::Map());
  map.S.CT = type;
  layoutFiles::write(name, map);
}
