// How the numbers that a hero fights with are written.
#pragma once

#include <string>

// "2154" and "6.4": where there is much of it, a fraction tells nothing.
std::string abilityNumber(float value);
