#include "research/research_requests.h"

#include "data/player/add_resource_data.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "lobby/alarms/popup_alarm_manager.h"
#include "research/research_script.h"

namespace {

void pay(const AddResourceData& price) {
  UserData& user = *UserData::Instance();
  if (price.gold > 0) user.DecGold(price.gold);
  if (price.chip > 0) user.DecChip(price.chip);
  if (price.ballSuper > 0) user.DecBallSuper(price.ballSuper);
  for (const int spray : price.spray) user.DecSpray(spray, 1);
  for (const int mod : price.mod) user.DecMod(mod, 1);
  for (const int item : price.item) user.DecItem(item, 1);
}

}  // namespace

void ResearchReward::Succeed() {
  UserRecord& record = *UserRecord::Instance();
  record.AddResearch(research_id);
  const TableRow<ResearchScript> goal = ResearchScript::GET(research_id);
  if (!goal) return;
  pay(goal->price());
  const AddResourceData gained = goal->reward();
  record.UpdateResearchCount(goal->Kind == ResearchScript::ITEM, goal->Kind == ResearchScript::MOD);
  UserData::Instance()->IncResouce(RecordTypes::Place::Research, gained, std::to_string(research_id));
  noteLessonsAndResearch();
}
