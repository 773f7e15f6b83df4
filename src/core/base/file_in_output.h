// Small texts of one line that the game keeps for good, such as JSON or Base64, by file name in the data folder. A name
// that is an absolute path stays as it is.
// Files are replaced whole: whatever happens on the way, either the old or the new text stands there.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/files.h"

class FileInOutput {
 public:
  static engine::Path pathForDocumentsFile(const std::string& fileName);
  static void writeStringToFile(std::string_view text, const std::string& fileName);
  // The first line. None when there is no such file, or an empty one.
  static std::optional<std::string> readStringFromFile(const std::string& fileName);

  // A file that can't be read is kept under another name, for what it holds may still be saved, and makes room for a
  // new one.
  static void setAside(const std::string& fileName, const std::string& reason);
};
