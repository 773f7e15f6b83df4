// What a player would stumble on in the picture that is shown, a line each.
#pragma once

#include <string>
#include <vector>

std::vector<std::string> stumblesInSight();
