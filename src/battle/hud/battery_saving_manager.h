// Lets repeated battles go on behind a dark overlay, to save the battery. So far it is never on, and only collects the
// results of a run.
#pragma once

#include <memory>
#include <vector>

#include "core/base/singleton.h"

class ResultUIData;

class BatterySavingManager : public Singleton<BatterySavingManager> {
  COMPONENT(BatterySavingManager, Singleton<BatterySavingManager>)
  using Results = std::vector<std::shared_ptr<ResultUIData>>;

  bool IsSavingMode() const { return false; }
  void SetMode(bool isOn);
  // As a scene loads, and as a battle is built anew in its scene.
  void ResetMode();
  void ResetModeReload() { ResetMode(); }
  void SetMode() {}

  void AddResultData(std::shared_ptr<ResultUIData> data) { results.push_back(std::move(data)); }
  const Results& GetResultData() const { return results; }

 private:
  Results results;
};
