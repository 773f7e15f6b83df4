// Reads and writes small files in the data folder, such as settings and records. Absolute paths are used as they are.
// Files are replaced atomically: after a failure either the old or the new text is there.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/files.h"
#include "engine/data/json.h"

class FileInOutput {
 public:
  static engine::Path pathForDocumentsFile(const std::string& fileName);

  // Files of one line, such as JSON or Base64.
  static void writeStringToFile(std::string_view text, const std::string& fileName);
  // The first line. nullopt if the file is missing or empty.
  static std::optional<std::string> readStringFromFile(const std::string& fileName);

  enum class Found { Nothing, Damaged, Record };
  using Take = std::function<engine::JsonError(const std::string& text)>;
  // Passes the text of a file to `take`, which returns an error if it can't use the text. Nothing: the file is missing
  // or empty. Damaged: it can't be read or used, whatever the reason. Then it is renamed, so that its data can still be
  // recovered and a new file can be written.
  static Found read(const std::string& fileName, const Take& take);
  // Reads JSON. Unless it returns Found::Record, `record` is unchanged.
  template <class T>
  static Found readRecord(const std::string& fileName, T& record) {
    return read(fileName, [&record](const std::string& text) { return engine::fromJson(text, record); });
  }
  // Throws if a damaged file couldn't be renamed, because it would be overwritten.
  static void write(std::string_view text, const std::string& fileName);
};
