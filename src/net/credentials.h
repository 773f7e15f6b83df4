// What opens the player's accounts, and how much of it a server hears. Whoever knows the id of a device or the token of
// a sign-in can play as that player, so only the client's own servers hear these as they are: the one that it brings
// along, and those that the deployment names. Any other hears an id that is made for it: a keyed hash of what the
// server is known by. It is the same each time, and leads neither to the true one nor to what a third server hears.
//
// A server is known by its key, wherever it is reached; by its name, where an authority vouches for that; and an older
// one, to which a tunnel leads, by the tunnel's port. It is the game server which the request goes to, whoever has
// named it. A patch server that names another's game server hears nothing of what is said there; and one that names
// itself hears what is made for itself.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/files.h"

class Credentials {
 public:
  static inline std::string ownServer;  // the address of the server that the client has brought along
  // One that runs by itself, but with the accounts of this very folder, is no stranger's for as long as it runs. It
  // notes its address here.
  static engine::Path noteOfServer();

  Credentials();  // for the present game server
  explicit Credentials(const std::string& server);

  std::string device() const;
  // For a server that is known by its key: whom the device was to it while a tunnel's port was all that told it. As a
  // hash for this server alone, since others have had tunnels at that port.
  std::string formerDevice() const;
  std::string told(const std::string& secret) const;
  // Empty when nobody has played here, or whoever did wants to be asked again. The id that the client's own server
  // gives a guest is kept for that server; others know a guest by the device alone.
  std::string guestId() const;
  void setGuestId(const std::string& id) const;

  // Tells a stranger's server from all others; empty for the client's own.
  std::string strangersServer() const { return isOwn_ ? "" : server_; }
  std::string formerServer() const { return tunnel_; }  // what told it while it had no key

  // What a server of that name (see Address::server) hears of a secret with that digest.
  static std::string madeFor(const std::string& server, std::string_view sha256);

 private:
  std::string server_, tunnel_;
  bool isOwn_ = false;
};
