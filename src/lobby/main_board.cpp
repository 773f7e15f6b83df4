#include "lobby/main_board.h"

#include "lobby/not_yet.h"

REGISTER(MainBoard)

void MainBoard::GoClickSchool(int) { TellNotYetWritten(); }
