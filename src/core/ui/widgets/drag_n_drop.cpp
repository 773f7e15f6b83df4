#include "engine/scene/scene_object.h"
#include "engine/ui/pointer.h"
#include "engine/ui/rectangle.h"

using namespace engine;

namespace {

// An element in the middle of its canvas that follows the pointer.
struct DragNDrop : Component {
  LOCAL_COMPONENT(DragNDrop, Component)

  void onDrag(const PointerEvent& event) override { object().rectangle()->setAnchoredPosition(event.position); }
};

}  // namespace
