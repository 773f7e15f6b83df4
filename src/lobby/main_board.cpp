#include "lobby/main_board.h"

REGISTER(MainBoard)
