#include "lobby/options/graphic_page.h"

#include "core/base/setting_manager.h"
#include "core/ui/fps_counter.h"
#include "core/ui/widgets/image_toggle_btn.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text.h"
#include "lobby/options/choices.h"

using namespace engine;

REGISTER(GraphicPage)

void GraphicPage::onStarted() {
  const SettingManager::SettingData& data = SettingManager::Instance()->settingData;
  qualitys.at(std::size_t(data.graphic))->setOn(true);
  if (frame->IsOn() != (data.frame == 1)) frame->noMoveEffectSwitch();
  onChoice(qualitys, this, setGraphic);
}

void GraphicPage::onFrame() { fpsText->setText(object().getInParents<FPSCounter>()->fps()); }

void GraphicPage::setGraphic(int graphic) {
  const Ref<SettingManager> settings = SettingManager::Instance();
  settings->settingData.graphic = graphic;
  settings->setGraphic(graphic);
  settings->SaveSetting();
}

void GraphicPage::setFrame() {
  const Ref<SettingManager> settings = SettingManager::Instance();
  settings->settingData.frame = frame->IsOn();
  settings->setFps();
  settings->SaveSetting();
}
