// Rows of the options screens.
#pragma once

#include <string>

#include "core/base/game_object.h"

// Adds a copy of the list's hidden first child, labelled with the text of that key.
GameObject addOptionRow(const GameObject& list, const std::string& name, const std::string& textKey);
