// What a server needs that lets other machines in: a key by which friends know it, and the command that they type.
#pragma once

#include <string>

class GameServer;

namespace host {

// Kept with the accounts, and made at the first call.
std::string privateKey(GameServer& game);

// Returns what the host reads: the commands by which friends connect, and what the router must let through.
std::string invitation(int port, const std::string& key);

}  // namespace host
