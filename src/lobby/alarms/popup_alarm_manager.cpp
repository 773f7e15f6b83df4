#include "lobby/alarms/popup_alarm_manager.h"

#include "app/game_master.h"
#include "core/base/file_in_output.h"
#include "core/base/interruptions.h"
#include "core/tables/lang.h"
#include "data/player/account_events.h"
#include "data/player/feats.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/records/record_data.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/world_mission.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/data/json.h"
#include "engine/scene/clock.h"
#include "lobby/alarms/popup_alarm.h"
#include "lobby/ui_view_manager.h"
#include "research/research_script.h"
#include "tutorial/click_school_script.h"

using namespace engine;

REGISTER(PopupAlarmManager)

namespace {

[[maybe_unused]] const int listening = AccountEvents::overclockFailed.add([] {
  PopupAlarmManager::Instance()->PushClickSchool();  // one lesson requires failed overclocks
  PopupAlarmManager::Instance()->Show(0, true);
});

constexpr const char* fileOfAllAccounts = "Alarm.json";  // file of earlier versions, shared by all accounts
constexpr int tutorialResearch = 1;                      // id of the goal without a notice, as the tutorial leads to it
constexpr float jumpDelay = 0.5f;                        // seconds before the view changes; the notice closes first

struct Notice {
  std::string title, text;
  std::function<void(GameMaster&)> go;
};

// Makes a notice from the texts "ALARM_..._COMPLETE_TITLE" and "ALARM_..._COMPLETE_DESC".
template <class... Names>
Notice completed(const std::string& what, std::function<void(GameMaster&)> go, const Names&... names) {
  const std::string key = "ALARM_" + what + "_COMPLETE_";
  return {format(Lang::MSG(key + "TITLE"), names...), Lang::MSG(key + "DESC"), std::move(go)};
}

Notice rankingReward(const std::string& key, std::function<void(GameMaster&)> go) {
  return {Lang::MSG(key), Lang::MSG(key + "_NOTICE_MESSAGE"), std::move(go)};
}

std::string nameOf(ResearchScript::KIND kind) {
  static constexpr const char* keys[] = {"MOD", "ITEM", "HERO", "SKIN", "BANNER"};
  return Lang::MSG(std::size_t(kind) < std::size(keys) ? keys[kind] : "Etc");
}

bool isTaken(const MissionScript& mission) {
  const UserRecord& record = *UserRecord::Instance();
  for (int slot = 0; slot < UserRecord::MISSION_MAX; ++slot)
    if (record.GetMission(slot).get() == &mission) return record.IsCompletedMission(slot);
  return false;
}

// Returns nullopt if the tables don't know the id, or if the reward was claimed or became unavailable while the notice
// waited.
std::optional<Notice> noticeOf(const PopupAlarmManager::ShowData& data) {
  const int id = data.data1;
  switch (data.kind) {
    case PopupAlarmManager::STAGE:
      if (const auto stage = StageDataScript::GET(id))
        return completed("STAGE", [](GameMaster& game) { game.ToMessage(jumpDelay); }, stage->Name, data.data2);
      break;
    case PopupAlarmManager::MISSION:
      if (const auto mission = MissionScript::GET(id); mission && !isTaken(*mission))
        return completed("MISSION", [](GameMaster& game) { game.ToMission(jumpDelay); }, mission->GetTitle());
      break;
    case PopupAlarmManager::RESEARCH:
      if (const auto goal = ResearchScript::GET(id); goal && goal->isMeetCondition())
        return completed(
            "RESEARCH", [kind = goal->Kind](GameMaster& game) { game.ToResearch(kind); }, nameOf(goal->Kind),
            goal->Name);
      break;
    case PopupAlarmManager::WORLD_MISSION:
      return completed("WORLD_MISSION", &GameMaster::SceneToStageViewForPopupAlarm,
                       WorldMissionScript::nameOf(WorldMissionScript::Npc(id)));
    case PopupAlarmManager::CLICK_SCHOOL:
      if (const auto lesson = ClickSchoolScript::GET(id); lesson && !UserRecord::Instance()->IsAlreadyRewardSchool(id))
        return completed("CLICK_SCHOOL", [id](GameMaster& game) { game.SceneToClickSchoolView(id); }, lesson->name);
      break;
    case PopupAlarmManager::WEEKLY_REWARD:
      if (UserData::Instance()->weekly_reward)
        return rankingReward("WEEKLY_REWARD", &GameMaster::SceneToWeeklyRewardView);
      break;
    case PopupAlarmManager::MONTHLY_REWARD:
      if (UserData::Instance()->monthly_reward)
        return rankingReward("MONTHLY_REWARD", &GameMaster::SceneToMonthlyRewardView);
      break;
  }
  return {};
}

void follow(const Notice& notice) {
  GameMaster& game = *GameMaster::Instance();
  if (!game.IsClickAble()) return;
  game.LastClickTime = gameClock().realTime;
  notice.go(game);
}

int keyOf(Date date, const char* form) { return parseInt(toText(date, form)).value_or(0); }

Date comingSunday() {
  constexpr int day = 24 * 60 * 60, firstSunday = 3;  // 4 January 1970 was a Sunday
  const Date now = Date::utcNow();
  const int sinceSunday = int(now.toUnix() / day - firstSunday) % 7;
  return now + fromSeconds((7 - sinceSunday) % 7 * day);
}

}  // namespace

void PopupAlarmManager::onCreated() {
  using enum FileInOutput::Found;
  fileName = format("Alarm{0}.json", RecordData::getUserCode());
  const bool isTakenOver = FileInOutput::readRecord(fileName, alarmData) == Nothing &&
                           FileInOutput::readRecord(fileOfAllAccounts, alarmData) == Record;
  Save();
  const bool isSaved = fileExists(FileInOutput::pathForDocumentsFile(fileName));
  if (std::error_code ignored; isTakenOver && isSaved)
    std::filesystem::remove(FileInOutput::pathForDocumentsFile(fileOfAllAccounts), ignored);
}

void PopupAlarmManager::Save() const {
  guarded("saving " + fileName, [this] { FileInOutput::writeStringToFile(toJson(alarmData), fileName); });
}

PopupAlarmManager::List PopupAlarmManager::listOf(KIND kind) {
  switch (kind) {
    case MISSION: return &AlarmData::missionList;
    case RESEARCH: return &AlarmData::researchList;
    case CLICK_SCHOOL: return &AlarmData::clickSchoolList;
    case WEEKLY_REWARD: return &AlarmData::weeklyRewardList;
    case MONTHLY_REWARD: return &AlarmData::monthlyRewardList;
    default: return nullptr;
  }
}

bool PopupAlarmManager::IsComplete(KIND kind, int id) const {
  return listOf(kind) && std::ranges::count(alarmData.*listOf(kind), id) > 0;
}

void PopupAlarmManager::SetComplete(KIND kind, int id) {
  if (const List list = listOf(kind)) (alarmData.*list).push_back(id);
}

void PopupAlarmManager::UpdateMissionTime(double std_time) {
  if (std::exchange(alarmData.RecodeMissionTime, std_time) == std_time) return;
  alarmData.missionList.clear();
  if (NowShowData && NowShowData->kind == MISSION) NowShowData.reset();
}

void PopupAlarmManager::pushOnce(KIND kind, int id, int data1) {
  if (IsComplete(kind, id)) return;
  SetComplete(kind, id);
  NowShowData = {kind, data1};
}

void PopupAlarmManager::PushWorldMission(int npc) {
  if (npc != WorldMissionScript::NONE) NowShowData = {WORLD_MISSION, npc};
}

// Missions for defence rounds cause no notice: the client can't follow their progress, so it offers no reward for them
// either.
void PopupAlarmManager::PushMission(int world, int world_win, int league, int league_win, int defence, int, int summon,
                                    int summon_win) {
  Feats today;
  today.ball = UserData::Instance()->Ball;
  today.DailyWorld = world;
  today.DailyWorldWin = world_win;
  today.DailyLeague = league;
  today.DailyLeagueWin = league_win;
  today.DailyDefence = defence;
  today.DailySummon = summon;
  today.DailySummonWin = summon_win;
  const UserRecord& record = *UserRecord::Instance();
  for (int slot = 0; slot < UserRecord::MISSION_MAX; ++slot) {
    const TableRow<MissionScript> mission = record.GetMission(slot);
    if (mission && !record.IsCompletedMission(slot) && mission->progress(today).isReached())
      pushOnce(MISSION, mission->ID, mission->ID);
  }
}

void PopupAlarmManager::PushResearch() {
  for (const TableRow<ResearchScript>& goal : ResearchScript::GET_LIST())
    if (goal->ID != tutorialResearch && !UserRecord::Instance()->IsCompleteResearch(goal->ID) &&
        goal->isMeetCondition())
      pushOnce(RESEARCH, goal->ID, goal->ID);
}

void PopupAlarmManager::PushClickSchool() {
  for (const TableRow<ClickSchoolScript>& lesson : ClickSchoolScript::GetIDList())
    if (!UserRecord::Instance()->IsAlreadyRewardSchool(lesson->id) && !lesson->IsGuideTutorialType() &&
        lesson->IsOpen() && lesson->IsComplete())
      pushOnce(CLICK_SCHOOL, lesson->id, lesson->id);
}

void PopupAlarmManager::PushWeeklyReward() { pushOnce(WEEKLY_REWARD, keyOf(comingSunday(), "yyMMdd"), 0); }

void PopupAlarmManager::PushMonthlyReward() { pushOnce(MONTHLY_REWARD, keyOf(Date::utcNow(), "yyMM"), 0); }

void PopupAlarmManager::Show(float, bool IsCheckPopupCount) {
  const GameMaster& game = *GameMaster::Instance();
  if (!NowShowData || !mayInterrupt(Interruption::Notice)) return;
  if (IsCheckPopupCount && PopupAlarm::CountPopupAlarm > 0) return;
  if (const std::optional<Notice> notice = noticeOf(*std::exchange(NowShowData, std::nullopt))) {
    const bool mayLeave = game.LoadedScene != GameMaster::WARISLAND_DEFENCE;
    PopupAlarm::SHOW({}, notice->title, notice->text, mayLeave, [notice] { follow(*notice); })
        ->Okbutton->object()
        .get<Text>()
        ->setText(Lang::MSG("MISSION_SHORTCUT"));
  }
  Save();
}

void PopupAlarmManager::ReShow(float, bool IsCheckPopupCount) {
  const GameMaster::SceneType scene = GameMaster::Instance()->LoadedScene;
  const Ref<UIViewManager> views = UIViewManager::Instance();
  const bool inShop = scene == GameMaster::UIFLOW && views && views->NowView() == View::relayStation;
  if (!inShop && scene != GameMaster::WARISLAND_DEFENCE) Show(0, IsCheckPopupCount);
}

void noteLessonsAndResearch() {
  PopupAlarmManager::Instance()->PushClickSchool();
  PopupAlarmManager::Instance()->PushResearch();
}

void showNotice(float delay) { PopupAlarmManager::Instance()->Show(delay, true); }

void announceLessons() {
  PopupAlarmManager::Instance()->PushClickSchool();
  showNotice();
}
