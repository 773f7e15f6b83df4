// The editors of maps, waves, formations and cameras, and the show room, on copies of their files.
#include "engine/scene/world.h"
#include "tools/layout/map_tool_manager.h"
#include "tools/scratch_content.h"
#include "tools/tour/editing.h"
#include "tools/tour/road.h"

namespace {

// The pause after small steps, which gives the editor some frames to react before the next.
constexpr float moment = 0.2f;

// The list has to be opened first, as its options are then found below "Options". They are
// addressed by their visible label, so a renamed option must be renamed here as well.
void choose(Traveller& developer, const std::string& list, const std::string& option) {
  developer.go(list, moment).go("Options/Panel/Column/" + option, moment);
}

void click(Traveller& developer, float x, float z) {
  pressGround(x, z);
  developer.wait(moment);
}

// Those far down the list.
void load(Traveller& developer, const std::string& name) {
  developer.expect(engine::findFirst<MapToolManager>()->LoadJsonfile(name), name + " loads").wait(moment);
}

// Opens a map through the menus, places a unit and saves, then loads two other files directly for
// their pictures.
void editMaps(Traveller& developer) {
  developer.openScene("MapTool").wait(moment).look("choice").go("Maps/Open");
  choose(developer, "fileDd", "Open (Ctrl+O)");
  developer.look("open").go("1-1.json");
  const auto editor = engine::findFirst<MapToolManager>();
  // Asks the editor for the label, so the road doesn't depend on its wording.
  choose(developer, "stageSort", editor->stageSort->option(1));
  editor->SetUnit(0);
  click(developer, 12.5f, 3.5f);
  developer.look("stage");
  choose(developer, "fileDd", "Save (Ctrl+S)");
  developer.look("save").go("Name/Save").back();

  load(developer, "war_defence.json");
  developer.go("areasToggle", moment).go("AddWave", moment);
  // Each cell is clicked before its own AddGrid, which makes three neighbours at x = 1.5, 2.5 and
  // 3.5.
  for (const float x : {1.5f, 2.5f, 3.5f}) {
    click(developer, x, -3.5f);
    developer.go("AddGrid", moment);
  }
  developer.look("waves");
  load(developer, "Formation_0.json");
  developer.look("formation");
}

void visitShowRoom(Traveller& developer) {
  developer.openScene("ShowRoom").wait(moment).go("buffList/101", moment).go("Moves/skill3", 0.6f).look("show-room");
  developer.go("RemoveAll").go("ItemTab", moment);
  engine::findObject("ItemSelect")->get<engine::Dropdown>()->setSelected(1);
  developer.wait(2).go("SaveItem").look("item").go("DyeTab").go("ChainCamera", 1).look("chain-camera");
}

void travel(Traveller& developer) {
  // Must exist before the first editor opens and last until the end, so that what is saved on the
  // way goes to the copies.
  const ScratchContent copies;
  editMaps(developer);
  developer.openScene("StageTool").wait(1).look("camera");
  visitShowRoom(developer);
}

const Road road(Road::Tools, "editors", travel);

}  // namespace
