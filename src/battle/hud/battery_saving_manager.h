// Lets battles go on behind a dark overlay, silent, slowly drawn and with all that they could show switched off. The
// mode outlasts the loads between repeated battles, and so do the results of the run.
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
  void SetMode(bool isOn);                   // nothing in the lobby
  void SetMode() { SetMode(isSavingMode); }  // once a battle has loaded
  // As a scene loads, and as a battle is built anew in its scene.
  void ResetMode();
  void ResetModeReload();

  // The settings as the player has chosen them, whatever the mode has put in their place.
  SettingManager::SettingData playersOwn(SettingManager::SettingData settings) const;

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
