// Files and the program's folders. Paths are joined with `/`; an absolute right side wins.
// A disk that refuses (no permission, full) throws std::filesystem::filesystem_error.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

using Path = std::filesystem::path;

struct Folders {
  Path data;     // what the program keeps for good: settings, records
  Path cache;    // what it can fetch again
  Path content;  // what the game is made of; the layout tools write here
  Path shipped;  // plain files that came with the program, read only
  Path offered;  // content packages as the build has packed them, for a server beside the game
};
// Set to begin with after the environment and the place of the program; the command line and tests set their own.
Folders& folders();

// The bytes as they are. None when there is no such file, which an empty file is not.
std::optional<std::string> readFile(const Path& path);
// Without a byte-order mark.
std::optional<std::string> readText(const Path& path);
// Without its line end. None also when the file is empty.
std::optional<std::string> readFirstLine(const Path& path);

// Replaces the file whole: whatever happens on the way, either the old or the new content stands there.
// Makes the folder when it is missing.
void writeFile(const Path& path, std::string_view bytes);
// Deleting what isn't there is fine.
void deleteFile(const Path& path);

bool fileExists(const Path& path);
bool folderExists(const Path& path);
// Names of the files that fit a pattern like "*-*.json", sorted; nothing for a missing folder.
std::vector<std::string> listFiles(const Path& folder, const std::string& pattern);

}  // namespace engine
