// Editors of maps, waves, formations and cameras, and the show room, on copies of their files.
#include "data/tables/stage_unit_script.h"
#include "engine/scene/world.h"
#include "tools/layout/map_tool_manager.h"
#include "tools/showroom/scene_show_room_item.h"
#include "tools/showroom/show_room_models.h"
#include "tour/editor_driver.h"
#include "tour/tour_script.h"

namespace {

constexpr float moment = 0.2f;
constexpr int stopper = 107;

void choose(TourDriver& developer, const std::string& list, const std::string& option) {
  developer.go(list, moment).go("Options/Panel/Column/" + option, moment);
}

void click(TourDriver& developer, float x, float z) {
  pressGround(x, z);
  developer.wait(moment);
}

// Loads a map by its name, for files that the list shows only after scrolling.
void load(TourDriver& developer, const std::string& name) {
  developer.expect(engine::findFirst<MapToolManager>()->LoadJsonfile(name), name + " loads").wait(moment);
}

void editMaps(TourDriver& developer) {
  developer.openScene("MapTool").wait(moment).look("choice").go("Maps/Open");
  choose(developer, "fileDd", "Open (Ctrl+O)");
  developer.look("open").go("1-1.json");
  const auto editor = engine::findFirst<MapToolManager>();
  choose(developer, "stageSort", editor->stageSort->option(1));
  developer.go(StageUnitScript::GET(stopper)->name, moment);
  click(developer, 12.5f, 3.5f);
  developer.look("stage");
  choose(developer, "fileDd", "Save (Ctrl+S)");
  developer.look("save").go("Name/Save").back();

  load(developer, "war_defence.json");
  developer.go("areasToggle", moment).go("AddWave", moment);
  for (const float x : {1.5f, 2.5f, 3.5f}) {
    click(developer, x, -3.5f);
    developer.go("AddGrid", moment);
  }
  developer.look("waves");
  load(developer, "war_summon-dogear.json");
  developer.look("raid");
  load(developer, "Formation_0.json");
  developer.look("formation");
  editor->CreateNewStage();
  developer.wait(moment).look("new-stage");
}

void editCamera(TourDriver& developer) {
  developer.openScene("StageTool").wait(1);
  const engine::Vec2 corners[] = {{4.5f, 3.5f}, {12.5f, 3.5f}, {4.5f, 11.5f}, {12.5f, 11.5f}};
  for (int side = 0; const engine::Vec2& corner : corners) {
    choose(developer, "markers", "Side " + std::to_string(++side) + " of 4");
    click(developer, corner.x, corner.y);
  }
  developer.go("TopBar/Save", moment).look("camera");
}

void visitShowRoom(TourDriver& developer) {
  developer.openScene("ShowRoom").wait(moment).go("buffList/101", moment).go("Moves/skill3", 0.6f).look("show-room");
  developer.go("RemoveAll").go("ItemTab", moment);
  engine::findObject("ItemSelect")->get<engine::Dropdown>()->setSelected(1);
  developer.wait(2).go("SaveItem").look("item").go("DyeTab").go("ChainCamera", 1).look("chain-camera");

  developer.wait(4).go("Dummy/Reset", moment).go("GlowTab", moment);
  const auto models = engine::findFirst<ModelManager>();
  while (!models->GetModel()->get<SceneShowRoomItem>()->IsExclusive) developer.go("Models/Next", moment);
  engine::findObject("items")->get<engine::Dropdown>()->setSelected(1);
  developer.wait(moment).go("Variant2").go("SaveGlow").look("glow");
}

void play(TourDriver& developer) {
  const ScratchContent copies;
  editMaps(developer);
  editCamera(developer);
  visitShowRoom(developer);
  developer.openScene("ChainAttackTest").wait(4).look("chain-attack-without-a-battle");
}

const TourScript road(TourScript::Tools, "editors", play);

}  // namespace
