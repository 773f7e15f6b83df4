/*
 * Reads and writes files in the data folder so that a file that can't be used isn't overwritten.
 * `read` renames such a file; if that fails, its path is remembered and `write` refuses it. The
 * remembered paths are held in memory only, so they are gone when the program ends.
 */
#include "core/base/file_in_output.h"

#include <set>
#include <stdexcept>

#include "engine/base/log.h"

using namespace engine;

namespace {

// Damaged files that couldn't be renamed. Nothing is written there until they are read again.
std::set<Path>& keptInPlace() {
  static std::set<Path> files;
  return files;
}

// Returns a name beside the file that nothing has, not even a folder.
Path unusedNameBeside(const Path& file) {
  for (int number = 1;; ++number) {
    Path name = file;
    name += ".damaged-" + std::to_string(number);
    // The status is that of a link itself, so a link to nothing also counts as taken. If the
    // status can't be found out, the name counts as free, which keeps the loop from running
    // forever.
    std::error_code ignored;
    if (!std::filesystem::exists(std::filesystem::symlink_status(name, ignored))) return name;
  }
}

void setAside(const Path& file, const std::string& reason) {
  const Path aside = unusedNameBeside(file);
  std::error_code failure;
  std::filesystem::rename(file, aside, failure);
  if (failure) keptInPlace().insert(file);
  logError(file.filename().string() + ": " + reason + "; " +
           (failure ? "can't be renamed (" + failure.message() + "), so nothing is saved there"
                    : "kept as " + aside.filename().string()));
}

}  // namespace

Path FileInOutput::pathForDocumentsFile(const std::string& fileName) { return folders().data / fileName; }

void FileInOutput::writeStringToFile(std::string_view text, const std::string& fileName) {
  write(std::string(text) + "\n", fileName);
}

std::optional<std::string> FileInOutput::readStringFromFile(const std::string& fileName) {
  return readFirstLine(pathForDocumentsFile(fileName));
}

FileInOutput::Found FileInOutput::read(const std::string& fileName, const Take& take) {
  const Path path = pathForDocumentsFile(fileName);
  // Forgets an earlier failure first, so a file that was repaired or deleted meanwhile can be
  // written again. If it is still damaged and can't be renamed, `setAside` adds it anew.
  keptInPlace().erase(path);
  std::string problem;
  try {
    const std::optional<std::string> text = readText(path);
    if (!text || text->empty()) return Found::Nothing;
    // An empty text means success, so an error from `take` must carry a text to count as damage.
    // Exceptions of other types than the one caught below pass on to the caller.
    problem = take(*text).text;
  } catch (const std::filesystem::filesystem_error& error) {
    problem = error.code().message();
  }
  if (problem.empty()) return Found::Record;
  setAside(path, problem);
  return Found::Damaged;
}

void FileInOutput::write(std::string_view text, const std::string& fileName) {
  const Path path = pathForDocumentsFile(fileName);
  if (keptInPlace().contains(path)) throw std::runtime_error("the damaged file is still there");
  writeFile(path, text);
}
