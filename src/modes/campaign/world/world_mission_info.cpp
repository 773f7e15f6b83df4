#include "modes/campaign/world/world_mission_info.h"

#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/zq_color.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/stage_data_script.h"
#include "engine/base/format.h"
#include "engine/ui/gauge.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "modes/campaign/world/mission_givers.h"
#include "modes/campaign/world/world_requests.h"

using namespace engine;

REGISTER(WorldMissionInfo)

int WorldMissionInfo::getChallengeLevel() {
  int level = 0;
  while (level < StageDataScript::CHALLENGE_MAX && UserData::Instance()->IsCompleteChallengeLevel(level + 1)) ++level;
  return level == StageDataScript::CHALLENGE_MAX ? level + 1 : level;
}

void WorldMissionInfo::Init(int slot) {
  const TableRow<WorldMissionScript> script = missionInSlot(slot);
  if (!script) return;
  index = slot;
  const WorldMission& mission = UserRecord::Instance()->GetWorldMission(slot);
  const bool isDone = mission.c >= script->count;
  const std::string count = std::to_string(mission.c);

  if (const Ref<Sprite> picture = giverPicture(script->npc)) Npc->setSprite(picture);
  NpcName->setText(WorldMissionScript::nameOf(script->npc));
  MissionTitle->setText(format("{0} ({1}/{2})", script->desc,
                               isDone ? ZQColor::SetColorHtml(ZQColor::GREEN, count) : count, script->count));
  Progress->setFill(isDone ? 1 : float(mission.c) / float(script->count));
  showReward();
  ReceiveButton->setActive(isDone && !mission.r);
  ReceiveCompleteButton->setActive(mission.r);
  RunningText->setActive(!isDone && !mission.r);
  open();
}

void WorldMissionInfo::showReward() const {
  const int level = getChallengeLevel();
  const int times = mission::rewardTimes(level);
  ChallengeLevel->setText(format("{0}%", 100 + level));
  RewardGold->setText(written(times * DEFAULT_GOLD));
  RewardChip->setText(written(times * DEFAULT_CHIP));
  AddReward->setText(format(Lang::MSG("MAGNIFICATION"), times));
}

void WorldMissionInfo::OnClickReward() {
  const TableRow<WorldMissionScript> script = missionInSlot(index);
  if (!script) return;
  const WorldMission& mission = UserRecord::Instance()->GetWorldMission(index);
  if (mission.r || mission.c < script->count) return;
  StageWeeklyMissionReward::Request(index + 1, whileAlive([this](const StageWeeklyMissionReward& reply) {
                                      if (!reply.IsSucceed()) return;
                                      OnChangeMission();
                                      refresh();
                                    }));
}
