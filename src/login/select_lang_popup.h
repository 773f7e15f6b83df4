// Asks for the player's language at the first start.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class SelectLangPopup : public engine::Component {
  COMPONENT(SelectLangPopup, engine::Component)

  std::vector<engine::Ref<engine::Toggle>> languageList;  // by Lang::Language
  FIELDS(languageList)

  int selectLangIndex = 1;
  void setLocal(int index);
  void Save();

  void onCreated() override;

 private:
  void setLocalIndex(int index);

  bool isLock = false;  // true while code sets the toggles: their events are ignored then
};
