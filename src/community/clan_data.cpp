#include "community/clan_data.h"

REGISTER(ClanData)
