#include "core/ui/ignore_clicks.h"

#include "engine/scene/world.h"

using namespace engine;

REGISTER(IgnoreClicks)

void IgnoreClicks::ON(float seconds) {
  const Ref<IgnoreClicks> found = findFirst<IgnoreClicks>(SceneObject::Search::All);
  if (!found) return;
  const GameObject shield = found->object();
  shield->toLastSibling();  // above the popups that are open
  shield->setActive(true);
  found->after(seconds, &IgnoreClicks::hide);
}

void IgnoreClicks::hide() { object().setActive(false); }
