// The device that the program runs on: what is known of it, and what it can be asked to do.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

struct DeviceFacts {
  std::string language = "en";  // language code; Chinese is "zh-Hans" or "zh-Hant"
  std::string country = "US";
  std::string id;  // the same at every start
  std::string model, platform;
  int memory = 0, graphicsMemory = 0;  // in MB
  int processors = 1;
  int megahertz = 0;  // 0 when unknown
};

enum class Network { None, Carrier, Local };

// This base class is a stub that does next to nothing; the desktop and the devices of tests derive from it.
class Device {
 public:
  virtual ~Device() = default;

  DeviceFacts facts;
  virtual float battery() const { return -1; }  // 0 to 1; -1 when unknown or without one
  virtual Network network() const { return Network::None; }

  virtual void keepAwake() {}
  // Opens the address of a web page, and nothing else; returns whether the system has accepted it.
  bool openAddress(const std::string& address);
  virtual bool hasGallery() const { return false; }
  // Passes the path of the picture that the player has picked; empty if there is none, as always without a gallery.
  virtual void pickImage(std::function<void(const std::string& path)> picked) { picked(""); }

  // Permissions by their names on phones. On other devices a program needs none.
  using Permissions = std::vector<std::string>;
  virtual Permissions missingPermissions(const Permissions& wanted) const;
  virtual void requestPermissions(const Permissions& wanted,
                                  std::function<void(const Permissions& granted, const Permissions& refused)> done);

 private:
  virtual bool open(const std::string& address);
};

std::unique_ptr<Device> makeDesktop();

// Returns the desktop, unless another device was set. It is created on first use; the data folder must be known by
// then, because the id is stored there.
Device& device();
void setDevice(std::unique_ptr<Device> device);

}  // namespace engine
