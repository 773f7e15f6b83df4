// The groups of lessons. ClickSchoolScript offers them as its SORT.
#pragma once

enum class LessonGroup { NONE = 0, LEARNING = 1, VICTORY = 2, COLLECT = 3, STATISTICS = 4 };

inline constexpr int firstLesson = 1;  // collecting its reward starts the lessons
