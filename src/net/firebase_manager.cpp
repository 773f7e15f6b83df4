#include "net/firebase_manager.h"

#include "engine/device/services.h"
#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(FirebaseAnalytics)
REGISTER(FirebaseManager)

void FirebaseManager::onCreated() { Analytics = object().add<FirebaseAnalytics>(); }

void FirebaseAnalytics::SendView(const std::string& scene, const std::string& screen) {
  services().analytics->send("SendView", engine::Analytics::Parameter{scene, screen});
}

void FirebaseAnalytics::SendWorldChallengePlay(int stage_id, int level) {
  const std::string label = std::to_string(stage_id) + "_C" + std::to_string(level);
  services().analytics->send("World", engine::Analytics::Parameter{"challenge_play", label});
}
