// Used by all features to check and start tutorials.
#pragma once

#include <string>
#include <vector>

#include "data/tables/tutorial_script.h"

using Tutorial = TutorialScript::SORT;

bool hasSeen(Tutorial tutorial);
// Starts a guide. `texts` replace {0} and {1} in its lines.
void guide(Tutorial tutorial, const std::vector<std::string>& texts = {});
