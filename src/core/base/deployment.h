// Settings that depend on where the game is run: addresses and keys. The shipped file "deployment.json", if there is
// one, replaces the defaults. `patchServer` changes at the start if the client runs its own server or the player
// has chosen another one.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/fields.h"

struct Deployment {
  std::string patchServer;  // "https://patch.example"; if empty, the client runs its own server
  // Whether patchServer is the official one, not a server that the player has chosen. Not stored in the file.
  bool isOfficialServer = false;
  // Hosts of the official game servers, which get the player's real login data. Third-party servers get ids and hashes
  // that are made for them (net/credentials.h).
  std::vector<std::string> gameHosts;
  std::string storePage;  // "https://store.example/app?id=spilled-ink"; if empty, no link to the store is shown
  std::string homePage = "https://spilled-ink.example/";
  // Encrypts the settings file of every player. If it changes, players lose their guest accounts.
  std::string settingsPassPhrase = "c7d20e5b";
  // Ids of our leaderboards and achievements at the games service, where they differ from our names: "league",
  // "gargoyle_slayer_3", "lesson_2000".
  std::map<std::string, std::string> gamesServiceIds;
  // Title and data of an invitation through the social network.
  std::string invitationTitle = "Spilled Ink", invitationData = "spilled-ink";
  // Allows login to any account by nickname alone: on the login screen, and at the client's own server.
  bool developerLogin = false;
  // Nicknames of the players who may start a conquest; if empty, all may.
  std::vector<std::string> conquestPlayers;
  FIELDS(patchServer, gameHosts, storePage, homePage, settingsPassPhrase, gamesServiceIds, invitationTitle,
         invitationData, developerLogin, conquestPlayers)
};

Deployment& deployment();
