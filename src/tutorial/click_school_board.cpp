#include "tutorial/click_school_board.h"

#include "lobby/not_yet.h"

REGISTER(ClickSchoolBoard)

void ClickSchoolBoard::ShowPopupAlarm(const TableRow<ClickSchoolScript>&) { TellNotYetWritten(); }
