/*
 * Registers the EventBoard component; its StartBanner does nothing yet.
 */
#include "shop/events/event_board.h"

REGISTER(EventBoard)
