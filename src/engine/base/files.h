// Files and the program's folders. Paths are joined with `/`; if the right side is absolute, it replaces the left one.
// Errors such as missing permission or a full disk throw std::filesystem::filesystem_error.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

using Path = std::filesystem::path;

struct Folders {
  Path data;     // permanent files: settings, records
  Path cache;    // files that can be downloaded again
  Path content;  // tables, screens, pictures; the layout tools write here
  Path shipped;  // plain files that came with the program, read only
  Path offered;  // content packages built with the program, for servers and OwnPackages
};
// Initialised from the environment and the program's location. The command line and tests change them.
Folders& folders();

// Returns the file's bytes; nullopt if there is no such file.
std::optional<std::string> readFile(const Path& path);
// Like readFile, without the byte-order mark.
std::optional<std::string> readText(const Path& path);
// Returns the first line without its line end; nullopt if the file is missing or empty.
std::optional<std::string> readFirstLine(const Path& path);

// Replaces the file atomically: after a failure it has either the old or the new content. Creates the folder if it is
// missing.
void writeFile(const Path& path, std::string_view bytes);
// Does nothing if the file is missing.
void deleteFile(const Path& path);

bool fileExists(const Path& path);
bool folderExists(const Path& path);
// Returns the sorted names of the files that match a pattern like "*-*.json"; empty if the folder is missing.
std::vector<std::string> listFiles(const Path& folder, const std::string& pattern);

}  // namespace engine
