// Power saving: battles continue behind a dark overlay, silent, at a low frame rate and with all of their options
// switched off. The mode and the results stay while repeated battles load.
#pragma once

#include <optional>
#include <vector>

#include "core/base/game_object.h"
#include "core/base/setting_manager.h"
#include "core/base/singleton.h"

class BatterySavingMode;
class ResultUIData;

class BatterySavingManager : public Singleton<BatterySavingManager> {
  COMPONENT(BatterySavingManager, Singleton<BatterySavingManager>)
  using Results = std::vector<engine::SharedRef<ResultUIData>>;

  bool IsSavingMode() const { return isSavingMode; }
  void SetMode(bool isOn);                   // does nothing in the lobby
  void SetMode() { SetMode(isSavingMode); }  // called once a battle has loaded
  // Called when a scene loads, and when a battle restarts within its scene.
  void ResetMode();
  void ResetModeReload();

  // Returns `settings` with the player's own values in place of those that the mode has set.
  SettingManager::SettingData withPlayersSettings(SettingManager::SettingData settings) const;

  void AddResultData(engine::SharedRef<ResultUIData> data);
  const Results& GetResultData() const { return resultDataList; }

 private:
  struct Before {
    float bgmVolume, effectVolume;
    int chainSkill, frameRate;
    std::deque<bool> graphic;
  };
  void enter();
  void leave();
  void restore() const;

  engine::Ref<BatterySavingMode> batterySavingMode;  // made when it is first shown
  std::optional<Before> before;
  bool isSavingMode = false;
  Results resultDataList;
};
