// The page for a battle's level of detail, and the frame rate.
#include <vector>

#include "core/base/game_object.h"
#include "core/base/setting_manager.h"
#include "core/ui/fps_counter.h"
#include "core/ui/widgets/image_toggle_btn.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text.h"
#include "lobby/options/choices.h"

using namespace engine;

namespace {

class GraphicPage : public Component {
  LOCAL_COMPONENT(GraphicPage, Component)

  std::vector<Ref<Toggle>> qualitys;  // index: SettingData::graphic
  Ref<ImageToggleBtn> frame;
  Ref<Text> fpsText;
  FIELDS(qualitys, frame, fpsText)

  void onStarted() override {
    const SettingManager::SettingData& data = SettingManager::Instance()->settingData;
    qualitys.at(std::size_t(data.graphic))->setOn(true);
    if (frame->IsOn() != (data.frame == 1)) frame->noMoveEffectSwitch();
    onChoice(qualitys, this, setGraphic);
  }
  void onFrame() override { fpsText->setText(object().getInParents<FPSCounter>()->fps()); }

  static void setGraphic(int graphic) {
    const Ref<SettingManager> settings = SettingManager::Instance();
    settings->settingData.graphic = graphic;
    settings->setGraphic(graphic);
    settings->SaveSetting();
  }

  void setFrame() {  // called after the switch has changed
    const Ref<SettingManager> settings = SettingManager::Instance();
    settings->settingData.frame = frame->IsOn();
    settings->setFps();
    settings->SaveSetting();
  }
  OPERATIONS(setFrame)
};

}  // namespace
