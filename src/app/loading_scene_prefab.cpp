#include "app/loading_scene_prefab.h"

#include "app/game_master.h"
#include "core/assets/object_pool.h"
#include "core/assets/resources.h"
#include "core/base/mathfx.h"
#include "engine/base/files.h"
#include "engine/data/pictures.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/view/camera.h"

using namespace engine;

REGISTER(LoadingScenePrefab)

namespace {

constexpr float tipTime = 5;  // seconds; enough to read the longest tip

TooltipScript::SORT tipsFor(const GameMaster& master) {
  switch (master.LoadedScene) {
    case GameMaster::STAGE: return TooltipScript::SORT(master.SelectedStageID);
    case GameMaster::LEAGUE: return TooltipScript::LEAGUE;
    case GameMaster::WARISLAND_SUMMON: return TooltipScript::SUMMON;
    case GameMaster::WARISLAND_DEFENCE: return TooltipScript::DEFENCE;
    case GameMaster::FRIENDLY: return TooltipScript::FRIENDLY;
    default: return TooltipScript::UIFLOW;
  }
}

}  // namespace

void LoadingScenePrefab::onCreated() {
  TooltipScript::INIT();
  SettingList(TooltipScript::UIFLOW);
  LoadingBackground->setSprite(Resources::Load<Sprite>("loading_background"));
  setLoadingGauge(0);
}

void LoadingScenePrefab::SettingLoading() {
  SettingList(tipsFor(*GameMaster::Instance()));
  setBrowsable(false);
  object().get<Canvas>()->setCamera({});
  setInfo();
  turning.stop();
  turning = start(turnTips());
}

void LoadingScenePrefab::SettingGameStart() {
  setBrowsable(true);
  object().get<Canvas>()->setCamera(findObject("UICamera")->get<Camera>());
  setInfo();
  turning.stop();
  turning = start(turnTipsAndPictures());
}

void LoadingScenePrefab::setBrowsable(bool on) {
  for (const Ref<Button>& button : {prevButton, nextButton})
    if (button) button->object().setActive(on);
  spriteAniGameObject->setActive(!on);
  LoadingCamera->setActive(!on);
  Progress->setActive(false);
}

void LoadingScenePrefab::setLoadingGauge(float amount) {
  progressAmount = amount;
  Progress->setLocalScale({amount, 1, 1});
}

// A stage without tips of its own uses those of the lobby.
void LoadingScenePrefab::SettingList(TooltipScript::SORT sort) {
  list = TooltipScript::GetTooltipList(sort);
  if (list.empty()) list = TooltipScript::GetTooltipList(TooltipScript::UIFLOW);
  ImageList.clear();
  for (auto& [picture, tips] : list) {
    ImageList.push_back(picture);
    Mathfx::Shuffle(tips);
  }
  Mathfx::Shuffle(ImageList);
  imageIndex = 0;
}

void LoadingScenePrefab::setInfo() {
  if (ImageList.empty()) return;
  imageIndex = randomInt(0, int(ImageList.size()));
  setImageIndex(ImageList[std::size_t(imageIndex)]);
}

void LoadingScenePrefab::setImageIndex(int picture) {
  const Tips& tips = list[picture];
  if (!tips.empty()) show(*tips[std::size_t(randomInt(0, int(tips.size())))]);
}

void LoadingScenePrefab::show(const TooltipScript& tip) {
  LoadingTipImage->setSprite(Resources::Load<Sprite>("patch_" + std::to_string(tip.image)));
  tipDescription->setText(tip.text());
}

const LoadingScenePrefab::Tips& LoadingScenePrefab::tipsShown() { return list[ImageList[std::size_t(imageIndex)]]; }

// Shows the tips of the current picture in turn.
Sequence LoadingScenePrefab::turnTips() {
  if (ImageList.empty() || tipsShown().size() < 2) co_return;
  for (std::size_t i = 0;; i = (i + 1) % tipsShown().size()) {
    show(*tipsShown()[i]);
    co_await realSeconds(tipTime);
  }
}

// Shows two tips for each picture in turn. Stops at a picture with only one.
Sequence LoadingScenePrefab::turnTipsAndPictures() {
  while (!ImageList.empty() && tipsShown().size() >= 2) {
    for (std::size_t i = 0; i < 2; ++i) {
      show(*tipsShown()[i]);
      co_await realSeconds(tipTime);
    }
    imageIndex = (imageIndex + 1) % int(ImageList.size());
    setImageIndex(ImageList[std::size_t(imageIndex)]);
  }
}

void LoadingScenePrefab::leaf(int by) {
  if (ImageList.empty()) return;
  const int count = int(ImageList.size());
  imageIndex = (imageIndex + by + count) % count;
  setImageIndex(ImageList[std::size_t(imageIndex)]);
  turning.stop();
  turning = start(turnTipsAndPictures());
}

Ref<Sprite> LoadingScenePrefab::readStreamingFileImage(const std::string& fileName) {
  const Ref<LoadingPrefabs> cache = ObjectPool::Instance()->loadingprefabs;
  if (const Ref<Sprite> known = cache ? cache->getSpriteStreaming(fileName) : nullptr) return known;
  const std::optional<std::string> bytes = readFile(folders().shipped / fileName);
  const std::unique_ptr<Sprite> read = bytes ? Sprite::read(*bytes, fileName) : nullptr;
  if (!read) return {};
  const Ref<Sprite> sprite = makeSprite(fileName, read->bitmap());
  if (cache) cache->spriteSteamings[fileName] = sprite;
  return sprite;
}
