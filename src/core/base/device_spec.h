// What a device is able to do, on a finer scale than the graphics classes of the settings.
#pragma once

class DeviceSpec {
 public:
  // From 0 to 8. Memory counts twice.
  static int getDeviceSpecPoint();
};
