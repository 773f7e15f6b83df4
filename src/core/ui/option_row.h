// The row of a switch in the options.
#pragma once

#include <string>

#include "core/base/game_object.h"

// A copy of the list's hidden first child, with that text.
GameObject addOptionRow(const GameObject& list, const std::string& name, const std::string& textKey);
