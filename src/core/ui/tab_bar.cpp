#include "core/ui/tab_bar.h"

#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"

using namespace engine;

REGISTER(TabBar)

void TabBar::onCreated() {
  int number = 0;
  for (const GameObject& each : tabs())
    each->get<Button>()->clicked.add(
        Ref<Object>(this), [this, pressed = number++] { change.empty() ? select(pressed) : callAll(change, pressed); });
}

std::vector<GameObject> TabBar::tabs() const {
  std::vector<GameObject> found;
  for (const auto& child : object().children())
    if (child->find("Highlight")) found.emplace_back(*child);
  return found;
}

GameObject TabBar::tab(int number) const { return tabs().at(std::size_t(number)); }

void TabBar::select(int number) {
  chosen = number;
  int at = 0;
  for (const GameObject& each : tabs()) each->find("Highlight")->setActive(at++ == chosen);
  // Hides the old page before it shows the new one, so that their handlers run in this order.
  for (const bool shown : {false, true})
    for (std::size_t i = 0; i < pages.size(); ++i)
      if ((int(i) == chosen) == shown) pages[i]->setActive(shown);
}

void TabBar::setNew(int number, bool isNew) { tab(number)->find("NewMark")->setActive(isNew); }
