#include "net/credentials.h"

#include "core/base/setting_manager.h"
#include "core/ui/ui_define.h"
#include "engine/base/bytes.h"
#include "engine/device/device.h"
#include "engine/net/address.h"
#include "engine/net/server_key.h"
#include "net/known_servers.h"

using namespace engine;

Credentials::Credentials() : Credentials(UIDefine::GAME_SERVER_URL) {}

Credentials::Credentials(const std::string& server) : address_(server) {
  const std::optional<http::Address> address = http::Address::read(server), own = http::Address::read(ownServer);
  if (!address || (own && own->isSameServer(*address))) return;
  const std::string key = expectedKeyOf(*address);
  if (!key.empty())
    thirdParty_ = known_servers::isOwn(key) ? "" : key;
  else if (address->isThisMachine())
    thirdParty_ = address->server();
  else if (!UIDefine::IS_GAME_SERVER(server))
    thirdParty_ = known_servers::webNameOf(*address);
}

std::string Credentials::device() const {
  return thirdParty_.empty() ? engine::device().facts.id : known_servers::idAt(address_);
}

std::string Credentials::hashFor(const std::string& secret) const {
  return thirdParty_.empty() || secret.empty() ? secret : toHex(sha256(device() + secret));
}

std::string Credentials::guestId() const {
  const SettingManager::SettingData& settings = SettingManager::Instance()->settingData;
  if (thirdParty_.empty()) return settings.GuestID;
  return settings.id.empty() ? "" : device();
}

void Credentials::setGuestId(const std::string& id) const {
  SettingManager::SettingData& settings = SettingManager::Instance()->settingData;
  if (thirdParty_.empty())
    settings.GuestID = id;
  else if (id.empty())
    settings.id.clear();
}
