// The page for the language. A change restarts the game, so the player is asked first.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class LanguagePage : public engine::Component {
  COMPONENT(LanguagePage, engine::Component)

  std::vector<engine::Ref<engine::Toggle>> languageList;  // index: Lang::Language
  FIELDS(languageList)

  void onStarted() override;

 private:
  void setLocalIndex(int index);
  void showLanguage(int index);

  int beforeLanguage = 0;
  int afterLanguage = -1;  // the new language while the player is asked; -1: none
};
