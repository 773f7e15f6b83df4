// The lobby's main view. So far only how to ask it for something.
#pragma once

#include <string>

class MainViews {
 public:
  static std::string BuildInitData(bool onGoggle, const std::string& view, int data);
};
