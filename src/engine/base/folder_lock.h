// Keeps other programs that ask the same way out of a folder, for as long as this lives or its program does.
#pragma once

#include "engine/base/files.h"

namespace engine {

class FolderLock {
 public:
  // Makes the folder when it is missing. Throws, with a sentence for the player, when it can't be written or another
  // has it.
  explicit FolderLock(const Path& folder);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;

  static bool isTaken(const Path& folder);  // by whomever

 private:
  int handle_ = -1;
};

}  // namespace engine
