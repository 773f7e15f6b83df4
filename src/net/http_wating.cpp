#include "net/http_wating.h"

#include "core/assets/resources.h"
#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"

using namespace engine;

REGISTER(HttpWating)

void HttpWating::ADD(const Component& waiting) {
  if (!instance) {
    const GameObject circle = copy(Resources::Load<SceneObject>("WaitingCircle"));
    keepAcrossLoads(circle);
    instance = circle->get<HttpWating>();
    circle->setActive(true);
    constexpr float fadeTime = 0.3f;                    // seconds
    instance->CircleImage->fade(0, 0, TimeKind::Real);  // a reply that is hardly late shows nothing
    instance->CircleImage->fade(1, fadeTime, TimeKind::Real);
  }
  instance->waitingWWWList.push_back(&waiting.object());
}

void HttpWating::REMOVE(const Component& waiting) {
  if (instance) std::erase(instance->waitingWWWList, &waiting.object());
}

void HttpWating::TELL() {
  if (instance && !instance->told) instance->told = PopupMessage::MSG({}, "", Lang::MSG("NetworkError"));
}

void HttpWating::Clear() {
  if (instance) destroy(instance->object());
}

// Turns the circle clockwise, once a second. Removes it when no request is pending.
void HttpWating::onFrame() {
  std::erase(waitingWWWList, nullptr);
  if (waitingWWWList.empty()) {
    if (told) told->clickOk();
    return destroy(object());
  }
  constexpr float overTheBox = 220;
  CircleImage->rectangle().setAnchoredPosition({0, findFirst<PopupPanel>() ? overTheBox : 0});
  SceneObject& circle = CircleImage->object();
  circle.setLocalRotation(circle.localRotation() * aboutAxis(axis::forward, -360 * gameClock().frameTime));
}
