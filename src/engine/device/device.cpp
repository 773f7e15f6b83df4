#include "engine/device/device.h"

#include <string_view>

#include "engine/base/log.h"

namespace engine {

namespace {

std::unique_ptr<Device> present;

// Addresses come from servers and texts, so nothing else that the system could open (files, programs) is allowed.
bool isWebAddress(std::string_view address) {
  constexpr std::string_view allowed =
      "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~:/?#[]@!$&'()*+,;=%";
  return (address.starts_with("https://") || address.starts_with("http://")) &&
         address.find_first_not_of(allowed) == address.npos;
}

}  // namespace

bool Device::openAddress(const std::string& address) {
  if (isWebAddress(address)) return open(address);
  logWarning("not a web address: " + address);
  return false;
}

Device::Permissions Device::missingPermissions(const Permissions&) const { return {}; }

void Device::requestPermissions(const Permissions& wanted,
                                std::function<void(const Permissions&, const Permissions&)> done) {
  done(wanted, {});
}

bool Device::open(const std::string&) { return false; }

Device& device() {
  if (!present) present = makeDesktop();
  return *present;
}

void setDevice(std::unique_ptr<Device> device) { present = std::move(device); }

}  // namespace engine
