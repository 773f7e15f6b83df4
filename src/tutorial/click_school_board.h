// The librarian's lessons on the lobby's board. So far it lists none.
#pragma once

#include "core/base/game_object.h"
#include "core/tables/table.h"

class ClickSchoolScript;

class ClickSchoolBoard : public engine::Component {
  COMPONENT(ClickSchoolBoard, engine::Component)

  void SetMainMenu() {}
  void Close() {}
  void ShowPopupAlarm(const TableRow<ClickSchoolScript>& lesson);
};
