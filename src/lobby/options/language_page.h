// Another language takes the game back to its start, so the player is asked before.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class LanguagePage : public engine::Component {
  COMPONENT(LanguagePage, engine::Component)

  std::vector<engine::Ref<engine::Toggle>> languageList;  // by Lang::Language
  FIELDS(languageList)

  void onStarted() override;

 private:
  void setLocalIndex(int index);
  void showLanguage(int index);

  int beforeLanguage = 0;
  int afterLanguage = -1;  // which the player is being asked about
};
