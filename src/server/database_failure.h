// The server's database can't be written, or not be read.
#pragma once

#include <stdexcept>

struct DatabaseFailure : std::runtime_error {
  using std::runtime_error::runtime_error;
  bool isDiskFull = false, isDamage = false;
  bool isLocked = false;  // another program is at the file
};
