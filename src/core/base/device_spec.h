// Rates the device's performance, on a finer scale than the graphics classes of the settings.
#pragma once

class DeviceSpec {
 public:
  // From 0 to 8; memory counts twice.
  static int getDeviceSpecPoint();
};
