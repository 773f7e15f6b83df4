// What a server for other machines needs: its private key, and the command by which friends connect.
#pragma once

#include <string>

class GameServer;

namespace host {

// Returns the server's private key, which is stored with the accounts. Creates it at the first call.
std::string privateKey(GameServer& game);

// Returns instructions for the host: the commands by which friends connect, and the port to open in the router.
// `dataOption` is added to the command for this machine; empty for the default data folder.
std::string invitation(int port, const std::string& key, const std::string& dataOption);

}  // namespace host
