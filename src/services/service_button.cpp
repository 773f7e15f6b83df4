// Component of buttons that sign in with a service. If the device doesn't offer the service, the button is disabled and
// its "Why" shows the reason; a button without "Why" is hidden.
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
