#include "lobby/assets_ahead.h"

#include "core/sound/sound_manager.h"
#include "data/player/hero_data.h"
#include "engine/data/pictures.h"
#include "engine/draw/screen.h"
#include "engine/ui/image.h"
#include "heroes/hero_face.h"

using namespace engine;

REGISTER(AssetsAhead)

namespace {

std::vector<Ref<Sprite>> picturesOf(const std::vector<GameObject>& views) {
  std::vector<Ref<Sprite>> pictures;
  const auto add = [&pictures](const Ref<Sprite>& picture) {
    if (picture && std::ranges::count(pictures, picture) == 0) pictures.push_back(picture);
  };
  for (const SharedRef<HeroData>& hero : HeroData::GET_HERO_DATAS()) {
    const Ref<Sprite> face = HeroFace::GET_FACE_SPRITE(hero->GetFace());
    if (hero->IsOwn) add(face);
  }
  for (const GameObject& view : views)
    for (const Ref<Image>& image : view->getAllInChildren<Image>(SceneObject::Search::All)) add(image->sprite());
  return pictures;
}

}  // namespace

void AssetsAhead::onStarted() {
  const bool isHeadless = screen().picture().empty();
  if (!isHeadless) start(fetchInTurn());
}

Sequence AssetsAhead::fetchInTurn() {
  SoundManager::instance()->GetUISound(SoundManager::button_touch);
  for (const Ref<Sprite>& picture : picturesOf(views)) {
    co_await nextFrame();
    if (picture) picture->bitmap();
  }
}
