#include "battle/fx/actor_node.h"

#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(ActorNode)

GameObject ActorNode::GetNode(Type type) const {
  for (const Type tried : {type, Type::ModelHead})
    if (std::size_t(tried) < _nodeList.size() && _nodeList[std::size_t(tried)]) return _nodeList[std::size_t(tried)];
  return object();
}

float ActorNode::crownOf(const SceneObject& unit) {
  const Ref<ActorNode> nodes = unit.getInChildren<ActorNode>();
  return nodes ? nodes->GetNode(Type::TagHead)->position().y - unit.position().y : 0;
}
