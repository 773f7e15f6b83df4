// MapToolManager: presses on the grid, the panel of the selected unit, clipboard and undo.
#include <algorithm>
#include <cmath>

#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/base/number.h"
#include "engine/physics/queries.h"
#include "engine/scene/world.h"
#include "engine/ui/text.h"
#include "engine/view/camera.h"
#include "tools/layout/defence_wave_manager.h"
#include "tools/layout/map_tool_manager.h"
#include "tools/layout/map_tool_tile_manager.h"
#include "tools/tool_panel.h"

using namespace engine;
using Tiles = MapToolTileManager;

// Turns presses on the grid and input in the unit's panel into changes of the cells. A press tries
// to drop the armed unit, then a marker, and finally selects the cell, which becomes the target of
// the panel, the rotation and the clipboard. A cell may hold a stack of units, of which one is
// active and shown. Deleting and pasting units record steps, which replay moves between the undo
// and redo lists. ShowAppearData runs after such changes, so that the panel matches the cell.
REGISTER(MapToolManager::AppearData)

namespace {

constexpr Color selection = Color::rgb(0xE8833A);

PlacementUnitData newUnit(int id) { return {.ID = id, .RY = 180}; }

// Returns the grid cell under a pixel. Walls and pillars of the scene are ignored.
GameObject cellUnder(const Camera& camera, Vec2 pixel) {
  for (const Hit& hit : rayCast(camera.rayThrough(pixel)))
    if (const GameObject cell = Tiles::cellOf(hit.collider->object())) return cell;
  return nullptr;
}

std::string captionOf(const GameObject& thing) {
  if (!thing) return "Empty cell";
  const TableRow<StageUnitScript> unit = StageUnitScript::GET(Tiles::idOf(thing));
  return unit ? format("{0} {1}", unit->name, unit->id) : thing->tag + " spot";
}

// Stores the number if one was typed. Otherwise the setting keeps its value and the result is
// false: abc leaves a delay of 3 at 3.
template <class Number>
bool take(std::optional<Number> typed, Number& setting) {
  setting = typed.value_or(setting);
  return typed.has_value();
}

}  // namespace

// Counterpart of Clone: a setting added to one must be added to the other, or it gets lost between
// placement and panel.
void MapToolManager::AppearData::SetData(const PlacementUnitData& other) {
  delay = other.T;
  appearDist = other.DD;
  isLineOut = other.LO;
  isPreloading = other.PL;
  wave = other.WN;
  appearHeight = other.DH;
  appearTime = other.DT;
  fenceGroupNo = other.FN;
  appearType = other.DK;
}

PlacementUnitData MapToolManager::AppearData::Clone() const {
  return {.DK = appearType,
          .DD = appearDist,
          .DT = appearTime,
          .DH = appearHeight,
          .FN = fenceGroupNo,
          .LO = isLineOut,
          .T = delay,
          .WN = wave,
          .PL = isPreloading};
}

// ---- Presses

// Presses on the panels arrive here, too, and are ignored.
void MapToolManager::onPointerDown(const PointerEvent& event) {
  // Cleared before the test, so a drag that begins on a panel doesn't pan from the previous point.
  orgTouch.reset();
  if (event.over != view) return;
  orgTouch = tools::groundAt(*Cam, event.pixel);
  const GameObject cell = SaveData ? cellUnder(*Cam, event.pixel) : nullptr;
  // The armed unit goes first. A marker is tried only if no unit was placed.
  if (cell && !UnitDropCheck(cell)) placeMarker(cell);
  SelectGrid(cell);
}

bool MapToolManager::UnitDropCheck(const GameObject& cell) {
  return armedUnit && tileManager->PlaceUnit(newUnit(*armedUnit), Tiles::idOf(cell), false);
}

// The first toggle that is on wins: with respawn and blue both on, a respawn spot is tried and no
// centre. A cell gets at most one marker of each kind.
void MapToolManager::placeMarker(const GameObject& cell) {
  if (tileManager->type == Tiles::FORMATION) return;
  const int id = Tiles::idOf(cell);
  if (respawnToggle->isOn()) {
    if (!Tiles::markerOn(cell, Tiles::respawnTag)) tileManager->PlaceRespawnLocation(id, id, bossToggle->isOn());
  } else if (interactionToggle->isOn()) {
    if (!Tiles::markerOn(cell, Tiles::interactionTag)) tileManager->PlaceInteractionLocation(id);
  } else if (supplyBoxToggle->isOn()) {
    if (!Tiles::markerOn(cell, Tiles::supplyBoxTag)) tileManager->PlaceSupplyBoxLocation(id);
  } else if (blueToggle->isOn() || redToggle->isOn()) {
    setFormationLocation(cell, blueToggle->isOn());
  }
}

GameObject MapToolManager::setFormationLocation(const GameObject& cell, bool isBlue) {
  if (Tiles::markerOn(cell, Tiles::formationTag)) return nullptr;
  // A reference, so that the new marker replaces the member. Each colour thus keeps a single
  // centre, and placing it again moves it.
  GameObject& marker = isBlue ? blueFormationObject : redFormationObject;
  destroy(marker);
  return marker = tileManager->PlaceFormationLocation(cell, isBlue);
}

// A centre that isn't on the grid leaves the stored position as it was. The red one is stored only
// for a league map.
void MapToolManager::storeFormationCenters() {
  const auto store = [](const GameObject& marker, float& x, float& z) {
    if (!marker) return;
    x = marker->get<GridPose>()->x;
    z = marker->get<GridPose>()->z;
  };
  store(blueFormationObject, SaveData->BFPX, SaveData->BFPZ);
  if (tileManager->type == Tiles::LEAGUE) store(redFormationObject, SaveData->RFPX, SaveData->RFPZ);
}

void MapToolManager::SelectGrid(const GameObject& cell) {
  // The old cell has to lose its colour before SelectedGrid is overwritten in the next line.
  Tiles::highlight(SelectedGrid, {});
  Tiles::highlight(SelectedGrid = cell, selection);
  if (defenceManager->object().active()) defenceManager->SetSelectedGrid(cell);
  ShowAppearData();
}

// ---- The unit's panel

GameObject MapToolManager::shownUnit() const {
  if (!SelectedGrid) return nullptr;
  // One unit of a stack is active at a time; showNeighbour and DeleteUnit keep it so.
  for (const GameObject& unit : Tiles::unitsOn(SelectedGrid))
    if (unit->active()) return unit;
  return nullptr;
}

// Returns what the panel edits: a unit or marker of the selected cell. The centre of a formation is excluded, as it can
// only be placed elsewhere.
GameObject MapToolManager::GetGridChild() const {
  if (!SelectedGrid) return nullptr;
  if (const GameObject unit = shownUnit()) return unit;
  for (const char* tag : {Tiles::interactionTag, Tiles::respawnTag, Tiles::supplyBoxTag})
    if (const GameObject marker = Tiles::markerOn(SelectedGrid, tag)) return marker;
  return nullptr;
}

void MapToolManager::ShowAppearData() {
  const GameObject thing = GetGridChild(), unit = shownUnit();
  UnitSettingP->setActive(SelectedGrid && !defenceManager->object().active());
  unitText->setText(captionOf(thing));
  if (thing) showFacing(thing->get<GridPose>()->yaw);
  // For a marker, just the caption and the direction are filled in; the settings below need a
  // unit.
  if (!unit) return stackText->setText("0 / 0");

  const AppearData& appearData = *unit->get<AppearData>();
  tools::showNumber(*delayText, appearData.delay);
  tools::showNumber(*heightText, appearData.appearHeight);
  tools::showNumber(*timeText, appearData.appearTime);
  distanceText->setText(std::to_string(appearData.appearDist));
  waveText->setText(std::to_string(appearData.wave));
  fenceText->setText(std::to_string(appearData.fenceGroupNo));
  lineOutToggle->setOn(appearData.isLineOut);
  preloadingToggle->setOn(appearData.isPreloading);
  appearTypeList->setSelected(appearData.appearType);
  const std::vector<GameObject> units = Tiles::unitsOn(SelectedGrid);
  stackText->setText(format("{0} / {1}", int(std::ranges::find(units, unit) - units.begin()) + 1, int(units.size())));
}

void MapToolManager::showFacing(float yaw) {
  tools::showNumber(*rotationText, yaw);
  isShowingFacing = true;
  // The slider runs backwards and has its zero point at 0.75: a yaw of 0 gives 0.75, 90 gives 0.5,
  // 180 gives 0.25, and 270 gives 1 because fmod wraps 360 to 0.
  rotationSlider->setValue(1 - std::fmod(yaw + 90, 360.f) / 360);
  isShowingFacing = false;
}

void MapToolManager::ConfirmAppearData() {
  const GameObject unit = shownUnit();
  if (!unit) return;
  AppearData& data = *unit->get<AppearData>();
  const auto refuse = [this] { FIOStateTxt->setText("One of the unit's fields holds no number"); };
  // For a field without a number, take keeps the old setting, and || then skips the fields after
  // it.
  if (!take(parseFloat(delayText->text()), data.delay) || !take(parseInt(distanceText->text()), data.appearDist))
    return refuse();
  data.isLineOut = lineOutToggle->isOn();
  data.isPreloading = preloadingToggle->isOn();
  if (!take(parseInt(waveText->text()), data.wave) || !take(parseFloat(heightText->text()), data.appearHeight) ||
      !take(parseFloat(timeText->text()), data.appearTime) || !take(parseInt(fenceText->text()), data.fenceGroupNo))
    return refuse();
  data.appearType = appearTypeList->selected();
}

void MapToolManager::showNeighbour(int step) {
  const GameObject unit = shownUnit();
  if (!unit) return;
  const std::vector<GameObject> units = Tiles::unitsOn(SelectedGrid);
  const int next = int(std::ranges::find(units, unit) - units.begin()) + step;
  if (next < 0 || next >= int(units.size())) return;
  unit->setActive(false);
  units[std::size_t(next)]->setActive(true);
  ShowAppearData();
}

void MapToolManager::setUnitDirection(int directionIndex) {
  // Slider positions that Rotate turns into 90, 180, -90 and 0 degrees, for the indexes 0 to 3.
  constexpr float values[] = {0.5f, 0.25f, 1, 0.75f};
  if (!SelectedGrid || directionIndex < 0 || directionIndex >= int(std::size(values))) return;
  rotationSlider->setValue(values[directionIndex]);
  Rotate();  // needed if the slider already had that value
}

// Inverse of showFacing: 0.25 gives (0.75 - 0.25) * 360 = 180 degrees. Ignored while showFacing
// sets the slider, whose position would otherwise be applied to the unit again.
void MapToolManager::Rotate() {
  if (!isShowingFacing) turnShownThing((0.75f - rotationSlider->value()) * 360);
}

void MapToolManager::RotateAsInput() {
  if (const std::optional<float> degrees = parseFloat(rotationText->text())) turnShownThing(*degrees);
  if (const GameObject thing = GetGridChild()) showFacing(thing->get<GridPose>()->yaw);
}

void MapToolManager::turnShownThing(float degrees) {
  const GameObject thing = GetGridChild();
  if (!thing) return;
  tileManager->turn(thing, degrees);
  tools::showNumber(*rotationText, thing->get<GridPose>()->yaw);
}

// ---- Clipboard and undoing

void MapToolManager::Delete() {
  if (const GameObject unit = shownUnit()) {
    // Recorded before the unit is destroyed, as its id is read from it. Removed markers aren't
    // recorded.
    remember({Tiles::idOf(unit), Tiles::idOf(SelectedGrid), false});
    DeleteUnit(unit);
  } else if (const GameObject marker = GetGridChild()) {
    tileManager->removeSpot(marker);
  }
  ShowAppearData();
}

void MapToolManager::DeleteUnit(const GameObject& unit) {
  const GameObject cell = unit->parent();
  tileManager->SetUnitCount(StageUnitScript::GET(Tiles::idOf(unit))->kind, false);
  destroy(unit);
  const std::vector<GameObject> others = Tiles::unitsOn(cell);
  // Exactly one remaining unit, the last of the stack, becomes visible; a cell that is now empty
  // skips the loop.
  for (const GameObject& other : others) other->setActive(other == others.back());
}

void MapToolManager::Cut() {
  Copy();
  Delete();
}

void MapToolManager::Copy() {
  if (const GameObject unit = shownUnit()) copyAppData = Tiles::placementOf(unit);
}

void MapToolManager::Paste() {
  // The cell must have no children, so a unit is pasted neither onto other units nor onto a
  // marker.
  if (!SelectedGrid || SelectedGrid->childCount() > 0 || !copyAppData) return;
  tileManager->PlaceUnit(*copyAppData, Tiles::idOf(SelectedGrid), false);
  remember({copyAppData->ID, Tiles::idOf(SelectedGrid), true});
  ShowAppearData();
}

void MapToolManager::remember(const Done& done) {
  UndoList.push_back(done);
  // A new step makes the undone ones obsolete, as they started from another state.
  RedoList.clear();
}

// Undoes or redoes a step. The unit is found by its id, because its position in the cell's stack may have changed:
// units placed from the palette aren't in the undo list.
void MapToolManager::replay(std::vector<Done>& from, std::vector<Done>& to, bool isUndo) {
  if (from.empty()) return;
  const Done done = to.emplace_back(from.back());
  from.pop_back();
  // Undoing a creation or redoing a deletion removes the unit; undoing a deletion or redoing a
  // creation places it. For an undone creation, true != true is false, which leads to the removal.
  if (done.isCreate != isUndo) {
    tileManager->PlaceUnit(newUnit(done.id), done.gridNum, false);
  } else {
    const std::vector<GameObject> units = Tiles::unitsOn(tileManager->GetGridTransform(done.gridNum));
    // Searches from the back, so among units with the same id the last of the stack is taken.
    const auto unit = std::ranges::find(units.rbegin(), units.rend(), done.id, Tiles::idOf);
    if (unit != units.rend()) DeleteUnit(*unit);
  }
  ShowAppearData();
}
