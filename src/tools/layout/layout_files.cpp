/*
 * Turns the names of maps and formations into paths in the battle package, and moves their records
 * between JSON files and structs. The name alone decides the folder: isFormation() separates
 * formations from maps, and both reading and writing go through pathOf(), which refuses unsuitable
 * names. Cameras are found by number instead. kindOf() reads from a map's name which battle type,
 * scene and stage it belongs to.
 */
#include "tools/layout/layout_files.h"

#include <algorithm>
#include <cctype>
#include <climits>
#include <stdexcept>

#include "core/assets/edited_content.h"
#include "engine/base/format.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/data/json.h"

using namespace engine;

namespace {

constexpr std::string_view formationPrefix = "Formation";

Path folder(const char* name) { return folders().content / "packages" / "battle" / name; }

bool isFormation(const std::string& name) { return lowerCase(name).starts_with(lowerCase(formationPrefix)); }

bool isBare(const std::string& name) {
  // The parameter is an unsigned char because std::isalnum is undefined for negative values, which
  // a plain char can have.
  const auto isPlain = [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_' || c == '.'; };
  // The dot is allowed for the extension, but not in front, which rules out "..".
  return !name.empty() && name.front() != '.' && std::ranges::all_of(name, isPlain);
}

// Takes the part before the first hyphen: "3-2.json" gives 3. Without a hyphen the whole name is
// parsed.
std::optional<int> stageOf(const std::string& name) { return parseInt(name.substr(0, name.find('-'))); }

}  // namespace

std::optional<layoutFiles::Kind> layoutFiles::kindOf(const std::string& name) {
  if (isFormation(name)) return Kind{MapToolTileManager::FORMATION};
  if (name.starts_with("war_summon")) return Kind{MapToolTileManager::SUMMON, "WI_ruins_01"};
  if (name.starts_with("war_defence")) return Kind{MapToolTileManager::DEFENCE, "WI_colosseum_01"};
  if (name.starts_with("league")) return Kind{MapToolTileManager::LEAGUE, "League"};
  // For "3-2.json" this gives the scene "stage_3" and stage 3.
  if (const auto stage = stageOf(name)) return Kind{MapToolTileManager::WORLD, format("stage_{0}", *stage), *stage};
  return {};
}

std::vector<std::string> layoutFiles::mapNames() {
  std::vector<std::string> names = listFiles(folder("map"), "*json");
  // Names without a stage count as INT_MAX and so go last. The sort is stable, so maps of one
  // stage keep the order in which they were listed.
  std::ranges::stable_sort(names, {}, [](const std::string& name) { return stageOf(name).value_or(INT_MAX); });
  return names;
}

std::vector<std::string> layoutFiles::formationNames() { return listFiles(folder("formation"), "*json"); }

Path layoutFiles::pathOf(const std::string& name) {
  if (!isBare(name)) throw std::runtime_error("A file's name is made of letters, digits, - and _");
  if (!isFormation(name)) return folder("map") / name;
  // isFormation() ignores case, so the prefix is written anew: "formation_3.json" leads to
  // "Formation_3.json".
  return folder("formation") / (std::string(formationPrefix) + name.substr(formationPrefix.size()));
}

Path layoutFiles::cameraPath(int number) { return MapJsonManager::cameraFile(number); }

std::optional<layoutFiles::Map> layoutFiles::readMap(const std::string& name) {
  return readContentFile<Map>(pathOf(name));
}

std::optional<MapJsonManager::FormationClass> layoutFiles::readFormation(const std::string& name) {
  return readContentFile<MapJsonManager::FormationClass>(pathOf(name));
}

std::optional<MapJsonManager::CameraData> layoutFiles::readCamera(int number) {
  return readContentFile<MapJsonManager::CameraData>(cameraPath(number));
}

void layoutFiles::write(const std::string& name, const Map& map) {
  // pathOf() would put such a map into the formation folder, where it would be read as the wrong
  // kind of record.
  if (isFormation(name)) throw std::runtime_error("A map can't be saved as a formation");
  writeContentFile(pathOf(name), toJson(map) + "\n");
}

void layoutFiles::write(const std::string& name, const MapJsonManager::FormationClass& formation) {
  if (!isFormation(name)) throw std::runtime_error("A formation's name begins with Formation");
  writeContentFile(pathOf(name), toJson(formation) + "\n");
}

void layoutFiles::write(int number, const MapJsonManager::CameraData& camera) {
  writeContentFile(cameraPath(number), toJson(camera) + "\n");
}
