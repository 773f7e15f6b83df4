// What the list of clans and a clan's page both do when the player comes.
#pragma once

#include <string>

#include "engine/scene/sequence.h"

// The server has taken the player in, or else noted the wish. Tells the player; a member then goes to the clan.
void joinResult(bool isOpen, const std::string& clanName, const std::string& master);
// What the server says of the player's clan now; without one there is no name. Whom the master has let in meanwhile is
// welcomed, and who was refused hears of it.
void updateOwnClan(const std::string& clanName, const std::string& master, bool waits);
// For a player who waits for the master's answer, as soon as it may be told.
engine::Sequence askWhetherLetIn();
void welcomeToClan(const std::string& words);
