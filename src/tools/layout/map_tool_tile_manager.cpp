// MapToolTileManager: the grid with its cells and lines, and the scene behind it.
#include "tools/layout/map_tool_tile_manager.h"

#include <array>
#include <cmath>

#include "engine/base/number.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "engine/view/things.h"
#include "tools/layout/map_tool_manager.h"

using namespace engine;

// Builds the cell grid for the current `type` and swaps the scene behind it. CreateMap builds
// cells and lines if needed, empties the cells, and then moves the whole object to the section.
// From then on a world position minus the object's position gives column and row, which is how
// GetGridId finds a cell. Row length follows from `type` as well, so ids of one kind of battle
// mean other cells in another. Scene changes run separately, in a coroutine that showScene starts.
REGISTER(GridPose)
REGISTER(MapToolTileManager)

namespace {

constexpr int windowWidth = 1560, windowHeight = 720;
constexpr int worldWidth = 24, worldHeight = 15, leagueWidth = 24, leagueHeight = 29;
constexpr int summonDiameter = 40, defenceDiameter = 40, formationWidth = 5, formationheight = 9;
constexpr int edgeWidth = 20;  // cells on each side of the playable area; the grid of FORMATION has none
constexpr Vec3 leaguePosition{-12, 0, -14.5f}, summonPosition{-18, 0, -17}, defencePosition{-18, 0, -17};
// Ids depend on the row length: 40 cells and two margins of 20 make 80, so 2917 is column 37 of
// row 36 (36 * 80 + 37). A new diameter or edgeWidth would make it another cell.
constexpr int summonCenterID = 2917, defenceCenterID = 2917;

// Size and lower left corner of the playable area, by BATTLE_TYPE.
struct Playable {
  int width, height;
  Vec3 corner{0};
};
// Indexed by `type`, so the order must be that of BATTLE_TYPE. The corner of NONE equals the
// margin, which puts its grid at the origin.
constexpr Playable playable[] = {
    {0, 0, {edgeWidth, 0, edgeWidth}},
    {worldWidth, worldHeight},
    {leagueWidth, leagueHeight, leaguePosition},
    {summonDiameter, summonDiameter, summonPosition},
    {defenceDiameter, defenceDiameter, defencePosition},
    {formationWidth, formationheight},
};

// Corners of the ground that a camera can see, by the number of the camera file.
constexpr std::array<Vec2, 4> limitLinePoints[] = {
    {{{-6.5f, 5}, {13.5f, -9}, {45.5f, 4.5f}, {-6.5f, 46}}},
    {{{-2, -4.5f}, {26, -4.5f}, {57, 39.5f}, {-32.5f, 39.5f}}},
    {{{4.5f, -9}, {-17.5f, 9}, {29.5f, 31}, {29, 2.5f}}},
};

constexpr float lineHeight = 0.1f;
constexpr Color cellLine = Color::rgb(0x2F7D32, 0.3f), frameLine = Color::rgb(0xCA1818);
constexpr Color limitLine = Color::rgb(0x3E7FD0, 0.5f);

GameObject drawLine(const GameObject& parent, Vec2 from, Vec2 to, float width, Color color) {
  const GameObject made = create("Line", parent);
  const Ref<LineRenderer> line = made->add<LineRenderer>();
  line->points = {{from.x, lineHeight, from.y}, {to.x, lineHeight, to.y}};
  line->width = width;
  line->color = color;
  line->onGround = true;
  return made;
}

// Starts with the last child, so that the list needn't be shifted.
void destroyChildren(const SceneObject& parent) {
  while (parent.childCount() > 0) destroy(parent.child(parent.childCount() - 1));
}

}  // namespace

void GridPose::turnTo(float degrees) {
  // Takes off whole turns, rounding down: -90 gives floor -1 and becomes 270, 450 becomes 90.
  // std::fmod would leave -90 negative.
  yaw = degrees - 360 * std::floor(degrees / 360);
  object().setLocalRotation(fromEuler(0, yaw, 0));
}

// ---- Screens and scenes

void MapToolTileManager::onStarted() {
  screen().resize(windowWidth, windowHeight, false);
  showScreen(beginsWithCamera ? cameraCanvas : selectCanvas);
}

void MapToolTileManager::showScreen(const GameObject& screen) {
  for (const GameObject& each : {selectCanvas, cameraCanvas, mapCanvas}) each->setActive(each == screen);
}

void MapToolTileManager::openShowRoom() { loadSceneAsync("ShowRoom"); }

// During a change this only notes the name; the running loop in changeScene picks it up.
void MapToolTileManager::showScene(const std::string& name) {
  wantedScene = name;
  if (!isChangingScene) start(changeScene());
}

// Loads one scene after the other, because a pending load can't be cancelled.
Sequence MapToolTileManager::changeScene() {
  isChangingScene = true;
  // The wish may change during the wait, so it is compared again after each load. If B and then C
  // are requested while A loads, A is unloaded and C loaded, and B is skipped.
  while (shownScene != wantedScene) {
    if (isSceneLoaded(shownScene)) unloadScene(shownScene);
    shownScene = wantedScene;
    if (shownScene.empty()) break;
    const SceneLoad load = loadSceneBeside(shownScene);
    // A failed load must end the wait too, or isChangingScene would stay true and later requests
    // would never start.
    co_await until([load] { return load.done() || load.failed(); });
    setActiveScene(shownScene);
  }
  isChangingScene = false;
}

// ---- Building

// Creates the thousands of cells again only if the kind of battle has changed.
void MapToolTileManager::CreateMap(int start) {
  // Sections of the world count from 1 here; a 0 would shift the grid one section to the left.
  startSection = start == 0 ? 1 : start;
  if (grids.empty() || builtType != type) {
    ResetTile();
    drawLines();
    createCells();
    builtType = type;
  }
  RemoveAll();
  for (const GameObject& cell : grids) highlight(cell, {});
  for (const GameObject& line : std::exchange(limitLines, {})) destroy(line);
  moveToSection(0);
}

// Leaves `grids` empty, so that the next CreateMap builds again even for the same `type`.
void MapToolTileManager::ResetTile() {
  for (; !grids.empty(); grids.pop_back()) destroy(grids.back());
  destroyChildren(*gridLine);
}

// Drops units, markers and `unshown`. Units to be kept must have been stored with SetGridData
// before; spots survive in their lists.
void MapToolTileManager::RemoveAll() {
  for (const GameObject& cell : grids) destroyChildren(*cell);
  unshown.clear();
}

void MapToolTileManager::moveToSection(int section) {
  // World sections lie side by side along x. With startSection 3, section 1 begins at 24 * (3 - 1
  // + 1) = 72, and the margin puts the object at 52.
  const float along = type == WORLD ? float(worldWidth * (startSection - 1 + section)) : 0;
  object().setPosition(playable[type].corner + Vec3(along - float(margin()), 0, -margin()));
}

void MapToolTileManager::drawLines() {
  if (type == NONE) return;
  const auto color = [this](int line, int size) {
    return line == margin() || line == margin() + size ? frameLine : cellLine;
  };
  for (int i = 0; i <= rowLength(); ++i)
    drawLine(gridLine, Vec2(i, 0), Vec2(i, rowCount()), 0.1f, color(i, GetWidth()));
  for (int j = 0; j <= rowCount(); ++j)
    drawLine(gridLine, Vec2(0, j), Vec2(rowLength(), j), 0.1f, color(j, GetHeight()));
}

void MapToolTileManager::createCells() {
  // The id is the index in `grids`, the name and the place at once: with 64 cells a row, id 130 is
  // column 2 of row 2. GetGridTransform and idOf rely on this.
  for (int id = 0; id < rowLength() * rowCount(); ++id) {
    const GameObject cell = grids.emplace_back(copy(tileGrid, &object()));
    cell->name = std::to_string(id);
    cell->setLocalPosition(tileGrid->localPosition() + Vec3(id % rowLength(), 0, id / rowLength()));
    cell->setActive(true);
  }
}

void MapToolTileManager::DrawLimitLine(int outline) {
  if (outline < 0 || outline >= int(std::size(limitLinePoints))) return;
  for (const GameObject& line : std::exchange(limitLines, {})) destroy(line);
  const auto& points = limitLinePoints[outline];
  for (std::size_t i = 0; i < points.size(); ++i) {
    limitLines.push_back(drawLine(&object(), points[i], points[(i + 1) % points.size()], 0.3f, limitLine));
    // Set in world coordinates, so the grid's margin doesn't shift the outline. In the world,
    // startSection 2 and sectionNo 1 give 24 * 2 = 48.
    limitLines.back()->setPosition(Vec3(GetWidth() * (startSection + manager->sectionNo - 1), 0, 0));
  }
}

// ---- Cells

int MapToolTileManager::GetWidth() const { return playable[type].width; }
int MapToolTileManager::GetHeight() const { return playable[type].height; }
int MapToolTileManager::margin() const { return type == FORMATION ? 0 : edgeWidth; }

int MapToolTileManager::GetCenterGridID() const {
  return type == SUMMON ? summonCenterID : type == DEFENCE ? defenceCenterID : 0;
}

GameObject MapToolTileManager::GetGridTransform(int id) const {
  return id >= 0 && id < int(grids.size()) ? grids[std::size_t(id)] : nullptr;
}

int MapToolTileManager::GetGridId(float posX, float posZ) const {
  if (type == NONE || type == FORMATION) return 0;
  const Vec3 within = Vec3(posX, 0, posZ) - object().position();
  // Must precede the truncation, which would turn -0.5 into column 0; an x beyond the row would
  // run into the next row. With the object at -20, the point (3.5, 2.5) is column 23 of row 22,
  // thus 23 + 64 * 22 = 1431.
  if (!Rect{0, 0, float(rowLength()), float(rowCount())}.contains({within.x, within.z})) return -1;
  return truncated(within.x) + rowLength() * truncated(within.z);
}

int MapToolTileManager::idOf(const GameObject& cellOrUnit) { return parseInt(cellOrUnit->name).value_or(-1); }

GameObject MapToolTileManager::cellOf(const SceneObject& hit) {
  for (const GameObject& candidate : {hit.find(""), hit.parent()})
    if (candidate && candidate->tag == "Grid") return candidate;
  return nullptr;
}

// Colours a cell, or removes its colour. Only coloured cells have a renderer.
void MapToolTileManager::highlight(const GameObject& cell, std::optional<Color> color) {
  if (!cell) return;
  if (!color) return destroy(Ref<Component>(cell->get<ShapeRenderer>()));
  const Ref<ShapeRenderer> face = cell->getOrAdd<ShapeRenderer>();
  face->size = {1, 1.1f, 1};
  face->color = *color;
}
