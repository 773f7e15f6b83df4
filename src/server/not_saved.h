// The server's disk refuses, or can't be read.
#pragma once

#include <stdexcept>

struct NotSaved : std::runtime_error {
  using std::runtime_error::runtime_error;
  bool isDiskFull = false, isDamage = false;
  bool isLocked = false;  // another program is at the file
};
