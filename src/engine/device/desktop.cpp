#include <SDL.h>
#include <ifaddrs.h>
#include <net/if.h>

#include <algorithm>
#include <fstream>
#include <string_view>

#include "engine/base/bytes.h"
#include "engine/base/identity_file.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/device/device.h"

namespace engine {

namespace {

std::string firstLine(const char* systemFile) {
  std::string line;
  std::getline(std::ifstream(systemFile), line);
  return line;
}

int megahertz() {
  if (const auto kilohertz = parseInt(firstLine("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq")))
    return *kilohertz / 1000;
  std::ifstream processors("/proc/cpuinfo");
  for (std::string line; std::getline(processors, line);)
    if (line.starts_with("cpu MHz")) return int(parseFloat(line.substr(line.find(':') + 1)).value_or(0));
  return 0;
}

bool isId(std::string_view text) {
  return !text.empty() && std::ranges::all_of(text, [](char c) { return c > ' ' && c <= '~'; });
}

// Returns the device's id, which is created at the first start. Throws if it can't be read or saved: guests are known
// by it, so they would lose their accounts.
std::string keptId() {
  const Path path = folders().data / "device-id";
  std::string id;
  const auto take = [&id](const std::string& text) {
    id = trimmed(text.substr(0, text.find('\n')));
    return text.empty() || isId(id);
  };
  // An empty file has no id to restore. A guest is then known by the id in the settings.
  if (readIdentityFile(path, take) && !id.empty()) return id;
  id = newSecret();
  writeIdentityFile(path, id + "\n");
  return id;
}

void readLanguage(DeviceFacts& facts) {
  const std::unique_ptr<SDL_Locale[], decltype(&SDL_free)> preferred(SDL_GetPreferredLocales(), SDL_free);
  if (!preferred || !preferred[0].language) return;
  facts.language = preferred[0].language;
  facts.country = preferred[0].country ? preferred[0].country : "";
  if (facts.language != "zh") return;
  const bool traditional = facts.country == "TW" || facts.country == "HK" || facts.country == "MO";
  facts.language = traditional ? "zh-Hant" : "zh-Hans";
}

class Desktop : public Device {
 public:
  Desktop() {
    readLanguage(facts);
    facts.id = keptId();
    facts.model = firstLine("/sys/class/dmi/id/product_name");
    if (facts.model.empty()) facts.model = "PC";
    facts.platform = SDL_GetPlatform();
    facts.memory = SDL_GetSystemRAM();
    facts.graphicsMemory = facts.memory;  // pictures are drawn in main memory
    facts.processors = SDL_GetCPUCount();
    facts.megahertz = megahertz();
  }

  float battery() const override {
    int percent = -1;
    SDL_GetPowerInfo(nullptr, &percent);
    return percent < 0 ? -1 : float(percent) / 100;
  }

  Network network() const override {
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return Network::None;
    Network found = Network::None;
    for (const ifaddrs* link = all; link; link = link->ifa_next) {
      if (!(link->ifa_flags & IFF_RUNNING) || link->ifa_flags & IFF_LOOPBACK) continue;
      const bool modem = std::string_view(link->ifa_name).starts_with("ww");
      if (!modem) found = Network::Local;
      if (modem && found == Network::None) found = Network::Carrier;
    }
    freeifaddrs(all);
    return found;
  }

  void keepAwake() override { SDL_DisableScreenSaver(); }

 private:
  // Starts the system's browser. The address is passed as one argument, never as part of a command line.
  bool open(const std::string& address) override { return SDL_OpenURL(address.c_str()) == 0; }
};

}  // namespace

std::unique_ptr<Device> makeDesktop() { return std::make_unique<Desktop>(); }

}  // namespace engine
