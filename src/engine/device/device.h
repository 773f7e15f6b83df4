// The device that the program runs on: what is known of it, and what it can be asked to do.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

struct DeviceFacts {
  std::string language = "en";  // also "zh-Hans" and "zh-Hant"
  std::string country = "US";
  std::string id;  // the same at every start
  std::string model, platform;
  int memory = 0, graphicsMemory = 0;  // in MB
  int processors = 1;
  int megahertz = 0;  // 0 when unknown
};

enum class Network { None, Carrier, Local };

// As it stands here, a device that knows and does next to nothing; real ones and those of tests derive from it.
class Device {
 public:
  virtual ~Device() = default;

  DeviceFacts facts;
  virtual float battery() const { return -1; }  // 0 to 1; -1 when unknown or without one
  virtual Network network() const { return Network::None; }

  virtual void keepAwake() {}
  // Takes nothing but the address of a web page; returns whether it was handed on.
  bool openAddress(const std::string& address);
  virtual bool hasGallery() const { return false; }
  // The path of the picture that the player picked; empty when none, as always where there is no gallery.
  virtual void pickImage(std::function<void(const std::string& path)> picked) { picked(""); }

  // By the names that phones give them. Elsewhere a program may do what its user may.
  using Permissions = std::vector<std::string>;
  virtual Permissions missingPermissions(const Permissions& wanted) const;
  virtual void requestPermissions(const Permissions& wanted,
                                  std::function<void(const Permissions& granted, const Permissions& refused)> done);

 private:
  virtual bool open(const std::string& address);
};

std::unique_ptr<Device> makeDesktop();

// The desktop unless another was set. Made at first use, when the folders must be known: its id is kept there.
Device& device();
void setDevice(std::unique_ptr<Device> device);

}  // namespace engine
