/*
 * Only registers the component, because its one method is defined inline.
 */
#include "battle/fx/destruction_object_handler.h"

REGISTER(DestructionObjectHandler)
