// What a server learns of this device and its player. Anyone who knows a device's id or a sign-in's token can play as
// that player, so only the client's own server, and those that the deployment names, get them as they are. Each
// third-party server has an id of its own for the device (net/known_servers.h), and a hash in the place of a token.
#pragma once

#include <string>

class Credentials {
 public:
  static inline std::string ownServer;  // the address of the server that runs in this program

  Credentials();  // for the current game server
  explicit Credentials(const std::string& server);

  std::string device() const;
  std::string hashFor(const std::string& secret) const;
  // Returns the id with which a guest logs in; empty if the player must choose the kind of account first. Third-party
  // servers know a guest by the device's id; for all others, the settings contain an id.
  std::string guestId() const;
  void setGuestId(const std::string& id) const;

  // The key of a third-party server, or its name if it has a certificate; empty for all other servers.
  std::string thirdPartyServer() const { return thirdParty_; }

 private:
  std::string address_, thirdParty_;
};
