#include "core/ui/ignore_clicks.h"

#include "engine/scene/world.h"

using namespace engine;

REGISTER(IgnoreClicks)

void IgnoreClicks::ON(float seconds) {
  const GameObject shield = findPath("UI/PopCanvas/IgnoreClicks");
  if (!shield) return;
  shield->toLastSibling();  // above the popups that are open
  shield->setActive(true);
  shield->getOrAdd<IgnoreClicks>()->after(seconds, &IgnoreClicks::hide);
}

void IgnoreClicks::hide() { object().setActive(false); }
