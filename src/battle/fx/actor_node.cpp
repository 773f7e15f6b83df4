#include "battle/fx/actor_node.h"

#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(ActorNode)

GameObject ActorNode::GetNode(Type type) const {
  for (const Type tried : {type, Type::ModelHead})
    if (std::size_t(tried) < _nodeList.size() && _nodeList[std::size_t(tried)]) return _nodeList[std::size_t(tried)];
  return object();
}

// The camera asks for it in every frame, so those found are kept, by the unit's slot.
float ActorNode::crownOf(const SceneObject& unit) {
  static std::vector<Ref<ActorNode>> known;
  if (known.size() <= unit.slot()) known.resize(unit.slot() + 1);
  Ref<ActorNode>& nodes = known[unit.slot()];
  if (!nodes || !nodes->object().isWithin(unit)) nodes = unit.getInChildren<ActorNode>();
  return nodes ? nodes->GetNode(Type::TagHead)->position().y - unit.position().y : 0;
}
