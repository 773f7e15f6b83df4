#include "engine/scene/component.h"
#include "lobby/not_yet.h"

namespace {

// The lobby's way to the April fool's box. So far there is no box.
struct AprilFoolButton : engine::Component {
  LOCAL_COMPONENT(AprilFoolButton, engine::Component)

  void OnClick() { TellNotYetWritten(); }
  OPERATIONS(OnClick)
};

}  // namespace
