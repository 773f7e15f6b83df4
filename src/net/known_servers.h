// The servers that players run for each other, as a player names them, and the keys by which the client knows them.
#pragma once

#include <string>

namespace known_servers {

// The address of what somebody has typed: "192.168.1.5:9000/KEY", as a server prints it, or without the key, or with
// "https://" before it. Whoever answers there must hold that key from now on; without one, the key that this device
// remembers. Throws std::invalid_argument, with a sentence for the player, when that is no address.
std::string enter(std::string typed);

// Takes that key for the server's.
void trust(const std::string& address, const std::string& key);
// So that later starts go by it, too.
void remember(const std::string& address);

// The random id by which that server knows this device. It is made at the first use, and the same wherever a server
// with that key is reached.
std::string idAt(const std::string& address);
// Whether the key is that of the server whose accounts are in this data folder.
bool isOwn(const std::string& key);
void rememberOwn(const std::string& key);

}  // namespace known_servers
