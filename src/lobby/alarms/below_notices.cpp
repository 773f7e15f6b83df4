// Moves announcements by other players below a notice while one is shown in a battle.
#include "core/base/game_object.h"
#include "engine/scene/world.h"
#include "engine/ui/rectangle.h"
#include "lobby/alarms/popup_alarm.h"

using namespace engine;

namespace {

class BelowNotices : public Component {
  LOCAL_COMPONENT(BelowNotices, Component)

  void onFrame() override {
    const Ref<PopupAlarm> notice = PopupAlarm::CountPopupAlarm > 0 ? findFirst<PopupAlarm>() : nullptr;
    object().rectangle()->setShift({0, notice ? -notice->object().rectangle()->height() : 0});
  }
};

}  // namespace
