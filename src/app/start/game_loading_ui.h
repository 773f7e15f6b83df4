// How far the start scene is with fetching or checking the content: all files, and the present one.
#pragma once

#include "core/base/game_object.h"

class GameLoadingUI : public engine::Component {
  COMPONENT(GameLoadingUI, engine::Component)

  engine::Ref<engine::Text> loadingText;        // what is going on
  engine::Ref<engine::Text> loadingAllAmountT;  // in percent
  engine::Ref<engine::Image> loadingAllImg, loadingOneImg;
  FIELDS(loadingText, loadingAllAmountT, loadingAllImg, loadingOneImg)

  // Of full bars, in interface units.
  static constexpr float maxWidth = 754;
  static constexpr float maxHeight = 18;
  static constexpr float maxHeightAll = 14;

  void SetAllProgress(int cur, int max, bool isPatch);  // of so many files, fetched or else only checked
  void SetProgress(float amount);                       // of the present file, 0 to 1
  void SetProgressText(float amount);
  void SetMsgPatchStart();  // all is there
};
