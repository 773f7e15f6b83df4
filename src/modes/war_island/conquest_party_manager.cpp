#include "modes/war_island/conquest_party_manager.h"

REGISTER(ConquestPartyManager)
