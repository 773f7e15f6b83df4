#include "net/log_in_handler.h"

REGISTER(LogInHandler)
