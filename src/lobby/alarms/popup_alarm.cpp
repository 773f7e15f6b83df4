#include "lobby/alarms/popup_alarm.h"

#include <algorithm>
#include <utility>

#include "core/assets/resources.h"
#include "core/base/mathfx.h"
#include "core/sound/sound_manager.h"
#include "core/ui/fade.h"
#include "core/ui/popup_panel.h"
#include "engine/base/utf16.h"
#include "engine/draw/painter.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/painting.h"
#include "engine/ui/pointer.h"
#include "engine/ui/text.h"
#include "lobby/alarms/popup_alarm_manager.h"

using namespace engine;

REGISTER(PopupAlarm)

namespace {

constexpr std::size_t longestText = 50;
constexpr float outside = -3000;  // pixels; beyond the edge for any width

// Returns the scene's place for notices, where they cover nothing important.
Ref<Rectangle> place() {
  const GameObject kept = findObject("NoticePlace");
  return kept ? kept->rectangle() : nullptr;
}

}  // namespace

Ref<PopupAlarm> PopupAlarm::SHOW(const GameObject& parent, const std::string& title, const std::string& desc,
                                 bool IsOKButton, Action action) {
  const GameObject made = copy(Resources::Load<SceneObject>("PopupAlarm"));
  const Ref<PopupAlarm> notice = made->get<PopupAlarm>();
  notice->TitleText->setText(utf16Substring(title, 0, longestText));
  notice->DescText->setText(utf16Substring(desc, 0, longestText));
  notice->Okbutton->setInteractable(IsOKButton);
  notice->OkFunc = std::move(action);
  PopupPanel::Place(made, parent);
  made->setActive(true);
  if (const Ref<SoundManager> sound = SoundManager::instance()) sound->PlayUISound(SoundManager::notice);
  return notice;
}

Ref<PopupAlarm> PopupAlarm::SHOW_TOP_PARENT(const std::string& title, const std::string& desc, bool IsOKButton,
                                            Action action) {
  return SHOW(PopupPanel::GET_TOP_PARENT(), title, desc, IsOKButton, std::move(action));
}

void PopupAlarm::onEnabled() {
  isDone = false;
  show();
}

Sequence PopupAlarm::slideIn() {
  moveTo(outside);
  co_await seconds(0.1f);  // its width is known after the first layout
  const float start = -object().rectangle()->width();
  co_await over(ShowTime, [=, this](float share) { moveTo(Mathfx::easeOutExpo(start, 0, share)); });
  moveTo(0);
  co_await seconds(WaitTime);
  co_await slideOut();
}

Sequence PopupAlarm::slideOut() {
  const float end = -object().rectangle()->width();
  co_await over(ShowTime, [=, this](float share) { moveTo(share * end); });
  if (CountPopupAlarm <= 1) PopupAlarmManager::Instance()->ReShow(1, false);
  SetOff();
}

// After a change of scene, moves to the new scene's NoticePlace. Is always drawn behind the options.
void PopupAlarm::onFrame() {
  if (!hasPlace()) moveTo(shift);
  const GameObject options = object().parent()->find("Setting");
  if (options && options->active() && options->siblingIndex() < object().siblingIndex())
    object().setSiblingIndex(options->siblingIndex());
}

// The part of a sliding notice that has passed the left edge of its place. Only this part is drawn and takes presses,
// as the back button is beside the place.
Rect PopupAlarm::whatHasArrived() const {
  const Rect area = rectangle().area();
  const float left = std::min(-shift, area.width);
  return {area.x + left, area.y, area.width - left, area.height};
}

void PopupAlarm::prepare(Painter& painter) const {
  if (shift != 0) painter.clip(boundsOf(object(), whatHasArrived()));
}

bool PopupAlarm::letsPointerIn() const {
  return shift == 0 || boundsOf(object(), whatHasArrived()).contains(pointer().position());
}

bool PopupAlarm::hasPlace() const { return kept && kept->object().activeInTree(); }

void PopupAlarm::moveTo(float x) {
  shift = x;
  if (!hasPlace() && (kept = place())) {
    object().rectangle()->setWidth(kept->width());
    position = kept->anchoredPosition();
  }
  object().rectangle()->setAnchoredPosition(position + Vec2(x, 0));
}

void PopupAlarm::ClickOk() {
  if (std::exchange(isDone, true)) return;
  after(0.2f, &PopupAlarm::SetOff);
  if (OkFunc) OkFunc();
}

void PopupAlarm::SetOff() { PopupPanel::Remove(object()); }
