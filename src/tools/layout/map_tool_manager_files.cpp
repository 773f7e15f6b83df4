// MapToolManager: loading, saving and creating maps.
#include <algorithm>
#include <set>
#include <stdexcept>

#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/base/number.h"
#include "engine/ui/text.h"
#include "engine/view/camera.h"
#include "tools/layout/defence_wave_manager.h"
#include "tools/layout/layout_files.h"
#include "tools/layout/map_tool_manager.h"
#include "tools/layout/pallet_btn.h"
#include "tools/tool_panel.h"

using namespace engine;
using layoutFiles::Map;
using enum MapToolTileManager::BATTLE_TYPE;

namespace {

// Carries maps between the files, SaveData and the grid. Failed checks throw through require, and
// tools::attempt shows the reason in the status line, so the checks stand before the changes they
// guard. Loading a map, loading a formation and creating a stage each settle the type and the
// camera data and then meet in loadSaveData, which fills the grid. Saving goes the other way:
// editedMap collects text fields and grid into a copy, which replaces SaveData before the file is
// written. Formations bypass that copy and save the array of their cells.
constexpr int formationCells = 45;

void require(bool isSo, const std::string& otherwise) {
  if (!isSo) throw std::runtime_error(otherwise);
}

int wholeNumberIn(const TextInput& field, const std::string& what) {
  const std::optional<int> number = parseInt(field.text());
  require(number.has_value(), what + " must be a whole number");
  return *number;
}

// Puts summoned bosses on the middle line and no lower than 0: a PZ of -3 becomes 0, one of 4
// stays. Needs ids that the unit table knows.
void centerSummonedBosses(std::vector<PlacementUnitData>& placements) {
  for (PlacementUnitData& placement : placements) {
    if (StageUnitScript::GET(placement.ID)->kind != Unit::KIND::SUPERMONSTER) continue;
    placement.PX = 0;
    if (placement.PZ < 1) placement.PZ = 0;
  }
}

// Whether a raid can use these interaction spots: there must be none, or one in each quarter around their centre.
bool suitsARaid(const MapToolTileManager::InteractionSpots& spots) {
  Vec2 middle(0);
  for (const auto& spot : spots) middle += Vec2(spot.PX, spot.PZ) / float(spots.size());
  std::set<std::pair<bool, bool>> quarters;
  // Two comparisons with the middle name the quarter. Spots at (0,0), (0,4), (4,0) and (4,4) have
  // their middle at (2,2) and give four different pairs; two spots in one quarter would give a
  // duplicate, which the set drops.
  for (const auto& spot : spots) quarters.emplace(spot.PX < middle.x, spot.PZ < middle.y);
  return spots.empty() || (spots.size() == 4 && quarters.size() == 4);
}

// Returns the last wave that has units. The first is wave 0.
int lastWaveOf(const Map& map) {
  int last = 0;
  for (const PlacementUnitData& unit : map.P) last = std::max(last, unit.WN);
  return last;
}

}  // namespace

// ---- Panels

void MapToolManager::ChangeFileMenu() {
  switch (fileDd->selected()) {
    case 1: OpenLoadFile(); break;
    case 2: OpenSaveFile(); break;
    case 3: EndTool(); break;
  }
  // Back to the heading, so that the same entry can be picked twice in a row; value 0 has no case
  // above.
  fileDd->setSelected(0);
}

void MapToolManager::closePanels() {
  for (const GameObject& panel : {newStagePanel, loadPanel, savePanel}) panel->setActive(false);
}

void MapToolManager::openFilePanel(const GameObject& panel, List& list) {
  closePanels();
  panel->setActive(true);
  // Row numbers are positions in this list: SetLoadFile and SetSaveFile look the names up here.
  files = layoutFiles::mapNames();
  std::ranges::copy(layoutFiles::formationNames(), std::back_inserter(files));
  std::vector<Tool::PalletBtn::Entry> entries;
  for (const std::string& name : files) entries.push_back({int(entries.size()), name, this});
  list.setRows<Tool::PalletBtn>(entries);
}

void MapToolManager::OpenSaveFile() {
  saveName->setText(Path(fileName).stem().string());
  openFilePanel(savePanel, *saveList);
}

void MapToolManager::CreateNewStage() {
  closePanels();
  newStagePanel->setActive(true);
}

// ---- Loading

bool MapToolManager::LoadJsonfile(std::string name) {
  closePanels();
  return tools::attempt(*FIOStateTxt, [&] {
    const std::optional<layoutFiles::Kind> kind = layoutFiles::kindOf(name);
    require(kind.has_value(), name + " isn't named after a stage or an arena");
    if (kind->type == FORMATION)
      loadFormation(name);
    else
      loadMapFile(name);
    mapSelect->setSelected(0);  // otherwise the same scene couldn't be selected again
    tileManager->showScene(kind->scene);
    // Reached only after a successful load, so a refused file leaves the old name for saving.
    stageNameText->setText(fileName = name);
    FIOStateTxt->setText("불러오기 :" + name);
  });
}

void MapToolManager::loadFormation(const std::string& name) {
  const auto formation = layoutFiles::readFormation(name);
  require(formation.has_value(), name + " is missing or empty");
  for (const int cell : formation->posArray)
    require(cell >= 0 && cell < formationCells, format("{0} names cell {1}, which doesn't exist", name, cell));

  formationData = *formation;
  // Otherwise loadSaveData would apply the camera of the previous map.
  cameradata.reset();
  tileManager->type = FORMATION;
  // Sends an empty map through the common path, which rebuilds the grid; the formation's cells are
  // therefore loaded after it.
  loadSaveData({});
  tileManager->LoadFormationMap(formationData.posArray);
  Cam->object().setPosition({4, 15, 5});
  Cam->object().setRotation(fromEuler(89.9f, 90, 0));  // at exactly 90 degrees, paper figures have no upward direction
  Cam->fieldOfView = 45;
}

void MapToolManager::loadMapFile(const std::string& name) {
  const std::optional<Map> map = layoutFiles::readMap(name);
  require(map.has_value(), name + " is missing or empty");
  require(isRange(map->S.SS, map->S.ES), name + ": " + noRange);
  // Later code, such as DeleteUnit, relies on the unit's table row, so unknown ids are refused
  // here.
  for (const PlacementUnitData& unit : map->P)
    require(StageUnitScript::GET(unit.ID) != nullptr,
            format("{0} places unit {1}, which doesn't exist", name, unit.ID));
  // PX and PY are parallel lists, which GetAreaData reads with one index.
  for (const auto& area : map->A) require(area.PX.size() == area.PY.size(), name + " has an area with half a place");
  cameradata = layoutFiles::readCamera(map->S.CT);

  const layoutFiles::Kind kind = *layoutFiles::kindOf(name);
  tileManager->type = kind.type;
  if (kind.type == DEFENCE || kind.type == SUMMON) stageKind = StageDataScript::SURVIVAL;  // both have waves
  // The table has the last word; the line above is the default for a stage it doesn't list.
  if (const auto stage = StageDataScript::GET(kind.stage)) stageKind = stage->Kind;
  loadSaveData(*map);
}

void MapToolManager::loadSaveData(const Map& map) {
  // Assigned first, because showStoredSections works on SaveData, not on the parameter.
  SaveData = map;
  startSection = map.S.SS;
  endSection = map.S.ES;
  waveCountText->setText(std::to_string(map.S.WC));
  waveTimeText->setText(std::to_string(map.S.WT));
  showRange();
  SetStageKind();
  if (cameradata) {
    Cam->object().setRotation(fromEuler(cameradata->DefaultCameraRotationX, cameradata->DefaultCameraRotationY,
                                        cameradata->DefaultCameraRotationZ));
    // A value of 0 leaves the field of view as it was.
    if (cameradata->MaxCameraFOV > 0) Cam->fieldOfView = cameradata->MaxCameraFOV;
  }
  tileManager->LoadRespawnLocation(map.RL);
  tileManager->LoadSupplyBoxLocation(map.SL);
  tileManager->LoadInteractionSpotLocation(map.IL);
  // Has to precede showStoredSections, which overwrites SaveData->P with what the tile manager
  // holds; otherwise the previous map's units would return.
  tileManager->SetLoadData(map);
  showStoredSections();
  // Removes the centre and the outline, which formations don't have.
  if (tileManager->type == FORMATION) tileManager->CreateMap(1);
  GetAreaData(map.A);
}

void MapToolManager::GetAreaData(const std::vector<MapJsonManager::AreaData>& areas) {
  DefenceWaveManager::Waves waves;
  for (const auto& area : areas) {
    std::vector<GameObject>& cells = waves[area.AreaIndex];
    for (std::size_t i = 0; i < area.PX.size(); ++i)
      if (const GameObject cell = tileManager->GetGridTransform(tileManager->GetGridId(area.PX[i], area.PY[i])))
        cells.push_back(cell);
  }
  defenceManager->SetAreaData(waves);  // before the toggle, as the previous map's cells may be destroyed
  areasToggle->setOn(!areas.empty());
}

void MapToolManager::OkCreateNewStage() {
  tools::attempt(*FIOStateTxt, [this] {
    // Filled separately, so that a bad section number throws before the open map is touched.
    Map map;
    map.S.SS = wholeNumberIn(*newStart, "The first section");
    map.S.ES = wholeNumberIn(*newEnd, "The last section");
    require(isRange(map.S.SS, map.S.ES), noRange);
    map.S.WC = parseInt(waveCountText->text()).value_or(map.S.WC);
    map.S.WT = parseInt(waveTimeText->text()).value_or(map.S.WT);
    cameradata = layoutFiles::readCamera(map.S.CT);

    // These grids can't contain a map.
    if (tileManager->type == NONE || tileManager->type == FORMATION) tileManager->type = WORLD;
    stageNameText->setText(fileName = newName->text());
    closePanels();
    loadSaveData(map);
    const std::string file = Path(fileName).stem().string() + ".json";  // name of the saved file
    if (std::ranges::count(layoutFiles::mapNames(), file) > 0)
      FIOStateTxt->setText(file + " exists already: saving replaces it");
  });
}

// ---- Saving

bool MapToolManager::SaveFile(std::string name) {
  closePanels();
  return tools::attempt(*FIOStateTxt, [&] {
    require(SaveData.has_value(), "There is nothing to save: load a file, or begin a stage with Ctrl+N");
    // Later remarks replace earlier ones, so the last that applies is shown.
    std::string remark;
    if (tileManager->type == FORMATION) {
      formationData.posArray = tileManager->GetFormationData();
      layoutFiles::write(name, formationData);
    } else {
      // If editedMap throws, SaveData keeps its content and nothing is written.
      SaveData = editedMap();
      layoutFiles::write(name, *SaveData);
      // With a WC of 5, a unit in wave 5 is reported and 4 is named as the last wave. Maps whose
      // units are all in wave 0 get no remark, whatever WC says.
      if (const int last = lastWaveOf(*SaveData); last > 0 && last >= SaveData->S.WC)
        remark = format(" (wave {0} never comes: the first is wave 0, the last wave {1})", last, last - 1);
      if (!suitsARaid(SaveData->IL)) remark = " (a raid needs four interaction spots, one in each quarter, or none)";
      if (tileManager->type == DEFENCE && !SaveData->P.empty())
        remark = " (these units stay away: who comes in the defence stands in tables/defence_wave.csv)";
      if (!layoutFiles::kindOf(name)) remark = " (to be opened again, it must be named after its stage, as 3-2)";
    }
    stageNameText->setText(fileName = name);
    FIOStateTxt->setText("저장 :" + name + remark);
  });
}

Map MapToolManager::editedMap() {
  const bool isRaid = tileManager->type == SUMMON;
  // Stores the visible section; without it, GetGridDatas below would miss the latest edits.
  tileManager->SetGridData(sectionNo);
  // Starts from the loaded map, so that members not edited here, such as S.CT, are saved
  // unchanged.
  Map map = *SaveData;
  map.S.WC = wholeNumberIn(*waveCountText, "The number of waves");
  map.S.WT = wholeNumberIn(*waveTimeText, "The time between waves");
  map.S.S = 1;
  map.S.SS = startSection;
  map.S.ES = endSection;
  map.RL = tileManager->GetRespawnLocationData();
  map.SL = tileManager->GetSupplyBoxLocationData();
  // Spots are saved for a raid alone, so suitsARaid sees an empty list for other maps and accepts
  // it.
  map.IL = isRaid ? tileManager->GetInteractionSpotLocationData() : MapToolTileManager::InteractionSpots();
  map.P = tileManager->GetGridDatas();
  // Runs after map.P is filled, and moves the bosses in the saved placements, not on the grid.
  if (isRaid) centerSummonedBosses(map.P);
  map.A = defenceManager->GetAreaData();
  return map;
}
