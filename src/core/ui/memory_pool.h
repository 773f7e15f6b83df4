// The rows of a list screen, made once and shown again with other contents.
//
//   pool = object().getOrAdd<MemoryPool>();
//   pool->Create(rowTemplate, 10, content);
//   const auto row = pool->NewItem();
#pragma once

#include <vector>

#include "core/base/game_object.h"

class MemoryPool : public engine::Component {
  COMPONENT(MemoryPool, engine::Component)

  // Begins anew, with hidden copies below `parent`.
  void Create(const GameObject& prefab, int count, const GameObject& parent);
  // The first hidden one, shown now; one more when all are in use. None before there are rows.
  GameObject NewItem();
  GameObject AddItem(const GameObject& prefab);
  // False when it is no row in use or hidden here.
  bool RemoveItem(const GameObject& go);
  void ClearItem();  // hides all
  void Dispose();    // destroys all

  std::vector<GameObject> Items() const;  // those in use, in order

 private:
  struct Item {
    bool active;
    GameObject gameObject;
  };
  std::vector<Item> table;
  GameObject tr;
};
