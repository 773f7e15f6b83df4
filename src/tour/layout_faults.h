// The layout faults in the current picture, a line each, without those that the game intends.
#pragma once

#include <string>
#include <vector>

std::vector<std::string> layoutFaults();
