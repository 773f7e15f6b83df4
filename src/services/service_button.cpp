// Beside the button that signs in with a service of the phone. Where the device has none, the button is dimmed and its
// "Why" tells so; one without a "Why" is left out.
#include "core/base/game_object.h"
#include "engine/device/services.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"

using namespace engine;

namespace {

class ServiceButton : public Component {
  LOCAL_COMPONENT(ServiceButton, Component)

  enum class Service { games, social };
  Service service = Service::games;
  GameObject Why;
  FIELDS(service, Why)

  void onEnabled() override {
    const bool isThere = service == Service::games ? services().games->isOffered() : services().social->isOffered();
    object().get<Button>()->setInteractable(isThere);
    Why ? Why->setActive(!isThere) : object().setActive(isThere);
  }
};

}  // namespace
