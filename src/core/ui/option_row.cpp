#include "core/ui/option_row.h"

#include "core/ui/text_manager.h"
#include "engine/scene/world.h"

using namespace engine;

GameObject addOptionRow(const GameObject& list, const std::string& name, const std::string& textKey) {
  const GameObject row = copy(list->child(0), list);
  row->name = name;
  row->getInChildren<TextManager>()->key = textKey;
  row->setActive(true);
  return row;
}
