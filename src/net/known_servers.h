// The servers of other players that this device knows: their keys, and the ids by which they know the device. The file
// known_servers.json in the data folder keeps both.
#pragma once

#include <string>

namespace engine::http {
struct Address;
}

namespace known_servers {

// Returns the URL for "192.168.1.5:9000/KEY", as a server prints it, or for "https://game.example". Connections to that
// server expect the key from then on. An address without a key takes the one that is kept for it. Throws
// std::invalid_argument, with a sentence for the player, if the address can't be used.
std::string enter(std::string typed);

// Keeps the server's key for later starts.
void remember(const std::string& url);
// Returns the address of the third-party server that was remembered last, as for `enter`; empty if there is none.
std::string last();

// Returns the random id by which that server knows this device. It is created at the first use, and stays the same if
// the server moves, as it belongs to the server's key; for a server with a certificate, to its web address. Throws,
// with a message for the player, if a new id can't be saved.
std::string idAt(const std::string& url);
// Returns the name under which the player's files for a server with a certificate are stored.
std::string webNameOf(const engine::http::Address& server);
// Whether the server with this key knows this device by the device's own id, because its accounts are in this data
// folder, or were there before the server moved.
bool isOwn(const std::string& key);
void rememberOwn(const std::string& key, int port);
std::string ownAddress();  // address of that server for clients on this machine, as for `enter`

}  // namespace known_servers
