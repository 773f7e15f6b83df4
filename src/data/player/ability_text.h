// Formats a hero's abilities for texts.
#pragma once

#include <string>

// Returns "2,154", "6.4" or "0.38": the larger the number, the fewer decimals.
std::string abilityNumber(float value);
