#include "lobby/alarms/below_notices.h"

#include "engine/scene/world.h"
#include "engine/ui/rectangle.h"
#include "lobby/alarms/popup_alarm.h"

using namespace engine;

REGISTER(BelowNotices)

void BelowNotices::onFrame() {
  const Ref<PopupAlarm> notice = PopupAlarm::CountPopupAlarm > 0 ? findFirst<PopupAlarm>() : nullptr;
  object().rectangle()->setShift({0, notice ? -notice->object().rectangle()->height() : 0});
}
