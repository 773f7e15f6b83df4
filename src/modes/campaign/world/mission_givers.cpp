#include "modes/campaign/world/mission_givers.h"

#include "core/assets/resources.h"
#include "core/tables/lang.h"
#include "data/player/user_record.h"
#include "engine/data/pictures.h"

using namespace engine;

namespace {

struct Giver {
  const char *picture, *name;
};
constexpr Giver givers[] = {{"hero/spark", "SPARK_NAME"}, {"hero/ann", "ANN_NAME"},     {"hero/lulu_02", "LULU_NAME"},
                            {"hero/joe", "JOE_NAME"},     {"hero/karen", "KAREN_NAME"}, {"hero/kim", "KIM_NAME"}};

const Giver* find(int giver) { return giver >= 1 && giver <= int(std::size(givers)) ? &givers[giver - 1] : nullptr; }

}  // namespace

Ref<Sprite> giverPicture(WorldMissionScript::Npc giver) {
  return find(giver) ? Resources::Load<Sprite>(find(giver)->picture) : nullptr;
}

std::string giverName(WorldMissionScript::Npc giver) { return find(giver) ? Lang::MSG(find(giver)->name) : ""; }

TableRow<WorldMissionScript> missionInSlot(int slot) {
  const std::vector<WorldMission>& missions = UserRecord::Instance()->WorldMissionList;
  if (slot < 0 || slot >= int(missions.size()) || missions[std::size_t(slot)].i <= 0) return {};
  return WorldMissionScript::GET(missions[std::size_t(slot)].i);
}
