#include "modes/campaign/world/mission_givers.h"

#include "core/assets/resources.h"
#include "data/player/user_record.h"
#include "engine/data/pictures.h"

using namespace engine;

namespace {

constexpr const char* pictures[] = {"hero/spark", "hero/ann", "hero/lulu_02", "hero/joe", "hero/karen", "hero/kim"};

}  // namespace

Ref<Sprite> giverPicture(WorldMissionScript::Npc giver) {
  const auto number = std::size_t(giver - 1);
  return number < std::size(pictures) ? Resources::Load<Sprite>(pictures[number]) : nullptr;
}

TableRow<WorldMissionScript> missionInSlot(int slot) {
  const std::vector<WorldMission>& missions = UserRecord::Instance()->WorldMissionList;
  if (slot < 0 || slot >= int(missions.size()) || missions[std::size_t(slot)].i <= 0) return {};
  return WorldMissionScript::GET(missions[std::size_t(slot)].i);
}
