// The places on a unit's model where effects, gauges and texts are attached.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class ActorNode : public engine::Component {
  COMPONENT(ActorNode, engine::Component)

  enum class Type {
    ModelHead = 0,
    ModelNeck = 1,
    ModelChest = 2,
    ModelLeftHand = 3,
    ModelRightHand = 4,
    ModelBottom = 5,
    TagHead = 6,
    TagChest = 7,
    TagBottom = 8,
    // Of a monster with three heads: projectiles from these nodes fly along the node's own axis.
    kerberosHeadR = 9,
    kerberosHeadL = 10,
    kerberosTail = 11,
  };

  std::vector<GameObject> _nodeList;  // by type
  FIELDS(_nodeList)

  // Returns the head's node if the model lacks the wanted one, and the unit itself if it lacks both.
  GameObject GetNode(Type type) const;
  // Height of a unit's figure above its feet; 0 without a model.
  static float headHeightOf(const engine::SceneObject& unit);
};
