#include "modes/campaign/world/event_stage.h"

#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/stage_data_script.h"
#include "engine/base/format.h"
#include "engine/ui/image.h"
#include "modes/campaign/world/mission_givers.h"
#include "modes/campaign/world/world_requests.h"
#include "tutorial/guides.h"

using namespace engine;

REGISTER(EventStage)

namespace {

constexpr int giversWithAGuide = 5;

}  // namespace

EventStage::State EventStage::state() const {
  const UserData& user = *UserData::Instance();
  const bool isTaken = user.IsRewardStageSuperball(stageId());
  if (missionInSlot(Index)) return isTaken ? State::Mission : State::Ball;
  if (!user.IsCompletedStage(stageId())) return State::Resting;
  return isTaken ? State::Idle : State::Ball;
}

void EventStage::UpdateData() {
  const State now = state();
  switch (now) {
    case State::Resting: Icon->setSprite(Rest); break;
    case State::Ball: Icon->setSprite(SuperBall); break;
    case State::Idle: Icon->setSprite(giverPicture(WorldMissionScript::Npc(Index + 1))); break;
    case State::Mission: showMission(); break;
  }
  Shadow->setActive(now == State::Idle || now == State::Mission);
  WeekMissionIcon->setActive(now == State::Mission);
  onEffect(isEffectOn);
}

void EventStage::showMission() const {
  const TableRow<WorldMissionScript> script = missionInSlot(Index);
  const WorldMission& mission = UserRecord::Instance()->GetWorldMission(Index);
  if (const Ref<Sprite> picture = giverPicture(script->npc)) Icon->setSprite(picture);
  IconFinish->setActive(mission.r);
  IconPlaying->setActive(!mission.r && mission.c < script->count);
  IconBox->setActive(!mission.r && mission.c >= script->count);
}

void EventStage::onEffect(bool on) {
  isEffectOn = on;
  MissionBoxEffect->setActive(on);
  RestEffect->setActive(on && state() == State::Resting);
  SuperballEffect->setActive(on && state() == State::Ball);
}

void EventStage::OnClick() {
  switch (state()) {
    case State::Mission: return OnClickEventStage(Index);
    case State::Ball: return takeBall();
    case State::Idle:
      if (Index < giversWithAGuide) guide(Tutorial(int(Tutorial::GUIDE_WORLD_WEEK_MISSION_NONE1) + Index));
      return;
    case State::Resting:
      const TableRow<StageDataScript> stage = StageDataScript::GET(stageId());
      PopupMessage::MSG_WARNING({}, Lang::ToHangle(format(Lang::MSG("STAGE_NOT_CLEAR"), stage ? stage->Name : "")));
  }
}

PopupReward::Rewards EventStage::getRewardItem(const StageReward& reply) {
  using Kind = PopupReward::ResourceType;
  constexpr std::pair<std::string_view, Kind> kinds[] = {{"r_hero_id", Kind::Hero}, {"r_gold", Kind::Gold},
                                                         {"r_chip", Kind::Chip},    {"r_spray_id", Kind::Spray},
                                                         {"r_mod_id", Kind::Mod},   {"r_item_id", Kind::Item}};
  std::vector<std::pair<Kind, std::vector<int>>> contents;
  for (std::size_t i = 0; i < reply.kind.size(); ++i)
    for (const auto& [name, kind] : kinds)
      if (reply.kind[i] == name) contents.push_back({kind, {reply.value[i]}});
  return PopupReward::cards(contents);
}

void EventStage::takeBall() {
  StageReward::Request(stageId(), whileAlive([this](const StageReward& reply) {
                         if (!reply.IsSucceed()) return;
                         UpdateData();
                         OnChangeMission();
                         PopupReward::OPEN({}, PopupReward::OpenType::world_event_ball, false, "", getRewardItem(reply),
                                           {});
                       }));
}
