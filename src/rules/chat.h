// The world chat and the clan chats. How fast a player may write is limited in server/community/chat_channels.cpp.
#pragma once

namespace chat {

// Kinds of messages in the world chat. Normal: a player's message. From Review on: the game's announcements. The others
// are unused.
enum Kind : int { Normal = 0, Macro = 1, Event = 2, Review = 3, WeekReward = 4, RankUp = 5, TechUp = 6, Looting = 7 };

inline constexpr int linesKept = 100;  // for clients that join later; clients show no more than this, either

}  // namespace chat
