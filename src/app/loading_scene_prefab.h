// The panel that covers every change of scene. Its pictures have tips that suit the scene which is loading, and take
// turns. It can also be opened as a gallery, for the player to leaf through.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "core/tables/tooltip_script.h"

class LoadingScenePrefab : public engine::Component {
  COMPONENT(LoadingScenePrefab, engine::Component)

  engine::Ref<engine::Image> LoadingBackground, LoadingTipImage;
  engine::Ref<engine::Text> tipDescription;
  engine::Ref<engine::Button> prevButton, nextButton;  // a panel may lack them
  GameObject spriteAniGameObject;                      // something that moves, so that the wait doesn't look frozen
  GameObject LoadingCamera;
  GameObject Progress;
  FIELDS(LoadingBackground, LoadingTipImage, tipDescription, prevButton, nextButton, spriteAniGameObject, LoadingCamera,
         Progress)

  // Two ways to open it: for the scene that the scene master has begun to load, and as a gallery.
  void SettingLoading();
  void SettingGameStart();

  // The gauge: from 0 to 1.
  void setLoadingGauge(float amount);
  float getLoadingAmount() const { return progressAmount; }

  // Chooses the tips: pictures in a random order, and each one's tips too.
  void SettingList(TooltipScript::SORT sort);
  void setInfo();                   // any picture
  void setImageIndex(int picture);  // that one, with any of its tips
  void prev() { leaf(-1); }
  void next() { leaf(1); }
  OPERATIONS(prev, next)

  // From a file that was shipped beside the program. None when there is none, or it is no picture.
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

  engine::OrderedMap<int, Tips> list;  // by picture
  std::vector<int> ImageList;          // the pictures, shuffled
  int imageIndex = 0;                  // of the one that shows
  float progressAmount = 0;
  engine::SequenceHandle turning;
};
