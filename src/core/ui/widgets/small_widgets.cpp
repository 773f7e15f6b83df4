#include "core/ui/widgets/small_widgets.h"

#include "core/assets/loading_prefabs.h"
#include "core/base/deployment.h"
#include "engine/device/device.h"
#include "engine/scene/world.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(NumericStepper)
REGISTER(SwitchComponent)
REGISTER(OpenURL)
REGISTER(TendencyImgManager)
REGISTER(ThumbnailManager)

void NumericStepper::ChangeNum(bool isPlus) {
  _num += isPlus ? 1 : -1;
  _text->setText(std::to_string(_num));
}

void SwitchComponent::onEnabled() { otherGo->setActive(false); }

void OpenURL::Click() { device().openAddress(deployment().homePage); }

Ref<Sprite> TendencyImgManager::getTendencyIconsIcon(const std::string& name) const {
  for (const Ref<Sprite>& icon : tendencyIcons)
    if (icon && icon->name == name) return icon;
  return tendencyIcons.empty() ? nullptr : tendencyIcons.front();
}

Ref<Sprite> ThumbnailManager::getThumbnail(const std::string& name) {
  std::string unit = name;
  for (const std::string_view added : {"(Clone)", "Boss"})
    for (std::size_t at; (at = unit.find(added)) != std::string::npos;) unit.erase(at, added.size());
  if (!cache) cache = findFirst<LoadingPrefabs>();
  if (!cache) cache = object().add<LoadingPrefabs>();
  return cache->getSprite("face/f_" + unit);
}
