#include "core/base/game_object.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/scroll_view.h"

using namespace engine;

namespace {

// Added to a list's ScrollView: shows the picture at the bottom of the page only if the rows leave space for more than
// half of it.
class ListFoot : public Component {
  LOCAL_COMPONENT(ListFoot, Component)

  void onFrame() override {
    const Ref<Rectangle> rows = object().get<ScrollView>()->content();
    const float free = object().rectangle()->height() - (rows ? rows->height() : 0);
    picture->setActive(free > picture->rectangle()->height() / 2);
  }

  GameObject picture;
  FIELDS(picture)
};

}  // namespace
