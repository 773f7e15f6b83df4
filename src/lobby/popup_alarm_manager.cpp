#include "lobby/popup_alarm_manager.h"

REGISTER(PopupAlarmManager)
