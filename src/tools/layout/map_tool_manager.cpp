// MapToolManager: start, keys, palette, camera and sections.
#include "tools/layout/map_tool_manager.h"

#include <algorithm>

#include "core/assets/resources.h"
#include "data/player/ui_data_manager.h"
#include "data/tables/stage_unit_script.h"
#include "engine/app/app.h"
#include "engine/base/files.h"
#include "engine/base/format.h"
#include "engine/base/number.h"
#include "engine/data/packages.h"
#include "engine/device/input.h"
#include "engine/ui/text.h"
#include "engine/view/camera.h"
#include "tools/layout/defence_wave_manager.h"
#include "tools/layout/map_tool_tile_manager.h"
#include "tools/layout/pallet_btn.h"
#include "tools/tool_panel.h"

using namespace engine;

// Starts the map editor and routes keys, toggles and text fields to its operations. The grid shows
// one section at a time, while the tile manager stores the placements of the whole range. Leaving
// or rearranging sections therefore follows one order: SetGridData stores the visible cells, the
// section number or range changes, SetSectionNumber drops the selection and the undo steps, and
// the grid is rebuilt from the stored data. Without the first step, the latest edits of the
// visible section would be lost.
REGISTER(MapToolManager)

namespace {

struct Shortcut {
  char key;
  void (MapToolManager::*action)();
};
// Checked before the grid shortcuts and without isGridInReach, so Ctrl+S works even while a text
// field has the keyboard or a panel is open.
constexpr Shortcut fileShortcuts[] = {
    {'n', &MapToolManager::CreateNewStage}, {'o', &MapToolManager::OpenLoadFile}, {'s', &MapToolManager::OpenSaveFile}};
// Ignored while typing or while a panel is open, so Ctrl+C in a text field doesn't copy a unit.
constexpr Shortcut gridShortcuts[] = {{'z', &MapToolManager::Undo},
                                      {'y', &MapToolManager::Redo},
                                      {'x', &MapToolManager::Cut},
                                      {'c', &MapToolManager::Copy},
                                      {'v', &MapToolManager::Paste}};

}  // namespace

// The options of stageSort must exist before SortUnit, which filters by the selected one. SaveData
// stays empty here, so presses on the grid place nothing until a map is loaded or created.
void MapToolManager::onStarted() {
  InitMapFile();
  if (!UIDataManager::Instance()->CheckInitSuccess()) UIDataManager::Instance()->Init();
  stageSort->setOptions({"전 맵 공통"});
  for (const auto& stage : StageDataScript::GET_LIST()) stageSort->addOption(stage->Name);
  SortUnit();
  tileManager->CreateMap(startSection);
  waveCountText->setText("5");
  waveTimeText->setText("10");
  showRange();
  SetStageKind();
  Cancel();
}

void MapToolManager::onFrame() {
  const Input& keys = input();
  const bool isGridInReach =
      !tools::isTyping() && !newStagePanel->active() && !loadPanel->active() && !savePanel->active();
  if (!keys.held(Key::Control)) {
    if (keys.pressed(Key::Delete) && isGridInReach) return Delete();
    if (!keys.pressed(Key::Escape)) return;
    closePanels();
    return Cancel();
  }
  for (const auto& [key, action] : fileShortcuts)
    if (keys.pressed(Key(key))) return (this->*action)();
  for (const auto& [key, action] : gridShortcuts)
    if (keys.pressed(Key(key)) && isGridInReach) return (this->*action)();
}

void MapToolManager::EndTool() { quit(); }

void MapToolManager::showCounts() {
  mobCountText->setText(std::to_string(mobCount));
  middleBossCountText->setText(std::to_string(middleBossCount));
  respawnCountText->setText(format("Count : {0}", int(tileManager->GetRespawnLocationData().size())));
}

// Switches the parent of each field, so that whatever shares the parent disappears with it. Has to
// run again after stageKind or the type of the tile manager changes, as loadSaveData does.
void MapToolManager::SetStageKind() {
  for (const Ref<TextInput>& field : {waveCountText, waveTimeText, waveText})
    field->object().parent()->setActive(stageKind == StageDataScript::SURVIVAL);
  sectionTools->setActive(tileManager->type == MapToolTileManager::WORLD);
}

// Deselects first: an area editor that is about to be hidden still learns from SelectGrid that no
// cell is selected.
void MapToolManager::showAreas() {
  SelectGrid(nullptr);
  defenceManager->object().setActive(areasToggle->isOn());
}

// ---- Scenes

void MapToolManager::InitMapFile() {
  sceneNames.clear();
  for (const Ref<Package>& package : loadedPackages())
    if (package->name() == "battle")
      for (const std::string& path : package->scenePaths()) sceneNames.push_back(Path(path).stem().string());
  // Compares the first letter, then the length, so that numbers sort by value: m2, m10, n1 instead
  // of m10, m2, n1.
  std::ranges::sort(sceneNames, {}, [](const std::string& name) { return std::tuple(name[0], name.size(), name); });
  mapSelect->setOptions({"맵 선택"});
  for (const std::string& name : sceneNames) mapSelect->addOption(name);
}

void MapToolManager::selectMap() {
  if (mapSelect->selected() > 0) tileManager->showScene(mapSelect->option(mapSelect->selected()));
}

// ---- The palette

void MapToolManager::SortUnit() {
  unitList = StageUnitScript::GET_LIST();
  // Compares with the position in the dropdown: 0 is the entry for units common to the maps, and
  // the stages follow in table order.
  std::erase_if(unitList, [this](const auto& unit) { return unit->stage != stageSort->selected(); });
  std::ranges::sort(unitList, {}, [](const auto& unit) { return std::pair(unit->kind, unit->id); });
  std::vector<Tool::PalletBtn::Entry> entries;
  // The first value is the position in unitList, by which SetUnit finds the unit again.
  for (const auto& unit : unitList) entries.push_back({int(entries.size()), unit->name, this, nullptr, unit->id});
  palette->setRows<Tool::PalletBtn>(entries);
}

void MapToolManager::SetUnit(int num) {
  const StageUnitScript& unit = *unitList.at(std::size_t(num));
  const bool hasModel = bool(Resources::Load<SceneObject>(unit.prefab));
  selectedUnitText->setText(hasModel ? unit.name + " file : " + unit.prefab : unit.prefab + " 파일이 없습니다");
  armedUnit = unit.id;
  SelectGrid(nullptr);
}

void MapToolManager::Cancel() {
  armedUnit.reset();
  selectedUnitText->setText("선택되지 않음 ");
  SelectGrid(nullptr);
}

// ---- The camera

void MapToolManager::SetDefaultCameraPosition() {
  if (!cameradata) return;
  // Sections lie side by side along x, counted from section 1. With startSection 3 and sectionNo
  // 2, section 5 is visible and the camera moves by 3 + 2 - 1 = 4 widths.
  const float along = float(tileManager->GetWidth() * (startSection + sectionNo - 1));
  Cam->object().setPosition({cameradata->DefaultCameraPositionX + along, cameradata->DefaultCameraPositionY,
                             cameradata->DefaultCameraPositionZ});
}

void MapToolManager::SetCameraFixOnOff() {
  if (cameraFixToggle->isOn()) SetDefaultCameraPosition();
}

void MapToolManager::onDrag(const PointerEvent& event) {
  if (orgTouch && !cameraFixToggle->isOn()) tools::pan(*Cam, *orgTouch, event.pixel);
}

// ---- Sections

// Sets the number of the visible section. Clears the undo list, which refers to the cells of the previous section.
void MapToolManager::SetSectionNumber(int newNo) {
  sectionNo = newNo;
  sectionText->setText(std::to_string(sectionNo + startSection));
  SetDefaultCameraPosition();
  // Callers rebuild the grid afterwards, so the old cell has to lose its highlight now.
  SelectGrid(nullptr);
  UndoList.clear();
  RedoList.clear();
}

void MapToolManager::MoveSection(bool isRight) {
  const int next = sectionNo + (isRight ? 1 : -1);
  if (tileManager->type != MapToolTileManager::WORLD || next < 0 || next > endSection - startSection) return;
  tileManager->SetGridData(sectionNo);
  SetSectionNumber(next);
  tileManager->RemoveAll();
  tileManager->moveToSection(sectionNo);
  tileManager->LoadMap(tileManager->GetGridData(sectionNo), sectionNo == 0, *SaveData);
}

void MapToolManager::setRange() {
  // Text that isn't a number becomes 0, which isRange rejects; the fields then return to the valid
  // range.
  const int start = parseInt(StartSectionText->text()).value_or(0), end = parseInt(EndSectionText->text()).value_or(0);
  if (tileManager->type != MapToolTileManager::WORLD || (start == startSection && end == endSection)) return;
  if (!isRange(start, end)) {
    FIOStateTxt->setText(noRange);
    return showRange();
  }
  tileManager->SetGridData(sectionNo);
  // Needs the old start as well as the new one, so startSection may change only afterwards.
  tileManager->SetSection(start, startSection, end);
  startSection = start;
  endSection = end;
  showRange();
  showStoredSections();
}

void MapToolManager::showRange() {
  StartSectionText->setText(std::to_string(startSection));
  EndSectionText->setText(std::to_string(endSection));
  std::vector<std::string> sections;
  // An entry's position equals the section's index from startSection, which is what SectionCopy
  // passes on.
  for (int section = startSection; section <= endSection; ++section) sections.push_back(std::to_string(section));
  copySource->setOptions(sections);
  copyTarget->setOptions(sections);
  copySource->setSelected(0);
  copyTarget->setSelected(1);
}

void MapToolManager::SectionCopy() {
  if (tileManager->type != MapToolTileManager::WORLD || copySource->selected() == copyTarget->selected()) return;
  tileManager->SetGridData(sectionNo);
  tileManager->SectionCopy(copySource->selected(), copyTarget->selected());
  showStoredSections();
}

void MapToolManager::showStoredSections() {
  // LoadMap below reads the placements from SaveData, so they have to be refreshed first;
  // otherwise older ones would reappear.
  SaveData->P = tileManager->GetGridDatas();
  SetSectionNumber(0);
  tileManager->CreateMap(startSection);
  tileManager->DrawLimitLine(SaveData->S.CT);
  tileManager->LoadMap(*SaveData);
}
