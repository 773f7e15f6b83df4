#include "tutorial/tutorial_requests.h"

#include "app/game_end.h"
#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "data/player/add_resource_data.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "engine/app/app.h"
#include "events/popup_attendance.h"
#include "lobby/alarms/popup_alarm_manager.h"
#include "services/firebase_manager.h"
#include "services/google_play_manager.h"
#include "tutorial/click_school_script.h"
#include "tutorial/tutorial_manager.h"

namespace {

bool isLastOfFirstLogin(int step) { return step != 0 && step == TutorialScript::LAST_TUTORIAL_ID(); }

bool hasNextStep(int id) {
  const TableRow<TutorialScript> step = TutorialScript::GET(id);
  return step && step->next_Id != 0;
}

// Ends the tutorial of the first login. Its last step is only reported, never shown.
void endFirstLogin() {
  TutorialManager::Instance()->close(true);
  FirebaseManager::Instance()->Analytics->SendTutorial(true);
  TutorialManager::Instance()->EndTutorialLogin();
  PopupAttendance::SHOW_WITH_PACKAGE_EVENT_EVENT();
  TutorialPlay::Request(TutorialScript::LAST_TUTORIAL_ID());
}

void tellFailure(std::function<void()> okAction) {
  PopupMessage::MSG_TOP_PARENT("", Lang::MSG("NetworkError"), true, std::move(okAction));
}

}  // namespace

void TutorialPlay::Request(int step, int hero, const Callback& callback) {
  Form form{{"play_id", step}};
  if (hero != 0) form.fields.emplace_back("select", std::to_string(hero));
  TutorialPlay record;
  record.requestId = step;
  record.requestSelectHeroId = hero;
  record.callbackFunc = callback;
  Post(form, {}, record);
}

void TutorialPlay::Succeed() {
  if (requestSelectHeroId > 0) UserRecord::Instance()->UpdateGetHeroID(requestSelectHeroId);
  if (callbackFunc) callbackFunc(*this);

  TutorialManager& tutorial = *TutorialManager::Instance();
  if (isLastOfFirstLogin(play_id)) {
    if (requestId != play_id) endFirstLogin();  // avoids endless reports if the server repeats the step
  } else if (play_id != 0) {
    if (!tutorial.isPause) tutorial.goTutorialIndex(play_id);
  } else if (tutorial.IsEventTutorialPlaying()) {
    tutorial.EndTutorial(requestId);
    if (hasNextStep(requestId)) tutorial.close(false);  // after the tutorial's last step the overlay has already closed
  } else {
    tutorial.close(false);
  }
  UserData::Instance()->UpdateSuperPassTime(r_super_pass);
}

void TutorialPlay::Failed() { tellFailure(GameEnd::DestorySingletonAndGameStart); }

void TutorialSkip::Request(int step) {
  TutorialSkip record;
  record.last_id = step;
  Post({{"play_id", step}}, {}, record);
}

void TutorialSkip::Succeed() {
  TutorialManager& tutorial = *TutorialManager::Instance();
  // If the server has refused the step's battle, the tutorial is still paused, and the next step is already pending.
  const bool wasPaused = std::exchange(tutorial.isPause, false);
  tutorial.SetActiveTutorialID(wasPaused ? TutorialScript::GET(last_id)->next_Id : last_id, play_id);
  if (isLastOfFirstLogin(play_id)) return endFirstLogin();
  if (play_id == 0) {
    tutorial.close(false);
    if (tutorial.IsEventTutorialPlaying()) tutorial.EndTutorial(last_id);
    return;
  }
  tutorial.isPlay = false;
  tutorial.goTutorialIndex(play_id);
}

void TutorialSkip::Failed() { tellFailure(engine::quit); }

AddResourceData ClickSchoolReward::rewardOf(const ClickSchoolScript& lesson) {
  AddResourceData reward;
  reward.AddGold(lesson.rewardGold).AddChip(lesson.rewardChip);
  return reward.AddBall(lesson.rewardBall).AddBallSuper(lesson.rewardBallSuper);
}

void ClickSchoolReward::Succeed() {
  const TableRow<ClickSchoolScript> lesson = ClickSchoolScript::GET(click_school_id);
  expect(bool(lesson), "no such lesson");
  UserData::Instance()->IncResouce(RecordTypes::Place::ClickSchool, rewardOf(*lesson), std::to_string(click_school_id));
  UserRecord::Instance()->AddRewardSchoolID(click_school_id);
  GooglePlayManager::Instance()->Achievement->ReportAchievement(click_school_id);
  announceLessons();
}
