// Formats a hero's abilities for texts.
#pragma once

#include <string>

// Returns "2154.4" or "0.38": up to 6 digits, because the seventh of a sum can be a rounding error.
std::string abilityNumber(float value);
