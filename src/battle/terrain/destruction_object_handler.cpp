/*
 * Collapses a ruin once, either by a direct call or through a physics contact, and removes it when
 * its clip has ended.
 */
#include "battle/terrain/destruction_object_handler.h"

#include <utility>

#include "core/assets/object_pool.h"
#include "engine/motion/clip_player.h"
#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "engine/physics/nav_obstacle.h"
#include "engine/scene/world.h"

using namespace engine;

REGISTER(DestructionObjectHandler)

void DestructionObjectHandler::PlayDeath() {
  // Sets the flag and reads its old value in one step, so several contacts start a single
  // collapse.
  if (std::exchange(isCollision, true)) return;
  const Ref<ClipPlayer> player = object().get<ClipPlayer>();
  if (player) player->play();
  if (const GameObject dust = ObjectPool::Instance()->loadingprefabs->getPrefab("WI_ruins_pillar_00")) {
    const GameObject eff = copy(dust, object());
    eff->resetLocal();
  }
  // Obstacle and collider go at once, so the way is open while the ruin is still falling.
  if (const Ref<NavObstacle> obstacle = object().get<NavObstacle>()) obstacle->setEnabled(false);
  if (const Ref<Collider> collider = object().get<Collider>()) collider->setEnabled(false);
  destroyAfter(GameObject(object()), player && player->clip ? player->clip->length : 0);
}

// Triggers, such as a boss's parts, only pass through and push nothing.
void DestructionObjectHandler::onContact(const Contact& contact) {
  if (!contact.other->trigger && contact.object->tag != "hero") PlayDeath();
}
