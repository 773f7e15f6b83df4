#include "battle/ai/stage_ai_handler.h"

#include "engine/scene/scene_object.h"

REGISTER(StageAIHandler)

void StageAIHandler::getDamageTarget(std::vector<engine::Ref<engine::SceneObject>>& targets) const {
  if (target) targets.push_back(target);
}
