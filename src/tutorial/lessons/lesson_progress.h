// How far the player is with a lesson, in words.
#pragma once

#include <string>

class ClickSchoolScript;

// "(3/5)", red where something lacks and green where not. Empty for a goal that isn't counted, such as a stage.
std::string progressText(const ClickSchoolScript& lesson);
