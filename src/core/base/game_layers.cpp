// Names of the game's object layers, by number. Templates and code use these names.
#include "engine/scene/layers.h"

namespace {

[[maybe_unused]] const bool named = [] {
  engine::setLayerNames({"Default", "", "Ignore Raycast", "", "", "UI", "", "", "light_set", "floor", "default_effect",
                         "buff_debuff_effect", "attack_skill_effect", "death_effect", "chain_attack",
                         "chain_attack_effect", "chain_attack_camera_effect", "supermonster_parts"});
  return true;
}();

}  // namespace
