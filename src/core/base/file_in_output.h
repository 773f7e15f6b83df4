// Reads and writes files of one line, such as JSON or Base64, in the data folder. Absolute paths are used as they are.
// Files are replaced atomically: after a failure either the old or the new text is there.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/files.h"

class FileInOutput {
 public:
  static engine::Path pathForDocumentsFile(const std::string& fileName);
  static void writeStringToFile(std::string_view text, const std::string& fileName);
  // The first line. nullopt if the file is missing or empty.
  static std::optional<std::string> readStringFromFile(const std::string& fileName);

  // Renames a damaged file, so that its data can still be recovered and a new file can be written.
  static void setAside(const std::string& fileName, const std::string& reason);
};
