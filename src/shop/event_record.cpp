/*
 * Registers the EventRecord component; its two own methods are empty.
 */
#include "shop/event_record.h"

REGISTER(EventRecord)
