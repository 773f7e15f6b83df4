#include "net/credentials.h"

#include <openssl/hmac.h>

#include "core/base/setting_manager.h"
#include "core/ui/ui_define.h"
#include "engine/base/bytes.h"
#include "engine/base/folder_lock.h"
#include "engine/device/device.h"
#include "engine/net/address.h"
#include "engine/net/server_key.h"

using namespace engine;

Path Credentials::noteOfServer() { return folders().data / "server" / "address"; }

namespace {

// Asked each time, for another may sit at the same address as soon as the own one has ended. Under another name of this
// machine, another may sit there even now.
bool isOwnServer(const http::Address& address) {
  std::string own = Credentials::ownServer;
  if (own.empty() && FolderLock::isTaken(folders().data / "server"))
    own = readFirstLine(Credentials::noteOfServer()).value_or("");
  const std::optional<http::Address> known = http::Address::read(own);
  return known && known->isSameServer(address);
}

}  // namespace

Credentials::Credentials() : Credentials(UIDefine::GAME_SERVER_URL) {}

Credentials::Credentials(const std::string& server) {
  const std::optional<http::Address> address = http::Address::read(server);
  if (!address) return;
  const std::string key = address->scheme == "https" ? expectedKeyOf(*address) : "";
  if (!key.empty()) {
    server_ = key;
    tunnel_ = "localhost:" + address->port;  // as a rule it was the server's own
    return;
  }
  server_ = address->isThisMachine() ? address->server() : address->host;
  isOwn_ = address->isThisMachine() ? isOwnServer(*address) : UIDefine::IS_GAME_SERVER(server);
}

std::string Credentials::device() const { return told(engine::device().facts.id); }

std::string Credentials::formerDevice() const {
  if (tunnel_.empty()) return "";
  return madeFor(server_, sha256(madeFor(tunnel_, sha256(engine::device().facts.id))));
}

std::string Credentials::told(const std::string& secret) const {
  return isOwn_ || secret.empty() ? secret : madeFor(server_, sha256(secret));
}

std::string Credentials::guestId() const {
  const SettingManager::SettingData& settings = SettingManager::Instance()->settingData;
  if (isOwn_) return settings.GuestID;
  return settings.id.empty() ? "" : device();
}

void Credentials::setGuestId(const std::string& id) const {
  SettingManager::SettingData& settings = SettingManager::Instance()->settingData;
  if (isOwn_)
    settings.GuestID = id;
  else if (id.empty())
    settings.id.clear();
}

std::string Credentials::madeFor(const std::string& server, std::string_view sha256) {
  unsigned char code[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  const auto* const text = reinterpret_cast<const unsigned char*>(server.data());
  if (!HMAC(EVP_sha256(), sha256.data(), int(sha256.size()), text, server.size(), code, &size))
    throw std::runtime_error("no keyed hash");
  return toLowerHex({reinterpret_cast<const char*>(code), size});
}
