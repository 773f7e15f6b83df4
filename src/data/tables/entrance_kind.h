// How a monster enters the battle. MobAppearDirection offers it as its DIRECTION_KIND.
#pragma once

enum class EntranceKind { NONE = 0, MOVE = 1, FALL = 2, PARABOLIC = 3, FENCE = 4, VINE = 5, MOB_ITEM = 6 };
