// What every feature asks of the tutorials.
#pragma once

#include <string>
#include <vector>

#include "data/tables/tutorial_script.h"

using Tutorial = TutorialScript::SORT;

bool hasSeen(Tutorial tutorial);
// The texts fill the places {0}, {1} in its lines.
void guide(Tutorial tutorial, const std::vector<std::string>& texts = {});
