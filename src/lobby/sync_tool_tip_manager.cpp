// The tooltip of the sync: the experience that the next level needs, and how often the player has earned some today,
// out of the daily limits.
#include "core/base/game_object.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/zq_color.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "engine/base/format.h"
#include "engine/ui/text.h"
#include "rules/levels.h"

using namespace engine;

namespace {

void SetText(Text& text, const char* key, int currentCount, int totalCount) {
  const ZQColor::Color color = currentCount < totalCount ? ZQColor::RED : ZQColor::GREEN;
  const std::string count = ZQColor::SetColorHtml(color, std::to_string(std::min(currentCount, totalCount)));
  text.setText(format(Lang::MSG(key), count, totalCount));
}

class SyncToolTipManager : public Component {
  LOCAL_COMPONENT(SyncToolTipManager, Component)

  Ref<Text> sync, exp, world, challenge, league, summon, defence, mission;
  FIELDS(sync, exp, world, challenge, league, summon, defence, mission)

  void onEnabled() override {
    sync->setText(UserData::Instance()->GetSync());
    SetExpText();
    const UserRecord& today = *UserRecord::Instance();
    SetText(*world, "TOOL_TIP_SYNC_WORLD_DESC_1", today.ExpWorldWin, level::paidWorldWins);
    SetText(*challenge, "TOOL_TIP_SYNC_WORLD_DESC_2", today.ExpChallengeWin, level::paidChallengeWins);
    SetText(*league, "TOOL_TIP_SYNC_LEAGUE_DESC", today.ExpLeagueWin, level::paidLeagueWins);
    SetText(*summon, "TOOL_TIP_SYNC_WAR_ISLAND_DESC_1", today.ExpSummonWin, level::paidSummonWins);
    SetText(*defence, "TOOL_TIP_SYNC_WAR_ISLAND_DESC_2", today.ExpDefenceWin, level::paidDefenceWins);
    SetText(*mission, "TOOL_TIP_SYNC_MISSION_DESC", today.ExpMission, level::paidMissions);
  }

  void SetExpText() {
    const UserData& user = *UserData::Instance();
    const int next = user.GetNextSyncExp();
    exp->setText(written(user.Exp) + "/" + (next < 1 ? Lang::MSG("TOOL_TIP_SYNC_EXP_MAX") : written(next)));
  }
};

}  // namespace
