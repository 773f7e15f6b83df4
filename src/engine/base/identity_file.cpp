/*
 * Wraps the reading and writing of identity files so that filesystem errors become runtime errors
 * whose text the player can act on. A file that exists but can't be read or used is left as it is.
 */
#include "engine/base/identity_file.h"

#include <stdexcept>

namespace engine {

namespace {

// The lines are short enough for a message box, which doesn't wrap them.
[[noreturn]] void refuse(const Path& path, const std::string& problem) {
  throw std::runtime_error(
      "The file " + path.string() + " can't be used: " + problem +
      ".\nIt tells servers who you are, so the game doesn't replace it.\n" +
      "Please restore it, or your right to read it. If you delete it, you may have to begin anew.");
}

}  // namespace

std::optional<std::string> readIdentityFile(const Path& path,
                                            const std::function<bool(const std::string& text)>& isUsable) {
  std::optional<std::string> text;
  try {
    // Only errors of the filesystem are translated here; other exceptions pass through unchanged.
    text = readText(path);
  } catch (const std::filesystem::filesystem_error& failure) {
    refuse(path, failure.code().message());
  }
  // A missing file skips the check and returns nullopt, so a caller can tell "none yet" from
  // "damaged", which throws.
  if (text && !isUsable(*text)) refuse(path, "it is damaged");
  return text;
}

void writeIdentityFile(const Path& path, const std::string& text) {
  try {
    writeFile(path, text);
  } catch (const std::filesystem::filesystem_error& problem) {
    throw std::runtime_error("Nothing can be saved in the folder " + path.parent_path().string() + " (" +
                             problem.code().message() + "),\nso a game that begins now would be lost.");
  }
}

}  // namespace engine
