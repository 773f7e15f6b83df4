// The panel that covers every change of scene. It shows pictures with tips for the scene that is loading.
// tools/gallery.cpp opens it with buttons that turn the pages.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "core/tables/tooltip_script.h"

class LoadingScenePrefab : public engine::Component {
  COMPONENT(LoadingScenePrefab, engine::Component)

  engine::Ref<engine::Image> LoadingBackground, LoadingTipImage;
  engine::Ref<engine::Text> tipDescription;
  engine::Ref<engine::Button> prevButton, nextButton;  // nullptr if the panel has no such buttons
  GameObject spriteAniGameObject;                      // an animation that shows that the game isn't frozen
  GameObject LoadingCamera;
  GameObject Progress;
  FIELDS(LoadingBackground, LoadingTipImage, tipDescription, prevButton, nextButton, spriteAniGameObject, LoadingCamera,
         Progress)

  // Two ways to open the panel: during a load by GameMaster, and with buttons that turn the pages.
  void SettingLoading();
  void SettingGameStart();

  // Progress from 0 to 1.
  void setLoadingGauge(float amount);
  float getLoadingAmount() const { return progressAmount; }

  // Selects the tips; shuffles the pictures, and the tips of each one.
  void SettingList(TooltipScript::SORT sort);
  void setInfo();                   // shows a random picture
  void setImageIndex(int picture);  // shows this picture, with a random tip
  void prev() { leaf(-1); }
  void next() { leaf(1); }
  OPERATIONS(prev, next)

  // Reads a picture that is shipped beside the program. nullptr if it is missing or invalid.
  static engine::Ref<engine::Sprite> readStreamingFileImage(const std::string& fileName);

  void onCreated() override;

 private:
  using Tips = std::vector<TableRow<TooltipScript>>;

  void show(const TooltipScript& tip);
  void setBrowsable(bool on);
  void leaf(int by);
  const Tips& tipsShown();
  engine::Sequence turnTips();
  engine::Sequence turnTipsAndPictures();

  engine::OrderedMap<int, Tips> list;  // tips by picture
  std::vector<int> ImageList;          // the pictures, shuffled
  int imageIndex = 0;                  // index of the current picture
  float progressAmount = 0;
  engine::SequenceHandle turning;
};
