/*
 * Drives the two layout editors, one for maps and one for cameras, through their panels, keys and
 * clicks on the ground, and compares the files they write. The map fixture first puts a small map
 * on disk, then opens the scene and loads it; the camera fixture only opens its scene. Most edits
 * are checked by saving and reading the file back, so the disk and not the screen is the measure.
 * Sections are 24 wide along x, which explains the positions expected after a move between them.
 */
#include "engine/data/json.h"
#include "engine/ui/text.h"
#include "engine/view/camera.h"
#include "tool_test.h"
#include "tools/layout/layout_files.h"
#include "tools/layout/map_tool_camera_manager.h"
#include "tools/layout/map_tool_manager.h"
#include "tour/editor_driver.h"

using namespace engine;
using layoutFiles::Map;

namespace {

struct LayoutEditorTest : ToolTest {
  void SetUp() override {
    // Two units in different sections, one of them turned, and one spot, so that a test can tell
    // what an edit touches and what it leaves alone.
    Map map;
    map.S.ES = 3;
    map.BFPX = map.BFPZ = 7.5f;
    map.P = {{.ID = 101, .S = 1, .PX = 14.5f, .PZ = 7.5f, .RY = 270, .DD = 3},
             {.ID = 102, .S = 2, .PX = 38.5f, .PZ = 4.5f}};
    map.RL = {{5, 3.5f, 3.5f, true}};
    layoutFiles::write("1-1.json", map);
    open("MapTool");
    go("Maps/Open");
    editor = findFirst<MapToolManager>();
    ASSERT_TRUE(editor->LoadJsonfile("1-1.json"));
    app->frames(3);
  }

  void click(float x, float z) {
    pressGround(x, z);
    app->frames(4);
  }
  // Saves the editor's state and reads it back, so a call also replaces what the file held before.
  Map saved(const std::string& name = "1-1.json") {
    EXPECT_TRUE(editor->SaveFile(name)) << status();
    return *layoutFiles::readMap(name);
  }
  std::string status() const { return editor->FIOStateTxt->text(); }
  // Describes the units of a map by id, section and position, as "101 in 1 at 14.5 7.5".
  static std::vector<std::string> unitsOf(const Map& map) {
    std::vector<std::string> units;
    for (const PlacementUnitData& unit : map.P)
      units.push_back(format("{0} in {1} at {2} {3}", unit.ID, unit.S, unit.PX, unit.PZ));
    return units;
  }
  using Lines = std::vector<std::string>;

  Ref<MapToolManager> editor;
};

TEST_F(LayoutEditorTest, SavingKeepsLoadedFiles) {
  // A save may change S.S and the order of units, so both sides are brought into one form. The
  // sort is stable: units on the same spot keep their order, and a swap among them still shows.
  const auto inOrder = [](Map map) {
    map.S.S = 1;
    std::ranges::stable_sort(map.P, {}, [](const auto& unit) { return std::tuple(unit.S, unit.PZ, unit.PX); });
    return toJson(map);
  };
  for (const std::string& name : layoutFiles::mapNames()) {
    if (!layoutFiles::kindOf(name)) continue;
    const Map before = *layoutFiles::readMap(name);
    ASSERT_TRUE(editor->LoadJsonfile(name)) << status();
    EXPECT_EQ(inOrder(saved(name)), inOrder(before)) << name;
  }
  // Formations are saved under one spare name, given with a small letter and read back with a
  // capital.
  for (const std::string& name : layoutFiles::formationNames()) {
    const std::vector<int> before = layoutFiles::readFormation(name)->posArray;
    ASSERT_TRUE(editor->LoadJsonfile(name) && editor->SaveFile("formation_9.json")) << status();
    EXPECT_EQ(layoutFiles::readFormation("Formation_9.json")->posArray, before);
  }
}

TEST_F(LayoutEditorTest, UnitsCanBePlacedCutPastedAndUndone) {
  editor->stageSort->setSelected(1);
  editor->SetUnit(0);
  // The unit goes to the middle of the cell that was hit: 12.2, 3.7 becomes 12.5, 3.5.
  click(12.2f, 3.7f);
  key(Key::Escape);
  const std::string dropped = unitsOf(saved()).front();
  EXPECT_TRUE(dropped.ends_with("in 1 at 12.5 3.5")) << dropped;

  click(12.5f, 3.5f);
  editor->delayText->setText("1.5");
  go("Apply");
  go("Directions/Left");
  // The cut takes the unit along with its delay and direction, and the paste at another spot has
  // to bring both back.
  control('x');
  EXPECT_EQ(editor->mobCount, 2);
  click(10.5f, 2.5f);
  control('v');
  const PlacementUnitData pasted = saved().P.front();
  EXPECT_EQ(std::tuple(pasted.PX, pasted.T, pasted.RY), std::tuple(10.5f, 1.5f, 270.f));
  // The first undo takes back the paste, the second the cut, so the unit is again where it was
  // dropped.
  control('z');
  control('z');
  go("sectionTools/Next");
  control('y');  // does nothing, as the undo list is that of another section
  control('s');
  key(Key::Enter);
  EXPECT_EQ(status(), "저장 :1-1.json");
  // Only the first line is read, so the save has to put the whole map on one line.
  const Map map = MapJsonManager::GetSaveJsonToObject(*readFirstLine(layoutFiles::pathOf("1-1.json")));
  EXPECT_EQ(unitsOf(map), (Lines{dropped, "101 in 1 at 14.5 7.5", "102 in 2 at 38.5 4.5"}));
  EXPECT_EQ(map.RL.size(), 1u);
}

TEST_F(LayoutEditorTest, UnitPanelKeepsRotation) {
  click(14.5f, 7.5f);
  EXPECT_EQ(std::tuple(editor->unitText->text(), editor->rotationSlider->value()), std::tuple("Blot 101", 1.f));
  go("rotationText");
  editor->rotationText->setText("33.3");
  go("Apply");
  // Selecting the unit again refills the panel, which must not write a rounded angle back.
  click(14.5f, 7.5f);
  EXPECT_EQ(saved().P.front().RY, 33.3f);
}

TEST_F(LayoutEditorTest, ShortcutsIgnoredWhileTyping) {
  click(14.5f, 7.5f);
  // While a text field has the focus, Delete and Ctrl+X belong to the text. The click on the
  // ground ends that, and Delete then removes the unit.
  go("delayText");
  key(Key::Delete);
  control('x');
  EXPECT_EQ(saved().P.size(), 2u);
  click(14.5f, 7.5f);
  key(Key::Delete);
  EXPECT_EQ(saved().P.size(), 1u);
}

TEST_F(LayoutEditorTest, SectionCopyAndRangeMoveUnits) {
  // The list counts from 0: entry 0 is the current section, so nothing changes, and entry 2 is
  // section 3. Unit 101 moves two sections on, 14.5 + 48 = 62.5, and none stays behind.
  editor->copyTarget->setSelected(0);
  go("SectionCopy");
  EXPECT_EQ(saved().P.size(), 2u);
  editor->copyTarget->setSelected(2);
  go("SectionCopy");
  EXPECT_EQ(unitsOf(saved()), (Lines{"102 in 2 at 38.5 4.5", "101 in 3 at 62.5 7.5"}));

  // Starting at section 3 drops unit 102, which lies before it. Sections are counted from the
  // start, so 101 is now in 1 although its position is the same. BFPX moves along: 7.5 + 48 =
  // 55.5.
  editor->StartSectionText->setText("3");
  editor->setStartSection();
  const Map map = saved();
  EXPECT_EQ(unitsOf(map), Lines{"101 in 1 at 62.5 7.5"});
  EXPECT_EQ(std::tuple(map.S.SS, map.BFPX, map.RL.size()), std::tuple(3, 55.5f, 1u));
  EXPECT_EQ(editor->tileManager->GetGridId(48.5f, 0.5f), 1300);
}

TEST_F(LayoutEditorTest, InvalidFilesChangeNothing) {
  const std::string before = toJson(saved());
  // Empty text, JSON cut short, an unknown unit, a start section after the end, and an area with
  // PX but no PY. The status has to name the file, and the map loaded before has to stay.
  for (const char* text :
       {"", "{\"P\":[", R"({"P":[{"ID":777777}]})", R"({"S":{"SS":4,"ES":2}})", R"({"A":[{"PX":[1]}]})"}) {
    writeFile(layoutFiles::pathOf("2-1.json"), text);
    EXPECT_FALSE(editor->LoadJsonfile("2-1.json")) << text;
    EXPECT_TRUE(status().starts_with("2-1.json")) << status();
  }
  EXPECT_FALSE(editor->LoadJsonfile("friendly.json"));
  for (const std::string& name : Lines{"../out.json", (folder.path / "out.json").string(), ".json", "Formation_0.json"})
    EXPECT_FALSE(editor->SaveFile(name)) << name;
  EXPECT_EQ(toJson(saved()), before);

  // A field that isn't a number stops the save, and no file is left behind.
  editor->waveTimeText->setText("soon");
  EXPECT_FALSE(editor->SaveFile("1-9.json"));
  EXPECT_FALSE(fileExists(layoutFiles::pathOf("1-9.json")));
}

TEST_F(LayoutEditorTest, NewStageStartsEmpty) {
  control('n');
  editor->newName->setText("1-7");
  editor->newStart->setText("2");
  go("Begin");
  control('s');
  go("Name/Save");
  const Map map = *layoutFiles::readMap("1-7.json");
  EXPECT_EQ(std::tuple(map.S.SS, map.S.ES, map.P.size(), map.RL.size()), std::tuple(2, 5, 0u, 0u));

  // A name in use is only announced in the status; the file is replaced by a later save, not by
  // Begin.
  control('n');
  editor->newName->setText("1-7.json");
  go("Begin");
  EXPECT_EQ(status(), "1-7.json exists already: saving replaces it");
}

TEST_F(LayoutEditorTest, SpotsAndAreasAreSavedAndLoaded) {
  ASSERT_TRUE(editor->LoadJsonfile("war_defence.json"));
  const std::size_t spots = saved("war_defence.json").RL.size();
  go("respawnToggle");
  click(2.5f, -3.5f);
  // The second click on the same cell adds nothing, hence spots + 1 below.
  click(2.5f, -3.5f);
  go("respawnToggle");
  go("areasToggle");
  // Waves 0, 1 and 2 get the cells at x -2.5, -1.5 and -0.5, and the second AddGrid must not enter
  // a cell twice. Deleting wave 1 leaves the others their numbers, 0 and 2.
  for (const std::string wave : {"0", "1", "2"}) {
    go("AddWave");
    go("dropDown");
    go("Options/Panel/Column/" + wave);
    click(std::stof(wave) - 2.5f, -2.5f);
    go("AddGrid");
    go("AddGrid");
  }
  go("dropDown");
  go("Options/Panel/Column/1");
  go("DeleteWave");

  const Map map = saved("war_defence.json");
  EXPECT_EQ(map.RL.size(), spots + 1);
  EXPECT_EQ(toJson(map.A), R"([{"AreaIndex":0,"PX":[-2.5],"PY":[-2.5]},{"AreaIndex":2,"PX":[-0.5],"PY":[-2.5]}])");
  // Loading another map in between shows that areas are cleared, and that they come back from the
  // file.
  ASSERT_TRUE(editor->LoadJsonfile("1-1.json"));
  EXPECT_TRUE(saved().A.empty());
  ASSERT_TRUE(editor->LoadJsonfile("war_defence.json"));
  EXPECT_EQ(toJson(saved("war_defence.json")), toJson(map));
}

TEST_F(LayoutEditorTest, RaidKeepsWaves) {
  Map raid = *layoutFiles::readMap("war_summon-dogear.json");
  // The last wave of this raid is 1, so the unit never comes. It is kept in the file all the same,
  // and the status tells of it.
  raid.P.push_back({.ID = 101, .S = 1, .PX = 4.5f, .PZ = 4.5f, .WN = 2});
  layoutFiles::write("war_summon-dogear.json", raid);
  ASSERT_TRUE(editor->LoadJsonfile("war_summon-dogear.json")) << status();
  EXPECT_EQ(saved("war_summon-dogear.json").P.back().WN, 2);
  EXPECT_TRUE(status().ends_with("(wave 2 never comes: the first is wave 0, the last wave 1)")) << status();
}

struct CameraEditorTest : ToolTest {
  void SetUp() override {
    open("StageTool");
    editor = findFirst<MapToolCameraManager>();
  }
  Ref<MapToolCameraManager> editor;
};

TEST_F(CameraEditorTest, CameraIsCapturedAndLinkedToMap) {
  findShown("number")->get<TextInput>()->setText("1");
  go("Load");
  go("Link");
  EXPECT_EQ(layoutFiles::readMap("1-1.json")->S.CT, 0) << "a camera without views";

  // The first marker is the centre. The others are the corners of a rectangle of 6 by 8 with a
  // diagonal of 10, and half of that is the ZoomInRadius of 5 expected below.
  const Vec2 places[] = {{12.5f, 7.5f}, {8.5f, 3.5f}, {14.5f, 3.5f}, {8.5f, 11.5f}, {14.5f, 11.5f}};
  for (int i = 0; i < 5; ++i) {
    findShown("markers")->get<Dropdown>()->setSelected(i + 1);
    pressGround(places[i].x, places[i].y);
    app->frames(4);
  }
  for (const auto& [view, degrees] : {std::pair("Widest", 50.f), {"Usual", 40.f}, {"Closest", 20.f}}) {
    findShown("fov")->get<Slider>()->setValue(degrees);
    go(view + std::string("/Capture"));
  }
  go("Save");
  go("Link");
  const MapJsonManager::CameraData camera = *layoutFiles::readCamera(1);
  EXPECT_EQ(std::tuple(camera.MaxCameraFOV, camera.DefaultCameraFOV, camera.MinCameraFOV, camera.ZoomInRadius),
            std::tuple(50.f, 40.f, 20.f, 5.f));
  EXPECT_EQ(std::tuple(camera.CenterUnitPositionX, camera.CenterUnitPositionY, camera.CenterUnitPositionZ),
            std::tuple(12.5f, 0.f, 7.5f));
  EXPECT_EQ(layoutFiles::readMap("1-1.json")->S.CT, 1);

  // The markers are still in the scene while other cameras are loaded and saved, and must not get
  // into their files.
  for (const int other : {0, 20, 30, 31}) {
    const std::string loaded = toJson(editor->LoadFile(other));
    EXPECT_EQ(toJson(editor->SaveFile(other)), loaded) << "the markers belong to camera 1";
  }
}

TEST_F(CameraEditorTest, UnreadableFilesAreNotOverwritten) {
  // A file that can't be parsed makes the save throw, and its text has to stay as it was so that
  // it can still be repaired by hand.
  for (const Path& file : {layoutFiles::cameraPath(0), layoutFiles::pathOf("1-1.json")}) writeFile(file, "{ broken");
  EXPECT_THROW(editor->SaveFile(0), std::runtime_error);
  EXPECT_THROW(editor->SaveMapFile(0, 20), std::runtime_error);
  for (const Path& file : {layoutFiles::cameraPath(0), layoutFiles::pathOf("1-1.json")})
    EXPECT_EQ(readFile(file), "{ broken");
}

}  // namespace
