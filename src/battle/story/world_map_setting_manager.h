// Shows only the scenery near the party's section: up to two sections behind it and two ahead.
//
// Sections follow each other along x, numbered from 1. In stage 3, an object "stage_3_ef4" belongs to section 4, and so
// does a child "rock_4_b" of any object whose name holds "stage_3".
#pragma once

#include <map>
#include <vector>

#include "core/base/game_object.h"

class WorldMapSettingManager : public engine::Component {
  COMPONENT(WorldMapSettingManager, engine::Component)

  // `s` is the number of the current section minus one.
  void SetStartSection(int s) const;
  void TurnOnAfterSection(int s) const { show(s + 4, true); }     // when the heroes leave section `s`
  void TurnOffBeforeSection(int s) const { show(s - 2, false); }  // once the heroes have arrived in section `s`

  void onStarted() override { InitSectionDatas(); }
  void onDestroyed() override;

 private:
  void InitSectionDatas();
  void searchBelow(const engine::SceneObject& parent, const std::string& stagePrefix);
  void collect(engine::SceneObject& candidate, const std::string& stagePrefix);
  void show(int section, bool isOn) const;

  std::map<int, std::vector<GameObject>> sections;
};
