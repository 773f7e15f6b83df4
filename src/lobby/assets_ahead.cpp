// Prepares pictures and the sound of buttons while the lobby is open, because a view with dozens of new pictures would
// stutter as it opens. Loading a face lets the drawing thread draw it (engine/data/draw_ahead.h). That thread doesn't
// cut out parts of pictures (".crop") or add paper edges, and works in the order of loading. So the faces of the
// player's own heroes and the pictures of `views` are finished here, one per frame. The pictures of `maps` are so large
// that the drawing thread must have drawn them first; then several are finished per frame.
#include <chrono>
#include <vector>

#include "core/base/game_object.h"
#include "core/sound/sound_manager.h"
#include "data/player/hero_data.h"
#include "data/tables/stage_data_script.h"
#include "engine/data/draw_ahead.h"
#include "engine/data/pictures.h"
#include "engine/draw/screen.h"
#include "engine/ui/image.h"
#include "heroes/hero_face.h"

using namespace engine;

namespace {

constexpr std::chrono::milliseconds timeOfAFrame(3);

struct Shown {
  Ref<Sprite> picture;
  bool isPaper = false;  // the view shows it with a paper edge
  bool operator==(const Shown&) const = default;
};

void finish(const Shown& shown) {
  if (shown.picture) shown.isPaper ? shown.picture->cutout() : shown.picture->bitmap();
}

class Pictures {
 public:
  void add(const Ref<Sprite>& picture, bool isPaper = false) {
    if (picture && std::ranges::count(all, Shown{picture, isPaper}) == 0) all.push_back({picture, isPaper});
  }
  void addThoseOf(const std::vector<GameObject>& views) {
    for (const GameObject& view : views)
      for (const Ref<Image>& image : view->getAllInChildren<Image>(SceneObject::Search::All))
        add(image->sprite(), image->isPaper());
  }

  std::vector<Shown> all;
};

class AssetsAhead : public Component {
  LOCAL_COMPONENT(AssetsAhead, Component)

  std::vector<GameObject> views, maps;
  FIELDS(views, maps)

  void onStarted() override {
    const bool isHeadless = screen().picture().empty();
    if (!isHeadless) start(fetchInTurn());
  }

  Sequence fetchInTurn() {
    SoundManager::instance()->GetUISound(SoundManager::button_touch);
    Pictures first, ofMaps;
    for (const SharedRef<HeroData>& hero : HeroData::GET_HERO_DATAS()) {
      const Ref<Sprite> face = HeroFace::GET_FACE_SPRITE(hero->GetFace());
      if (hero->IsOwn) first.add(face);
    }
    first.addThoseOf(views);
    ofMaps.addThoseOf(maps);
    for (const TableRow<StageDataScript>& stage : StageDataScript::GET_LIST()) ofMaps.add(stage->GetHeroImage(), true);

    for (const Shown& each : first.all) {
      co_await nextFrame();
      finish(each);
    }
    co_await until(isAllDrawnAhead);
    auto begin = std::chrono::steady_clock::now();
    for (const Shown& each : ofMaps.all) {
      finish(each);
      if (std::chrono::steady_clock::now() - begin < timeOfAFrame) continue;
      co_await nextFrame();
      begin = std::chrono::steady_clock::now();
    }
  }
};

}  // namespace
