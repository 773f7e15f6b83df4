#include "engine/ui/element.h"

#include <algorithm>

namespace engine {

void Element::onAdded() {
  Rectangle& rectangle = *object().getOrAdd<Rectangle>();
  auto& elements = rectangle.elements_;
  const auto behind =
      std::find_if(elements.begin(), elements.end(), [](const Ref<Element>& e) { return !e || !e->isBackground(); });
  elements.insert(isBackground() ? behind : elements.end(), this);
  rectangle.contentChanged();
}

}  // namespace engine
