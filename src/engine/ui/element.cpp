#include "engine/ui/element.h"

#include <algorithm>

namespace engine {

REGISTER(Element)

void Element::onAdded() {
  Rectangle& rectangle = *object().getOrAdd<Rectangle>();
  auto& elements = rectangle.elements_;
  std::erase(elements, nullptr);
  const auto behind =
      std::find_if(elements.begin(), elements.end(), [](const Ref<Element>& e) { return !e || !e->isBackground(); });
  elements.insert(isBackground() ? behind : elements.end(), this);
  rectangle.contentChanged();
}

const BoxLook& Element::surroundings() const {
  for (const Rectangle* r = &rectangle(); r; r = r->above())
    for (const Ref<Element>& element : r->elements())
      if (const BoxLook* const box = element ? element->box() : nullptr) return *box;
  return theme().box("canvas");
}

}  // namespace engine
