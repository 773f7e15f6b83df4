// How a line of talk is framed. TalkEvent offers it as its DESCRIPTION_TYPE.
#pragma once

enum class TalkFrame { NONE = 0, GENERAL = 1, USER = 2, SYSTEM = 3 };
