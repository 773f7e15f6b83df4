// Frames for lines of a dialogue. TalkEvent offers this type as its DESCRIPTION_TYPE.
#pragma once

enum class TalkFrame { NONE = 0, GENERAL = 1, USER = 2, SYSTEM = 3 };
