#include "core/base/game_object.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/scroll_view.h"

using namespace engine;

namespace {

// Beside a list: the picture at the foot of its page shows only while the rows leave it room.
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
