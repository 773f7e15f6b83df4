#include "engine/scene/scene_object.h"
#include "engine/ui/pointer.h"
#include "engine/ui/rectangle.h"

using namespace engine;

namespace {

// Lets an element follow the pointer while it is dragged. The element must be anchored at the centre of its canvas.
struct DragNDrop : Component {
  LOCAL_COMPONENT(DragNDrop, Component)

  void onDrag(const PointerEvent& event) override { object().rectangle()->setAnchoredPosition(event.position); }
};

}  // namespace
