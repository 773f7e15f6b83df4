// Describes the player's progress in a lesson.
#pragma once

#include <string>

class ClickSchoolScript;

// "(3/5)", red if the goal isn't reached, or else green. Empty for goals that aren't counted, such as a stage.
std::string progressText(const ClickSchoolScript& lesson);
