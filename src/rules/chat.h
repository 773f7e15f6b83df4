// The world chat. How fast somebody may write: server/community/chat_channels.cpp.
#pragma once

namespace chat {

// All but the first are announcements of the game.
enum Kind : int { Normal = 0, Macro = 1, Event = 2, Review = 3, WeekReward = 4, RankUp = 5, TechUp = 6, Looting = 7 };

inline constexpr int linesKept = 100;  // for those who come later; no client shows more

}  // namespace chat
