/*
 * Sorts a stage's scenery into numbered sections by object names, then switches whole sections on
 * and off. The scene is searched once, when the component starts, and all pieces found are hidden;
 * from then on the section numbers passed in decide what shows. Scenery that fits no naming
 * pattern isn't recorded in `sections` and keeps its state.
 */
#include "battle/story/world_map_setting_manager.h"

#include <algorithm>
#include <optional>

#include "battle/loading/battle_mode.h"
#include "engine/base/number.h"
#include "engine/scene/world.h"

using namespace engine;

REGISTER(WorldMapSettingManager)

namespace {

constexpr int unmanagedStages[] = {6, 9};  // the scenery of these stages stays as it is in the scene
constexpr int sectionsInSight = 2;         // sections shown on either side of the current one

// Returns the first number among the parts of a name such as "rock_12_b".
std::optional<int> sectionIn(std::string_view name) {
  // A name without "_" has no section, even if it holds a number, as "rock12" does.
  if (name.find('_') == name.npos) return {};
  for (std::size_t from = 0; from < name.size();) {
    const std::size_t end = std::min(name.find('_', from), name.size());
    if (const std::optional<int> number = parseInt(name.substr(from, end - from))) return number;
    from = end + 1;
  }
  return {};
}

}  // namespace

void WorldMapSettingManager::InitSectionDatas() {
  const int stage = battleMode().stage;
  if (std::ranges::count(unmanagedStages, stage) > 0) return;

  const std::string stagePrefix = "stage_" + std::to_string(stage);
  for (const GameObject& root : sceneRoots()) searchBelow(*root, stagePrefix);
  // Hiding waits until the search is complete, because searchBelow() skips inactive objects and
  // would miss what lies below them.
  for (const auto& [section, pieces] : sections) show(section, false);
}

void WorldMapSettingManager::searchBelow(const SceneObject& parent, const std::string& stagePrefix) {
  for (const auto& child : parent.children()) {
    if (!child->active()) continue;
    collect(*child, stagePrefix);
    searchBelow(*child, stagePrefix);
  }
}

void WorldMapSettingManager::collect(SceneObject& candidate, const std::string& stagePrefix) {
  const std::string_view name = candidate.name;
  if (name.find(stagePrefix) == name.npos) return;

  const std::string effectPrefix = stagePrefix + "_ef";
  if (name.starts_with(effectPrefix)) {
    // "stage_3_ef4" leaves "4". A rest that is no number becomes -1 and is dropped.
    const int section = parseInt(name.substr(effectPrefix.size())).value_or(-1);
    if (section >= 0) sections[section].push_back(candidate);
    return;
  }
  for (const auto& child : candidate.children())
    if (const std::optional<int> section = sectionIn(child->name)) sections[*section].push_back(*child);
}

void WorldMapSettingManager::SetStartSection(int s) const {
  // With `s` = 4 the current section is 5, and sections 3 to 7 are shown. Numbers without scenery,
  // such as -1 at the start, are ignored by show().
  for (int step = -sectionsInSight; step <= sectionsInSight; ++step) show(s + 1 + step, true);
}

// Shows all scenery again, because a repeated battle keeps the scene.
void WorldMapSettingManager::onDestroyed() {
  for (const auto& [section, pieces] : sections) show(section, true);
}

void WorldMapSettingManager::show(int section, bool isOn) const {
  const auto found = sections.find(section);
  if (found == sections.end()) return;
  for (const GameObject& piece : found->second)
    if (piece) piece->setActive(isOn);
}
