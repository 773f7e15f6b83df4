/*
 * Finds attachment points by type and measures how high a unit's head is, with a cache shared by
 * all units.
 */
#include "battle/fx/actor_node.h"

#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(ActorNode)

GameObject ActorNode::GetNode(Type type) const {
  for (const Type tried : {type, Type::ModelHead})
    if (std::size_t(tried) < _nodeList.size() && _nodeList[std::size_t(tried)]) return _nodeList[std::size_t(tried)];
  return object();
}

// The camera calls this in every frame, so the head nodes are cached, by the unit's slot.
float ActorNode::headHeightOf(const SceneObject& unit) {
  struct Crown {
    Ref<const SceneObject> unit;
    GameObject head;
  };
  static std::vector<Crown> known;
  if (known.size() <= unit.slot()) known.resize(unit.slot() + 1);
  Crown& crown = known[unit.slot()];
  // A slot may have passed to another unit, so the cached unit is compared too. A unit without a
  // model is searched again in each call.
  if (!crown.head || crown.unit != Ref(unit)) {
    const Ref<ActorNode> nodes = unit.getInChildren<ActorNode>();
    crown = {unit, nodes ? nodes->GetNode(Type::TagHead) : nullptr};
  }
  return crown.head ? crown.head->position().y - unit.position().y : 0;
}
