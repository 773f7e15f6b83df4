// What depends on where the game is run: addresses and keys. The shipped file "deployment.json" replaces the values
// here, when there is one; a local server and tests put in their own address.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/fields.h"

struct Deployment {
  std::string patchServer;  // "https://patch.example"; without one the client brings its own server
  bool isCompanys = false;  // that one, and not a friend's whom a player has named; no setting
  // Who may receive logins, besides the patch server itself where that is on this machine.
  std::vector<std::string> gameHosts;
  std::string storePage;  // "https://store.example/app?id=spilled-ink"; without one nobody is sent there
  std::string homePage = "https://spilled-ink.example/";
  // Opens the settings file of every player: whoever changes it takes their guest accounts away.
  std::string settingsPassPhrase = "c7d20e5b";
  // What the games service calls our leaderboards and achievements, where it isn't by their own names: "league",
  // "gargoyle_slayer_3", "lesson_2000".
  std::map<std::string, std::string> gamesServiceIds;
  // What an invitation through the social network says above its text, and brings along.
  std::string invitationTitle = "Spilled Ink", invitationData = "spilled-ink";
  // Anybody may log in as anybody, by nickname: on the login screen, and at the server that the client brings.
  bool developerLogin = false;
  // The nicknames of those who may set out on a conquest. Without any, everybody may.
  std::vector<std::string> conquestPlayers;
  FIELDS(patchServer, gameHosts, storePage, homePage, settingsPassPhrase, gamesServiceIds, invitationTitle,
         invitationData, developerLogin, conquestPlayers)
};

Deployment& deployment();
