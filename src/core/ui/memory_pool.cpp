#include "core/ui/memory_pool.h"

#include <utility>

#include "engine/scene/world.h"

using namespace engine;

REGISTER(MemoryPool)

void MemoryPool::Create(const GameObject& prefab, int count, const GameObject& parent) {
  tr = parent;
  Dispose();
  for (int i = 0; prefab && i < count; ++i) {
    table.push_back({false, copy(prefab, tr)});
    table.back().gameObject->setActive(false);
  }
}

GameObject MemoryPool::NewItem() {
  std::erase_if(table, [](const Item& item) { return !item.gameObject; });
  for (Item& item : table) {
    if (item.active) continue;
    item.active = true;
    item.gameObject->setActive(true);
    return item.gameObject;
  }
  return table.empty() ? nullptr : AddItem(table.front().gameObject);
}

GameObject MemoryPool::AddItem(const GameObject& prefab) {
  if (!prefab) return {};
  const GameObject go = copy(prefab, tr);
  table.push_back({true, go});
  go->setActive(true);
  return go;
}

bool MemoryPool::RemoveItem(const GameObject& go) {
  for (Item& item : table) {
    if (!go || item.gameObject != go) continue;
    item.active = false;
    go->setActive(false);
    return true;
  }
  return false;
}

void MemoryPool::ClearItem() {
  for (const GameObject& go : Items()) RemoveItem(go);
}

void MemoryPool::Dispose() {
  for (const Item& item : std::exchange(table, {})) destroy(item.gameObject);
}

std::vector<GameObject> MemoryPool::Items() const {
  std::vector<GameObject> items;
  for (const Item& item : table)
    if (item.active && item.gameObject) items.push_back(item.gameObject);
  return items;
}
