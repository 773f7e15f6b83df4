#include "engine/base/identity_file.h"

#include <stdexcept>

namespace engine {

std::optional<std::string> readIdentityFile(const Path& path,
                                            const std::function<std::string(const std::string& text)>& problemIn) {
  std::optional<std::string> text;
  std::string problem;
  try {
    text = readText(path);
    if (text) problem = problemIn(*text);
  } catch (const std::filesystem::filesystem_error& failure) {
    problem = failure.code().message();
  }
  if (problem.empty()) return text;
  throw std::runtime_error(
      "The file " + path.string() + " can't be used (" + problem +
      "). It tells servers who you are, so the game doesn't replace it. Please restore the file, " +
      "or your right to read it. If you delete it, you may have to begin anew.");
}

}  // namespace engine
