// Editor of maps and formations, in the scene "MapTool". The mouse places units from a palette, spots and the centres
// of formations on the grid, one section at a time.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "battle/loading/map_json_manager.h"
#include "core/base/game_object.h"
#include "data/tables/stage_data_script.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/list.h"
#include "engine/ui/slider.h"
#include "engine/ui/text_input.h"
#include "engine/ui/toggle.h"

// Holds the state of one editing session and declares the operations that keys, panels and the
// tile manager call on it. SaveData is the map as last loaded or stored, while the visible section
// is edited directly on the grid and gets into SaveData by way of the tile manager's stored
// sections. SelectedGrid links presses with the panel, the clipboard and the rotation, which act
// on what that cell shows. Sections are addressed by their index from startSection, not by the
// number on the screen. Undo and Redo pass the same steps back and forth between two lists.
class DefenceWaveManager;
class MapToolTileManager;
class StageUnitScript;

class MapToolManager : public engine::Component {
  COMPONENT(MapToolManager, engine::Component)

  // How a unit on the grid enters the battle.
  class AppearData : public engine::Component {
    COMPONENT(AppearData, engine::Component)

    float delay = 0;
    int appearDist = 2;
    bool isLineOut = false, isPreloading = false;
    // Counted from 0: of 5 waves, the last is 4.
    int wave = 1;
    float appearHeight = 0, appearTime = 0;
    // appearType is the position in appearTypeList and is saved as such, so reordering that list
    // changes the meaning of existing files.
    int fenceGroupNo = 0, appearType = 0;

    void SetData(const PlacementUnitData& other);
    PlacementUnitData Clone() const;  // without id, position and direction
  };

  engine::Ref<MapToolTileManager> tileManager;
  engine::Ref<DefenceWaveManager> defenceManager;
  engine::Ref<engine::Camera> Cam;
  GameObject view, newStagePanel, loadPanel, savePanel, UnitSettingP, sectionTools;
  engine::Ref<engine::List> palette, loadList, saveList;
  engine::Ref<engine::Dropdown> fileDd, mapSelect, stageSort, copySource, copyTarget, appearTypeList;
  engine::Ref<engine::TextInput> waveCountText, waveTimeText, StartSectionText, EndSectionText, newName, newStart,
      newEnd, saveName, delayText, distanceText, heightText, timeText, waveText, fenceText, rotationText;
  engine::Ref<engine::Text> sectionText, selectedUnitText, FIOStateTxt, stageNameText, unitText, stackText,
      mobCountText, middleBossCountText, respawnCountText;
  engine::Ref<engine::Toggle> lineOutToggle, preloadingToggle, respawnToggle, bossToggle, interactionToggle,
      supplyBoxToggle, blueToggle, redToggle, cameraFixToggle, areasToggle;
  engine::Ref<engine::Slider> rotationSlider;
  FIELDS(tileManager, defenceManager, Cam, view, newStagePanel, loadPanel, savePanel, UnitSettingP, sectionTools,
         palette, loadList, saveList, fileDd, mapSelect, stageSort, copySource, copyTarget, appearTypeList,
         waveCountText, waveTimeText, StartSectionText, EndSectionText, newName, newStart, newEnd, saveName, delayText,
         distanceText, heightText, timeText, waveText, fenceText, rotationText, sectionText, selectedUnitText,
         FIOStateTxt, stageNameText, unitText, stackText, mobCountText, middleBossCountText, respawnCountText,
         lineOutToggle, preloadingToggle, respawnToggle, bossToggle, interactionToggle, supplyBoxToggle, blueToggle,
         redToggle, cameraFixToggle, areasToggle, rotationSlider)

  std::optional<MapJsonManager::SaveFileClass> SaveData;  // empty until a file is loaded or a map is created
  // Used while a formation is open. Saving replaces posArray and keeps whatever else was read.
  MapJsonManager::FormationClass formationData;
  StageDataScript::KIND stageKind = StageDataScript::ADVENTURE;
  int sectionNo = 0;  // the visible section; 0: startSection
  int mobCount = 0, middleBossCount = 0;
  std::vector<std::string> sceneNames;

  // ---- Files: after an error nothing is changed, and the status line shows the reason
  void ChangeFileMenu();
  void OpenLoadFile() { openFilePanel(loadPanel, *loadList); }
  void OpenSaveFile();
  void CreateNewStage();
  void closePanels();
  // The id is a position in files, as openFilePanel last filled it; at() throws for an id outside
  // it.
  void SetLoadFile(int id) { LoadJsonfile(files.at(std::size_t(id))); }
  void SetSaveFile(int id) { SaveFile(files.at(std::size_t(id))); }
  void SetNewSaveFile() { SaveFile(saveName->text() + ".json"); }
  void OkCreateNewStage();
  bool LoadJsonfile(std::string name);
  bool SaveFile(std::string name);
  void EndTool();

  // ---- Scene, palette and camera
  void InitMapFile();
  void selectMap();
  void ChangeStageValue() { SortUnit(); }
  void SetUnit(int num);
  void Cancel();
  void SetCameraFixOnOff();
  void showAreas();

  // ---- Sections
  void MoveSection(bool isRight);
  // Both fields are checked together. To go from 1-5 to 7-9, the end comes first: 1-9 is valid,
  // whereas 7-5 is refused and both fields are reset.
  void setStartSection() { setRange(); }
  void setEndSection() { setRange(); }
  void SectionCopy();

  // ---- The selected cell
  void ConfirmAppearData();
  void ChangeHeroLeft() { showNeighbour(-1); }
  void ChangeHeroRight() { showNeighbour(1); }
  void setUnitDirection(int directionIndex);
  void Rotate();
  void RotateAsInput();
  void Delete();
  void Cut();
  void Copy();
  void Paste();
  void Undo() { replay(UndoList, RedoList, true); }
  void Redo() { replay(RedoList, UndoList, false); }

  OPERATIONS(ChangeFileMenu, closePanels, SetNewSaveFile, OkCreateNewStage, EndTool, selectMap, ChangeStageValue,
             SetCameraFixOnOff, showAreas, MoveSection, setStartSection, setEndSection, SectionCopy, ConfirmAppearData,
             ChangeHeroLeft, ChangeHeroRight, setUnitDirection, Rotate, RotateAsInput)

  // ---- Used by MapToolTileManager

  // Places the centre of a formation and returns its marker; null if the cell has one already.
  GameObject setFormationLocation(const GameObject& cell, bool isBlue);
  void storeFormationCenters();
  void showCounts();

  void onStarted() override;
  void onFrame() override;
  void onPointerDown(const engine::PointerEvent& event) override;
  void onDrag(const engine::PointerEvent& event) override;

 private:
  // One step of the undo list. It names the unit by id and cell, not by object, because undoing
  // and redoing destroy the object and create another.
  struct Done {
    int id, gridNum;
    bool isCreate;
  };

  static constexpr const char* noRange = "Sections go from 1 to 99, the first before the last";
  // A single section, as 3 to 3, is a valid range.
  static bool isRange(int start, int end) { return start >= 1 && start <= end && end <= 99; }

  void SortUnit();
  void SetDefaultCameraPosition();
  void SetStageKind();

  void openFilePanel(const GameObject& panel, engine::List& list);
  void loadFormation(const std::string& name);
  void loadMapFile(const std::string& name);
  void loadSaveData(const MapJsonManager::SaveFileClass& map);
  void GetAreaData(const std::vector<MapJsonManager::AreaData>& areas);
  // Returns an edited copy, so a wave field that holds no number leaves SaveData as it was.
  MapJsonManager::SaveFileClass editedMap();

  void SetSectionNumber(int newNo);
  void setRange();
  void showRange();
  void showStoredSections();

  // False if no unit is armed or the tile manager refuses the cell; the press may then place a
  // marker.
  bool UnitDropCheck(const GameObject& cell);
  void placeMarker(const GameObject& cell);
  void SelectGrid(const GameObject& cell);
  // What can be turned and deleted: the shown unit or else a marker. The settings of its
  // appearance need shownUnit instead.
  GameObject GetGridChild() const;
  GameObject shownUnit() const;
  void ShowAppearData();
  void showFacing(float yaw);
  void showNeighbour(int step);
  void turnShownThing(float degrees);
  void DeleteUnit(const GameObject& unit);
  void remember(const Done& done);
  void replay(std::vector<Done>& from, std::vector<Done>& to, bool isUndo);

  std::string fileName;
  std::vector<std::string> files;
  // Empty for a formation; SetDefaultCameraPosition then leaves the camera where it is.
  std::optional<MapJsonManager::CameraData> cameradata;
  int startSection = 1, endSection = 5;
  std::vector<TableRow<StageUnitScript>> unitList;
  // The unit's id, not its row, so it stays valid when another stage refills the palette.
  std::optional<int> armedUnit;
  GameObject SelectedGrid, blueFormationObject, redFormationObject;
  // Kept when another map is loaded, so units can be pasted from map to map.
  std::optional<PlacementUnitData> copyAppData;
  // True while showFacing moves the slider, so that Rotate doesn't turn the unit in response.
  bool isShowingFacing = false;
  // The latest step is at the back.
  std::vector<Done> UndoList, RedoList;
  std::optional<engine::Vec3> orgTouch;  // the point of the ground that is being dragged
};
