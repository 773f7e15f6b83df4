#include "lobby/missions/mission_view.h"

#include "core/sound/sound_manager.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/ui_define.h"
#include "data/player/follow_account.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "engine/base/format.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"
#include "engine/ui/gauge.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "lobby/lobby_requests.h"
#include "lobby/top_panel.h"
#include "lobby/ui_view_manager.h"

using namespace engine;

REGISTER(MissionPanel)
REGISTER(MissionView)

namespace {

constexpr float effectTime = 2;  // seconds

std::optional<View> viewFor(MissionScript::KIND kind) {
  switch (kind) {
    case MissionScript::WORLD:
    case MissionScript::WORLD_WIN: return View::world;
    case MissionScript::LEAGUE:
    case MissionScript::LEAGUE_WIN: return View::league;
    case MissionScript::DEFENCE:
    case MissionScript::SUMMON:
    case MissionScript::SUMMON_WIN: return View::WarIsland;
    default: return {};
  }
}

}  // namespace

void MissionView::onCreated() { followAccount(*this, &MissionView::showMissions); }

// Fetches the day first: right after the login, or when the old day is over, its missions haven't arrived yet.
void MissionView::onEnabled() {
  showMissions();
  MissionNotice->setText("");
  TopPanel::withCurrentDay(whileAlive(&MissionView::showTimeLeft));
}

// Assigns all rows again each time, as a new day may have brought other missions.
void MissionView::showMissions() {
  for (int slot = 0; slot < int(missionPanels.size()); ++slot) {
    MissionPanel& panel = *missionPanels[std::size_t(slot)];
    const TableRow<MissionScript> mission = UserRecord::Instance()->GetMission(slot);
    panel.object().setActive(bool(mission));
    if (!mission) continue;
    const auto place = std::size_t(mission->GetPlace());
    panel.SetData(slot, place < PlaceImage.size() ? PlaceImage[place] : nullptr, mission);
    panel.UpdateData();
  }
}

void MissionView::showTimeLeft() {
  const double left = std::max(0.0, toSeconds(UserData::Instance()->StandardTime - Date::utcNow()));
  MissionNotice->setText(format(Lang::MSG("MISSION_NOTICE"), UIDefine::COUNTDOWN_STRING(left, false, false)));
}

void MissionPanel::SetData(int index, const Ref<Sprite>& place, const TableRow<MissionScript>& mission) {
  missionIndex = index;
  missionScript = mission;
  TitleImage->setSprite(place);
  SuperBallText->setText("+ 1");
  GoldText->setText("+ " + written(mission->RewardGold));
  RewardButton->get<Text>()->setText(Lang::MSG(mission->IsTrade() ? "MISSION_TRADE" : "Receive"));
  ShortCutButton->get<Text>()->setText(Lang::MSG(mission->IsTrade() ? "MISSION_TRADE" : "MISSION_SHORTCUT"));
  ShortCutButton->get<Button>()->setInteractable(viewFor(mission->Kind).has_value());
}

void MissionPanel::UpdateData() {
  const UserRecord& record = *UserRecord::Instance();
  const bool isTaken = record.IsCompletedMission(missionIndex);
  const bool isReached = isTaken || record.IsMissionReward(missionIndex);
  const int progress = std::max(0, record.GetMissionValue(missionIndex));
  Title->setText(missionScript->GetTitle());
  Desc->setText(missionScript->GetDesc());
  Status->setText(isReached ? "" : format(Lang::MSG("MISSION_STATUS"), progress, missionScript->Goal));
  Progress->setFill(isReached ? 1 : float(progress) / float(std::max(1, missionScript->Goal)));
  SuperBallIcon->setActive(isReached && missionScript->IsTrade());
  GoldIcon->setActive(isReached && !missionScript->IsTrade());
  RewardButton->setActive(isReached && !isTaken);
  ShortCutButton->setActive(!isReached);
  CompleteButton->setActive(isTaken);
}

void MissionPanel::OnClickReward() {
  if (!TopPanel::Instance->CheckStandardTime(true)) return;
  MissionReward::Request(missionIndex, whileAlive([this](const MissionReward& reply) {
                           if (!reply.IsSucceed()) return;
                           MissionRewardEffect->setActive(true);
                           SoundManager::instance()->PlayUISound(SoundManager::reward_get);
                           after(effectTime, [this] { MissionRewardEffect->setActive(false); });
                           UpdateData();
                         }));
}

void MissionPanel::OnClickShortCut() {
  if (const std::optional<View> view = viewFor(missionScript->Kind)) UIViewManager::Instance()->GoView(*view);
}
