// Describes the player's progress in a lesson.
#pragma once

#include <string>

class ClickSchoolScript;

// Returns e.g. "(3/5)", with the 3 in green if the goal is reached, otherwise in red. Several ranks follow one another.
// For required heroes, returns their names; for goals that aren't counted, such as a stage, an empty text.
std::string progressText(const ClickSchoolScript& lesson);
