#include "community/ranking/smart_goggles.h"

#include "core/base/setting_manager.h"
#include "core/sound/sound_manager.h"
#include "core/tables/written.h"
#include "core/ui/ui_define.h"
#include "core/ui/variable_screen.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/leaderboard_script.h"
#include "engine/base/format.h"
#include "engine/motion/animator.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "lobby/user_banner.h"
#include "services/google_play_manager.h"

using namespace engine;

REGISTER(SmartGoggles)
REGISTER(SmartGogglesLeaderboard)

namespace {

constexpr float closingTime = 0.5f;  // seconds
constexpr const char* fourLines = "{0}\n{1}\n{2}\n{3}";

std::string storiesTitle(const char* kind) { return titleWithPart(Lang::MSG("WORLD"), Lang::MSG(kind)); }

}  // namespace

void SmartGoggles::SHOW() {
  SoundManager::instance()->PlayUISound(SoundManager::smart_goggle);
  findPath(path)->get<VariableScreen>()->Show();
}

void SmartGoggles::onEnabled() {
  const UserRecord& r = *UserRecord::Instance();
  setText("WORLD", storiesTitle("Normal"), r.TotalWorld, r.TotalWorldWin, r.TotalWorldKill, r.TotalWorldDeath);
  setText("CHALLENGE", storiesTitle("CHALLENGE"), r.TotalWorldChallenge, r.TotalWorldChallengeWin,
          r.TotalWorldChallengeKill, r.TotalWorldChallengeDeath);
  setText("LEAGUE", Lang::MSG("LEAGUE"), r.TotalLeague, r.TotalLeagueWin, r.TotalLeagueKill, r.TotalLeagueDeath);
  setText("DEFENCE", Lang::MSG("DEFENCE"), r.TotalDefence, 0, r.TotalDefenceKill, r.TotalDefenceDeath,
          r.TotalDefenceRound);
  setText("SUMMON", Lang::MSG("SUMMON"), r.TotalSummon, r.TotalSummonWin, r.TotalSummonKill, r.TotalSummonDeath);
  setText("CONQUEST", Lang::MSG("CONQUEST"), r.TotalConquest, r.TotalConquestWin, r.TotalConquestKill,
          r.TotalConquestDeath);
  setText("COMPETITION", Lang::MSG("COMPETITION"), r.TotalCompetition, r.TotalCompetitionWin, r.TotalCompetitionKill,
          r.TotalCompetitionDeath);
  GooglePlayLeaderBoardButton->setActive(!SettingManager::Instance()->settingData.googleId.empty());
  banner->SetDataByNickName(UserData::Instance()->Nickname);
}

void SmartGoggles::setText(const char* section, const std::string& title, int played, int wins, int kills, int deaths,
                           int round) const {
  const auto write = [&](const char* label, const std::string& text) {
    Sections->find(section)->findByName(label)->get<Text>()->setText(text);
  };
  const auto count = UIDefine::POINT_WITH_K;
  const bool hasRound = round != -1;
  write("Title", title);
  write("RecordTitles", format(fourLines, Lang::MSG("RECORD_JOIN"), Lang::MSG(hasRound ? "RECORD_ROUND" : "RECORD_WIN"),
                               Lang::MSG("RECORD_KILL"), Lang::MSG("RECORD_DEATH")));
  write("RecordValues",
        format(fourLines, count(played), hasRound ? std::to_string(round) : count(wins), count(kills), count(deaths)));
}

void SmartGoggles::OnClickBack() { object().get<VariableScreen>()->Done(); }

// ---- Leaderboards

void SmartGogglesLeaderboard::onCreated() {
  for (const TableRow<LeaderboardScript>& board : LeaderboardScript::GET_LIST()) {
    const GameObject row = copy(Prototype, ScrollViewContent);
    row->find("TextGroup/Title")->get<Text>()->setText(board->name);
    row->get<Button>()->clicked.add([id = board->leaderboard_id] {
      SoundManager::instance()->PlayUISound(SoundManager::button_touch);
      GooglePlayManager::Instance()->Leaderboard->ShowLeaderBoardUI(id);
    });
    row->setActive(true);
  }
}

void SmartGogglesLeaderboard::OnToggle() {
  if (std::exchange(isLock, true)) return;
  object().active() ? OnClickOff() : OnClickOn();
  after(closingTime, &SmartGogglesLeaderboard::FreeLock);
}

void SmartGogglesLeaderboard::OnClickOn() {
  object().setActive(true);
  animator->play("on");
}

void SmartGogglesLeaderboard::OnClickOff() {
  animator->play("off");
  after(closingTime, &SmartGogglesLeaderboard::Close);
}
