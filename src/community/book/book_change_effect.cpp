#include "community/book/book_change_effect.h"

#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(BookChangeEffect)

void BookChangeEffect::play() {
  deactiveEffect();
  object().setActive(true);
  cancel(&BookChangeEffect::deactiveEffect);
  after(effectTotalTime, &BookChangeEffect::deactiveEffect);
}

void BookChangeEffect::deactiveEffect() { object().setActive(false); }
