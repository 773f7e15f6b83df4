// Pool of the rows of a list, which are reused with new contents.
//
//   pool = object().getOrAdd<MemoryPool>();
//   pool->Create(rowTemplate, 10, content);
//   const auto row = pool->NewItem();
#pragma once

#include <vector>

#include "core/base/game_object.h"

class MemoryPool : public engine::Component {
  COMPONENT(MemoryPool, engine::Component)

  // Empties the pool, and fills it with `count` hidden copies below `parent`.
  void Create(const GameObject& prefab, int count, const GameObject& parent);
  // Shows and returns the first free row; creates one if all are in use. nullptr if `Create` has made no rows.
  GameObject NewItem();
  GameObject AddItem(const GameObject& prefab);
  // Hides a row and frees it. Returns false if it doesn't belong to the pool.
  bool RemoveItem(const GameObject& go);
  void ClearItem();  // hides and frees all rows
  void Dispose();    // destroys all rows

  std::vector<GameObject> Items() const;  // the rows in use, in order

 private:
  struct Item {
    bool active;
    GameObject gameObject;
  };
  std::vector<Item> table;
  GameObject tr;
};
