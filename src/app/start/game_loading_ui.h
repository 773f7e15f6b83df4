// Shows the progress of downloading or checking the content: of all files, and of the current one.
#pragma once

#include "core/base/game_object.h"

class GameLoadingUI : public engine::Component {
  COMPONENT(GameLoadingUI, engine::Component)

  engine::Ref<engine::Text> loadingText;        // the current step
  engine::Ref<engine::Text> loadingAllAmountT;  // percentage; during the check, that of the current file
  engine::Ref<engine::Image> loadingAllImg, loadingOneImg;
  FIELDS(loadingText, loadingAllAmountT, loadingAllImg, loadingOneImg)

  // Sizes of full bars, in interface units.
  static constexpr float maxWidth = 754;
  static constexpr float maxHeight = 18;
  static constexpr float maxHeightAll = 14;

  // Shows the number of finished files. `isPatch`: they are downloaded, not only checked.
  void SetAllProgress(int cur, int max, bool isPatch);
  void SetProgress(float amount);  // of the current file, 0 to 1
  void SetProgressText(float amount);
  void SetMsgPatchStart();  // shows that everything is ready
};
