#include "core/base/file_in_output.h"

#include "engine/base/log.h"

using namespace engine;

Path FileInOutput::pathForDocumentsFile(const std::string& fileName) { return folders().data / fileName; }

void FileInOutput::writeStringToFile(std::string_view text, const std::string& fileName) {
  writeFile(pathForDocumentsFile(fileName), std::string(text) + "\n");
}

std::optional<std::string> FileInOutput::readStringFromFile(const std::string& fileName) {
  return readFirstLine(pathForDocumentsFile(fileName));
}

void FileInOutput::setAside(const std::string& fileName, const std::string& reason) {
  const Path path = pathForDocumentsFile(fileName);
  Path aside;
  int number = 0;
  do {
    aside = path;
    aside += ".damaged-" + std::to_string(++number);
  } while (fileExists(aside));
  std::filesystem::rename(path, aside);
  logError(fileName + ": " + reason + "; kept as " + aside.filename().string());
}
