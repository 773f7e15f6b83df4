// Texts that the shop and the offers share.
#pragma once

#include <string>

std::string superPassText();  // what the pass contains, and the time left of the player's own if that is a week or more
std::string superPassTimeLeft(bool asCountdown);  // in days, except on the last one
std::string withdrawalTerms();
