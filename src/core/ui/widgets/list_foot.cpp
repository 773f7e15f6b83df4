#include "core/base/game_object.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "engine/ui/scroll_view.h"

using namespace engine;

namespace {

constexpr float fadeTime = 0.3f;  // seconds

// Added to a list's ScrollView: shows the picture at the bottom of the page only if the rows leave space for more than
// half of it.
class ListFoot : public Component {
  LOCAL_COMPONENT(ListFoot, Component)

  void onFrame() override {
    const Ref<Rectangle> rows = object().get<ScrollView>()->content();
    const float free = object().rectangle()->height() - (rows ? rows->height() : 0);
    const bool hasRoom = free > picture->rectangle()->height() / 2;
    if (hasRoom == picture->active()) return;
    picture->setActive(hasRoom);
    const Ref<Graphic> drawing = picture->get<Graphic>();  // fades in, as the rows may be about to arrive
    drawing->fade(0, 0);
    drawing->fade(1, fadeTime);
  }

  GameObject picture;
  FIELDS(picture)
};

}  // namespace
