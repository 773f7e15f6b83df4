// Joining a clan, shared by the list of clans and a clan's page.
#pragma once

#include <string>

// Called when the server has accepted the player (`isOpen`) or registered the application. Informs the player, and
// takes new members to the clan's view.
void joinResult(bool isOpen, const std::string& clanName, const std::string& master);
// Updates the player's clan by what the server says; an empty name means no clan. Informs an applicant who was accepted
// or refused meanwhile.
void updateOwnClan(const std::string& clanName, const std::string& master, bool waits);
void welcomeToClan(const std::string& words);
