// What the shop and the offers both say.
#pragma once

#include <string>

std::string superPassText();  // what the pass brings, and how long the player's own lasts if that is a week or more
std::string superPassTimeLeft(bool asCountdown);  // in days until the last one
std::string withdrawalTerms();
