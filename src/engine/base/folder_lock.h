// Locks a folder against other processes that use FolderLock, until the lock is destroyed or the process ends.
#pragma once

#include "engine/base/files.h"

namespace engine {

class FolderLock {
 public:
  // Creates the folder if it is missing. Throws, with a message for the player, if it can't be written or is locked by
  // another process.
  explicit FolderLock(const Path& folder, const std::string& adviceIfTaken = nameAnother);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;

 private:
  static constexpr const char* nameAnother = "Another one can be named with --data.";

  int handle_ = -1;
};

}  // namespace engine
