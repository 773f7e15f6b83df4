/*
 * Holds an exclusive flock on an open handle of the folder; closing the handle releases it.
 */
#include "engine/base/folder_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <stdexcept>

namespace engine {

FolderLock::FolderLock(const Path& folder, const std::string& adviceIfTaken) {
  const std::string name = "The folder " + folder.string();
  std::error_code toldBelow;
  // An error is dropped here because the checks below then throw with a message for the player.
  std::filesystem::create_directories(folder, toldBelow);
  if (access(folder.c_str(), W_OK) == 0) handle_ = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (handle_ < 0) throw std::runtime_error(name + " can't be written, so nothing could be saved.\n" + nameAnother);
  // File systems without locks are accepted.
  if (flock(handle_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
  // The destructor doesn't run when the constructor throws, so the handle is closed here.
  close(handle_);
  throw std::runtime_error(name + " is in use: the game is running already.\n" + adviceIfTaken);
}

FolderLock::~FolderLock() { close(handle_); }

}  // namespace engine
