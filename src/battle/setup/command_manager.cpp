#include "battle/setup/command_manager.h"

REGISTER(CommandManager)
