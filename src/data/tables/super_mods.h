// Returns how many super mods a hero can carry.
#pragma once

#include "data/tables/mod_script.h"

constexpr int mostSuperMods(int tech) { return tech >= ModScript::techForSecondSuper ? 2 : 1; }
