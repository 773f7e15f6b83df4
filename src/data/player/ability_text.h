// How the numbers that a hero fights with are written.
#pragma once

#include <string>

// "2,154", "6.4" and "0.38": the more there is of it, the less a fraction tells.
std::string abilityNumber(float value);
