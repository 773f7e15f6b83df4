#include "lobby/top_panel.h"

#include <algorithm>
#include <utility>

#include "community/chat/chatting_popup_manager.h"
#include "community/ranking/smart_goggles.h"
#include "core/base/interruptions.h"
#include "core/sound/sound_manager.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/popup_message.h"
#include "core/ui/variable_screen.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "events/popup_attendance.h"
#include "lobby/alarms/popup_alarm_manager.h"
#include "lobby/time_update.h"
#include "lobby/ui_view_manager.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

REGISTER(TopPanel)

namespace {

constexpr float stampTime = 2;  // seconds
constexpr float homecomingCheck = 0.5f;
constexpr float disabledAlpha = 0.5f;

// On the day of the login, offers and events are shown before the attendance.
void showAttendance() {
  if (Date::utcNow().parts().day == UserData::Instance()->LoginDate)
    PopupAttendance::SHOW_WITH_PACKAGE_EVENT_EVENT();
  else
    PopupAttendance::SHOW();
}

void beginDay(const TimeUpdate& reply) {
  UIDataManager& lobby = *UIDataManager::Instance();
  lobby.setTodayHero(reply.t_h_id, reply.t_h_price, reply.t_h_date);
  if (!reply.a_r) lobby.setMessageCount(std::max(lobby.messageCount(), 1));  // the day's gift comes by mail
  if (TutorialManager::Instance()->getActiveTutorialID() == 0) TopPanel::execNotice = true;
}

[[maybe_unused]] const int telling = registerMoment(
    Moment::Window, [] { return TopPanel::Instance && TopPanel::Instance->isAboutToOpenDailyWindows(); });

// Whether a window can open now, so that it covers neither another view nor a tutorial.
bool isMainViewFree() { return UIViewManager::Instance()->IsMain() && mayInterrupt(Interruption::Window); }

bool isNewDay() { return TopPanel::execNotice && !UserRecord::Instance()->AttendanceReward; }

void showWhatIsReady() {
  const UserRecord& today = *UserRecord::Instance();
  PopupAlarmManager& alarms = *PopupAlarmManager::Instance();
  alarms.PushClickSchool();
  alarms.PushResearch();
  alarms.PushMission(today.DailyWorld, today.DailyWorldWin, today.DailyLeague, today.DailyLeagueWin, today.DailyDefence,
                     0, today.DailySummon, today.DailySummonWin);
  alarms.Show(1, true);
}

}  // namespace

void TopPanel::onCreated() {
  listen(UserData::OnUpdateDataEvent, &TopPanel::OnUpdateDataEvent);
  Instance = this;
  OnUpdateDataEvent(*UserData::Instance());
  ChattingPopupManager::Instance()->SetAlramPanel(object().findByName("ChattingAlarm"));
}

void TopPanel::onEnabled() {
  HttpAgent::INIT_TIME_CHECK();
  OnUpdateDataEvent(*UserData::Instance());
  if (!HttpAgent::SESSION.empty()) CheckStandardTime(false);
}

void TopPanel::OnUpdateDataEvent(UserData& userData) {
  Sync->setText(userData.GetSync());
  Name->setText(userData.Nickname);
  Gold->setText(written(userData.Gold));
  Chip->setText(written(userData.Chip));
  Ball->setText(written(userData.Ball));
  BallSuper->setText(written(userData.BallSuper));
}

void TopPanel::SetBackButtonShowAnimation() {
  if (!Instance) return;
  Instance->EtcButtons->Hide();
  Instance->BackButton->setActive(true);
  Instance->BackButtonAnimator->play("on");
}

void TopPanel::SetBackButtonHide() {
  if (!Instance) return;
  Instance->EtcButtons->ShowAnimation();
  Instance->hideStepBack();
}

void TopPanel::SetEtcAndBackButtonHide() {
  if (!Instance) return;
  Instance->EtcButtons->Hide();
  Instance->hideStepBack();
}

// The action belonged to the view that closes. It is cleared before the next view opens, which may set its own.
void TopPanel::hideStepBack() {
  BackButton->setActive(false);
  backActionForOnce = {};
}

void TopPanel::SetBackActionForOnce(std::function<void()> action) {
  if (Instance) Instance->backActionForOnce = std::move(action);
}

void TopPanel::SetEnable(bool isEnable) {
  if (!Instance) return;
  Instance->object().get<CanvasGroup>()->alpha = isEnable ? 1 : disabledAlpha;
  Instance->Mask->setActive(!isEnable);
}

void TopPanel::showGoods(bool shown) {
  if (Instance) Instance->GoodsPanel->setActive(shown);
}

// Right after the login the day hasn't arrived yet; until then, the data of the login counts as today's.
bool TopPanel::CheckStandardTime(bool notice) {
  const UserData& user = *UserData::Instance();
  if (user.ValidStandardTime()) return true;
  if (user.StandardTime == Date()) return fetchDay(), true;
  if (const Ref<UIViewManager> views = UIViewManager::Instance()) views->GoMain();
  if (notice) PopupMessage::MSG({}, "", Lang::MSG("TIME_UPDATE"));
  fetchDay();
  return false;
}

void TopPanel::fetchDay(const std::function<void()>& then) {
  TimeUpdate::Request([then](const TimeUpdate& reply) {
    if (!reply.IsSucceed()) return;
    beginDay(reply);
    if (then) then();
  });
}

void TopPanel::withCurrentDay(const std::function<void()>& way) {
  if (UserData::Instance()->ValidStandardTime() || HttpAgent::SESSION.empty()) return way();
  fetchDay(way);
}

// After a battle the lobby may open on another view.
void TopPanel::CheckNotice() {
  const bool newDay = isNewDay();
  if (newDay && !isMainViewFree()) {
    after(homecomingCheck, &TopPanel::CheckNotice);
    return;
  }
  execNotice = false;
  newDay ? showAttendance() : showWhatIsReady();
}

bool TopPanel::isAboutToOpenDailyWindows() const {
  return (isPending(&TopPanel::CheckNotice) && isNewDay()) || isPending(&TopPanel::showStamp);
}

void TopPanel::showStamp() {
  if (isMainViewFree()) return PopupAttendance::SHOW();
  after(homecomingCheck, &TopPanel::showStamp);
}

void TopPanel::ShowStampEffect() {
  StampEffect->setActive(true);
  SoundManager::instance()->PlayUISound(SoundManager::superpass_get);
  cancel(&TopPanel::stampEffectOff);
  after(stampTime, &TopPanel::stampEffectOff);
}

void TopPanel::stampEffectOff() { StampEffect->setActive(false); }

void TopPanel::OnClickBackButton() {
  if (const std::function<void()> once = std::exchange(backActionForOnce, {})) {  // the action may set the next one
    once();
  } else {
    UIViewManager::Instance()->PopView();
  }
}

void TopPanel::OnClickSmartGoggles() { SmartGoggles::SHOW(); }

void TopPanel::OnClickRelayStationButton() { UIViewManager::Instance()->PushView(View::relayStation); }

void TopPanel::OnClickChatting() { ChattingPopupManager::Instance()->OnChattingPanel(); }

void TopPanel::OnClickStampButton() {
  if (!CheckStandardTime(true)) return;
  cancel(&TopPanel::showStamp);  // otherwise the attendance would open twice
  withCurrentDay(PopupAttendance::SHOW);
}

void TopPanel::OnClickSetupButton() { findPath("/UI/PopCanvas/Setting")->get<VariableScreen>()->Show(); }
