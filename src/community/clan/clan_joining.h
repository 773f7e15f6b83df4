// Joining a clan, shared by the list of clans and a clan's page.
#pragma once

#include <string>

// Called when the server has accepted the player (`isOpen`) or registered the application. Informs the player, and
// takes new members to the clan's view.
void joinResult(bool isOpen, const std::string& clanName, const std::string& master);
void welcomeToClan(const std::string& words);
