// MapToolTileManager: units and markers on the cells, and their conversion to and from the records.
#include <algorithm>
#include <cmath>

#include "core/assets/resources.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/world.h"
#include "engine/view/renderer.h"
#include "tools/layout/map_tool_manager.h"
#include "tools/layout/map_tool_tile_manager.h"

using namespace engine;

namespace {

// Turns records into objects on the cells and back. Units go from the list of a section through
// LoadMap and PlaceUnit to the cells, and SetGridData collects them again before another section
// is shown. Between the two, GridPose holds their exact position, and `unshown` those that
// couldn't be placed. Spots work differently: their lists are what counts, and markers are drawn
// from them, so a change to a marker must also reach its list. Cells are found by position, so the
// grid must already stand at the right section.
constexpr int formationFigure = 1;
constexpr Color red = Color::rgb(0xCA1818), yellow = Color::rgb(0xFFC838), blue = Color::rgb(0x3E7FD0),
                green = Color::rgb(0x5FA83A);

// Degrees from +z towards +x: (1, 0, 0) gives 90 and (-1, 0, 0) gives -90. The zero test is needed
// because atan2 returns 180 degrees for a z of -0, which a negated position can contain.
float yawAlong(Vec3 way) { return way.x == 0 && way.z == 0 ? 0 : std::atan2(way.x, way.z) * 180 / pi; }

Ref<GridPose> pose(const GameObject& thing, float x, float z, float yaw) {
  const Ref<GridPose> made = thing->getOrAdd<GridPose>();
  made->x = x;
  made->z = z;
  made->turnTo(yaw);
  return made;
}

struct Marker {
  const char *tag, *look;
  Vec3 scale;
  float height;
};
constexpr Marker respawnMarker{MapToolTileManager::respawnTag, "tools/SpotMarker", {0.8f, 0.5f, 0.8f}, 0.26f};
constexpr Marker supplyBoxMarker{MapToolTileManager::supplyBoxTag, "tools/SpotMarker", {0.8f, 0.5f, 0.8f}, 0.26f};
constexpr Marker interactionMarker{MapToolTileManager::interactionTag, "tools/SpotMarker", {2.4f, 0.5f, 2.4f}, 0.26f};
constexpr Marker formationMarker{MapToolTileManager::formationTag, "tools/FormationMarker", {5, 0.5f, 9}, 0.24f};

// The tag is what markerOn, removeSpot and turn go by. The pose gets the position of the cell; the
// exact one of a spot stays in its list.
GameObject mark(const GameObject& cell, const Marker& kind, const std::string& number, Color tint, float yaw) {
  const GameObject marker = copy(Resources::Load<SceneObject>(kind.look), cell);
  marker->tag = kind.tag;
  marker->name = kind.tag + number;
  marker->setLocalPosition({0, kind.height, 0});
  marker->setLocalScale(kind.scale);
  for (const Ref<Renderer>& part : marker->getAllInChildren<Renderer>()) part->color = tint;
  pose(marker, cell->position().x, cell->position().z, yaw);
  return marker;
}

}  // namespace

// ---- Units

GameObject MapToolTileManager::PlaceUnit(const PlacementUnitData& settings, int gridId, bool isLoad) {
  const GameObject cell = GetGridTransform(gridId);
  const TableRow<StageUnitScript> row = StageUnitScript::GET(settings.ID);
  const GameObject model = cell && row ? Resources::Load<SceneObject>(row->prefab) : nullptr;
  // Nothing has been created or hidden up to here, so a caller can keep the record elsewhere, as
  // LoadMap does.
  if (!model) return nullptr;

  // Only the newest unit of a cell is visible; the others stay its children and are still saved.
  // This comes before the new unit gets its AppearData, or unitsOn would find and hide it as well.
  for (const GameObject& other : unitsOn(cell)) other->setActive(false);
  const GameObject unit = copy(model, cell);
  unit->name = std::to_string(settings.ID);
  unit->setLocalScale(Vec3(row->size));
  unit->setLocalPosition(model->localPosition() + Vec3(0, 0.5f, 0));
  unit->add<MapToolManager::AppearData>()->SetData(settings);
  const Vec3 at = isLoad ? Vec3(settings.PX, 0, settings.PZ) : cell->position();
  pose(unit, at.x, at.z, settings.RY);
  // Loaded units were counted by LoadMap for all sections at once; counting them here would add
  // them again each time their section is shown.
  if (!isLoad) SetUnitCount(row->kind, true);
  return unit;
}

void MapToolTileManager::SetUnitCount(Unit::KIND kind, bool isAdd) {
  if (kind == Unit::KIND::MOB) manager->mobCount += isAdd ? 1 : -1;
  if (kind == Unit::KIND::MIDDLEBOSS) manager->middleBossCount += isAdd ? 1 : -1;
  manager->showCounts();
}

std::vector<GameObject> MapToolTileManager::unitsOn(const GameObject& cell) {
  std::vector<GameObject> units;
  for (const auto& thing : cell->children())
    if (thing->get<MapToolManager::AppearData>()) units.emplace_back(thing.get());
  return units;
}

// Needs the AppearData and GridPose that PlaceUnit adds. The id comes from the object's name, so a
// unit mustn't be renamed. Section and wave are left for SetGridData to settle.
PlacementUnitData MapToolTileManager::placementOf(const GameObject& unit) {
  PlacementUnitData placement = unit->get<MapToolManager::AppearData>()->Clone();
  const GridPose& at = *unit->get<GridPose>();
  placement.ID = idOf(unit);
  placement.PX = at.x;
  placement.PZ = at.z;
  placement.RY = at.yaw;
  return placement;
}

// ---- Spots

GameObject MapToolTileManager::markerOn(const GameObject& cell, const char* tag) {
  for (const auto& thing : cell->children())
    if (thing->tag == tag) return thing.get();
  return nullptr;
}

// Without a centre of its own, a kind of battle uses cell 0. The centre cell isn't checked for
// null: callers already hold a cell, and the grid must have been built for the current `type`.
float MapToolTileManager::yawToCenter(const GameObject& cell) const {
  return yawAlong(GetGridTransform(GetCenterGridID())->position() - cell->position());
}

// Inserts the spot in the order of the cells.
template <class Spot>
void MapToolTileManager::addSpot(std::vector<Spot>& spots, const Spot& spot) {
  const int cell = GetGridId(spot.PX, spot.PZ);
  // Goes before the first larger id, thus behind equal ones: 7 lands between 5 and 9, a second 9
  // after the first. Loaded lists aren't sorted, so there the order holds only as far as they
  // bring it along.
  spots.insert(std::ranges::find_if(spots, [&](const Spot& other) { return GetGridId(other.PX, other.PZ) > cell; }),
               spot);
  showSpot(spot);
}

void MapToolTileManager::PlaceRespawnLocation(int id, int gridId, bool isBoss) {
  const GameObject cell = GetGridTransform(gridId);
  if (!cell) return;
  addSpot(respawnSpots, {id, cell->position().x, cell->position().z, isBoss});
  manager->showCounts();
}

void MapToolTileManager::PlaceSupplyBoxLocation(int gridId) {
  // The rotation goes straight into the list, without turnTo, so it is wrapped here: -90 + 360 =
  // 270, and 180 + 360 = 540 becomes 180.
  if (const GameObject cell = GetGridTransform(gridId))
    addSpot(supplyBoxSpots,
            {gridId, cell->position().x, cell->position().z, std::fmod(yawToCenter(cell) + 360, 360.f)});
}

void MapToolTileManager::PlaceInteractionLocation(int gridId) {
  if (const GameObject cell = GetGridTransform(gridId))
    addSpot(interactionSpots, {gridId, cell->position().x, cell->position().z});
}

void MapToolTileManager::showSpot(const MapJsonManager::RespawnLocationData& spot) {
  // A spot in a section that isn't visible has no cell now. It gets no marker but stays in the
  // list.
  if (const GameObject cell = GetGridTransform(GetGridId(spot.PX, spot.PZ)))
    mark(cell, respawnMarker, std::to_string(spot.ID), spot.C ? yellow : red, yawToCenter(cell));
}

void MapToolTileManager::showSpot(const MapJsonManager::SupplyBoxLocationData& spot) {
  if (const GameObject cell = GetGridTransform(GetGridId(spot.PX, spot.PZ)))
    mark(cell, supplyBoxMarker, cell->name, blue, spot.RY);
}

void MapToolTileManager::showSpot(const MapJsonManager::InteractionSpotLocationData& spot) {
  // Faces the origin of the world: a cell at (3, 0, 0) gives the way (-3, 0, 0), thus -90, which
  // turnTo stores as 270.
  if (const GameObject cell = GetGridTransform(GetGridId(spot.PX, spot.PZ)))
    mark(cell, interactionMarker, cell->name, green, yawAlong(-cell->position()));
}

// Doesn't look for existing markers, so the cells must have been emptied, or each spot would be
// marked twice.
void MapToolTileManager::showSpots() {
  for (const auto& spot : respawnSpots) showSpot(spot);
  for (const auto& spot : supplyBoxSpots) showSpot(spot);
  for (const auto& spot : interactionSpots) showSpot(spot);
}

void MapToolTileManager::LoadRespawnLocation(const RespawnSpots& list) {
  respawnSpots = list;
  manager->showCounts();
}

// Finds the spot by the marker's cell, so the parent is read before the marker is destroyed. One
// spot is erased at most; a formation marker is in none of the lists and is only destroyed.
void MapToolTileManager::removeSpot(const GameObject& marker) {
  const auto removeFrom = [&](auto& spots) {
    const auto spot =
        std::ranges::find(spots, idOf(marker->parent()), [this](const auto& s) { return GetGridId(s.PX, s.PZ); });
    if (spot != spots.end()) spots.erase(spot);
  };
  if (marker->tag == respawnTag) removeFrom(respawnSpots);
  if (marker->tag == supplyBoxTag) removeFrom(supplyBoxSpots);
  if (marker->tag == interactionTag) removeFrom(interactionSpots);
  destroy(marker);
  manager->showCounts();
}

void MapToolTileManager::turn(const GameObject& thing, float degrees) {
  const Ref<GridPose> at = thing->get<GridPose>();
  at->turnTo(degrees);
  // Units and formation markers keep their rotation in GridPose alone. That of a supply box is
  // saved from its list, and the next marker is drawn from there.
  if (thing->tag != supplyBoxTag) return;
  for (auto& spot : supplyBoxSpots)
    if (GetGridId(spot.PX, spot.PZ) == idOf(thing->parent())) spot.RY = at->yaw;
}

GameObject MapToolTileManager::PlaceFormationLocation(const GameObject& cell, bool isBlue) {
  const bool isArena = type == LEAGUE || type == SUMMON || type == DEFENCE;
  return mark(cell, formationMarker, "", isBlue ? blue : red, isArena ? 90 : 0);
}

void MapToolTileManager::LoadFormationLocation(bool isBlue, float x, float z) {
  const GameObject cell = GetGridTransform(GetGridId(x, z));
  // Restores the exact x and z in place of those of the cell, and keeps the rotation that the
  // marker has.
  if (const GameObject marker = cell ? manager->setFormationLocation(cell, isBlue) : nullptr)
    pose(marker, x, z, marker->get<GridPose>()->yaw);
}

// ---- Sections

void MapToolTileManager::SetGridData(int sectionNo) {
  // Begins with the units that have no object; otherwise saving a section would delete them. The
  // result replaces the stored list, so the grid must still show this section.
  Placements list = unshown;
  for (const GameObject& cell : grids)
    for (const GameObject& unit : unitsOn(cell)) list.push_back(placementOf(unit));
  for (PlacementUnitData& placement : list) {
    // Records number the sections from 1, the map from 0.
    placement.S = sectionNo + 1;
    if (manager->stageKind != StageDataScript::SURVIVAL) placement.WN = 0;
  }
  SectionUnitsData[sectionNo] = std::move(list);
  manager->storeFormationCenters();
}

MapToolTileManager::Placements MapToolTileManager::GetGridData(int section) const {
  const auto stored = SectionUnitsData.find(section);
  return stored == SectionUnitsData.end() ? Placements() : stored->second;
}

MapToolTileManager::Placements MapToolTileManager::GetGridDatas() const {
  Placements all;
  // The map is ordered by section, so the units come out in ascending sections.
  for (const auto& [section, list] : SectionUnitsData) all.insert(all.end(), list.begin(), list.end());
  return all;
}

void MapToolTileManager::SetLoadData(const Map& record) {
  SectionUnitsData.clear();
  for (const PlacementUnitData& placement : record.P) SectionUnitsData[placement.S - 1].push_back(placement);
}

// Takes section 0 from the stored lists, so SetLoadData must have run with the same record. Units
// with an unknown id aren't counted.
void MapToolTileManager::LoadMap(const Map& record) {
  manager->mobCount = manager->middleBossCount = 0;
  manager->showCounts();
  for (const PlacementUnitData& placement : record.P)
    if (const TableRow<StageUnitScript> row = StageUnitScript::GET(placement.ID)) SetUnitCount(row->kind, true);
  LoadMap(GetGridData(0), true, record);
}

void MapToolTileManager::LoadMap(const Placements& list, bool isFirst, const Map& record) {
  if (isFirst) LoadFormationLocation(true, record.BFPX, record.BFPZ);
  if (isFirst && type == LEAGUE) LoadFormationLocation(false, record.RFPX, record.RFPZ);
  // A position outside the grid gives id -1, for which PlaceUnit returns null; the record then
  // waits in `unshown` for SetGridData.
  for (const PlacementUnitData& placement : list)
    if (!PlaceUnit(placement, GetGridId(placement.PX, placement.PZ), true)) unshown.push_back(placement);
  showSpots();
}

void MapToolTileManager::SectionMove(int ori, int copy) {
  if (ori == copy || !SectionUnitsData.contains(ori)) return;
  // Overwrites what `copy` held and leaves `ori` with an empty list. Positions stay as they are.
  Placements& moved = SectionUnitsData[copy] = std::exchange(SectionUnitsData[ori], {});
  for (PlacementUnitData& placement : moved) placement.S = copy + 1;
}

void MapToolTileManager::SectionCopy(int ori, int copy) {
  if (!SectionUnitsData.contains(ori)) return;
  SectionMove(ori, copy);
  // In the world, a move from section 1 to 3 adds 24 * 2 = 48 to PX.
  for (PlacementUnitData& placement : SectionUnitsData[copy]) placement.PX += float(GetWidth() * (copy - ori));
}

// Changes the range of sections. Units outside it are removed; the others keep their position in the world. The heroes
// start in the new first section.
void MapToolTileManager::SetSection(int start, int oldStart, int end) {
  // Renumbers without touching PX. With oldStart 3 and start 2 the shift is 1: section 0 becomes
  // 1, and both 24 * (3 - 1) and 24 * (2 - 1 + 1) are 48.
  const int shift = oldStart - start;
  // The map is emptied first, so that a renumbered list can't overwrite one that is still to be
  // moved.
  for (auto& [section, list] : std::exchange(SectionUnitsData, {})) {
    if (section + shift < 0 || section + shift > end - start) continue;
    for (PlacementUnitData& placement : list) placement.S = section + shift + 1;
    SectionUnitsData[section + shift] = std::move(list);
  }
  manager->SaveData->BFPX -= float(GetWidth() * shift);
}

// ---- Formations

void MapToolTileManager::LoadFormationMap(const std::vector<int>& ids) {
  // The ids are cells, not units. One outside the grid is skipped, as PlaceUnit returns null for
  // it.
  for (const int id : ids) PlaceUnit({.ID = formationFigure, .RY = 90}, id, false);
}

std::vector<int> MapToolTileManager::GetFormationData() const {
  std::vector<int> ids;
  // Gives a cell's id once for each unit on it, so two units on cell 7 yield 7, 7, and
  // LoadFormationMap places both again.
  for (const GameObject& cell : grids) ids.insert(ids.end(), unitsOn(cell).size(), idOf(cell));
  return ids;
}
