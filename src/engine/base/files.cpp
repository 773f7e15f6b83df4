/*
 * Reads and replaces whole files with POSIX calls and finds the folders that the program works
 * with. Reading goes in layers, from raw bytes to text without a byte-order mark to the first
 * line, and a missing file passes through them as nullopt. Replacing writes a neighbour file,
 * flushes it, renames it over the target and flushes the folder, in that order. The set of folders
 * is worked out at the first call and then shared as one changeable object.
 */
#include "engine/base/files.h"

#include <fcntl.h>
#include <fnmatch.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>

#include "engine/base/application.h"
#include "engine/base/descriptor.h"

namespace engine {

namespace {

namespace fs = std::filesystem;

// Takes the reason from errno, so it must be called before anything else can change that.
[[noreturn]] void fail(const char* what, const Path& path) {
  throw fs::filesystem_error(what, path, std::error_code(errno, std::generic_category()));
}

void writeAndFlush(const Path& path, std::string_view bytes) {
  const Descriptor file(::open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644));
  if (!file.isOpen()) fail("cannot create", path);
  // write may accept only part of the bytes, so the loop drops what was taken and goes on with the
  // rest.
  while (!bytes.empty()) {
    const ssize_t written = ::write(file.number(), bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    if (written < 0) fail("cannot write", path);
    bytes.remove_prefix(std::size_t(written));
  }
  // The data must be on the disk before the caller renames the file, or a power cut could leave
  // the final name with incomplete content.
  if (::fsync(file.number()) != 0) fail("cannot flush", path);
}

// Makes a rename survive a power cut, which needs the folder on the disk, too. Errors are ignored: some file systems
// can't flush folders, and the file is already replaced.
void flushFolder(const Path& folder) {
  const Descriptor opened(::open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
  if (opened.isOpen()) ::fsync(opened.number());
}

// HOME can be missing, as for a service.
Path homeFolder() {
  const char* const home = std::getenv("HOME");
  if (home && *home) return home;
  const passwd* const user = ::getpwuid(::getuid());
  return user && *user->pw_dir ? user->pw_dir : ".";
}

// Returns the user's folder for one kind of files, by the XDG base directory specification.
Path userFolder(const char* variable, const char* belowHome) {
  const char* chosen = std::getenv(variable);
  if (chosen && Path(chosen).is_absolute()) return Path(chosen) / applicationName;
  return homeFolder() / belowHome / applicationName;
}

Path programFolder() {
  std::error_code ignored;
  return fs::read_symlink("/proc/self/exe", ignored).parent_path();
}

// Returns the `content` folder: beside an installed program, or in a parent of the build folder.
Path contentFolder() {
  const Path program = programFolder();
  // Climbs until the root or an empty path, which have no relative part: from /a/build/bin it
  // tries /a/build/bin, /a/build and then /a.
  for (Path folder = program; folder.has_relative_path(); folder = folder.parent_path())
    if (folderExists(folder / "content")) return folder / "content";
  return program / "content";
}

}  // namespace

Folders& folders() {
  static Folders all = [] {
    const Path content = contentFolder();
    return Folders{userFolder("XDG_DATA_HOME", ".local/share"), userFolder("XDG_CACHE_HOME", ".cache"), content,
                   content / "shipped", programFolder() / "packages"};
  }();
  return all;
}

std::optional<std::string> readFile(const Path& path) {
  const Descriptor file(::open(path.c_str(), O_RDONLY | O_CLOEXEC));
  if (!file.isOpen()) {
    // ENOTDIR means that a parent in the path isn't a folder, so the file can't exist either.
    if (errno == ENOENT || errno == ENOTDIR) return std::nullopt;
    fail("cannot open", path);
  }
  std::string bytes;
  // The size only saves reallocations. Files under /proc report 0, so the end is where read
  // returns 0.
  if (struct stat status; ::fstat(file.number(), &status) == 0) bytes.reserve(std::size_t(status.st_size));
  char block[64 * 1024];
  while (const ssize_t count = ::read(file.number(), block, sizeof block)) {
    if (count < 0 && errno == EINTR) continue;
    if (count < 0) fail("cannot read", path);
    bytes.append(block, std::size_t(count));
  }
  return bytes;
}

std::optional<std::string> readText(const Path& path) {
  std::optional<std::string> text = readFile(path);
  if (text && text->starts_with("\xEF\xBB\xBF")) text->erase(0, 3);
  return text;
}

std::optional<std::string> readFirstLine(const Path& path) {
  std::optional<std::string> text = readText(path);
  if (!text || text->empty()) return std::nullopt;
  // Without a line feed, find returns npos, which min turns into the whole length. "a\r\nb" is cut
  // to "a\r" and then to "a"; a file that begins with a line feed gives an empty text, not
  // nullopt.
  text->resize(std::min(text->find('\n'), text->size()));
  if (text->ends_with('\r')) text->pop_back();
  return text;
}

void writeFile(const Path& path, std::string_view bytes) {
  if (path.has_parent_path()) fs::create_directories(path.parent_path());
  // The neighbour lies in the same folder because a rename can't cross file systems.
  Path beside = path;
  beside += ".new";
  try {
    writeAndFlush(beside, bytes);
  } catch (...) {
    ::unlink(beside.c_str());  // the partial file would keep a full disk full
    throw;
  }
  fs::rename(beside, path);
  flushFolder(path.parent_path());
}

void deleteFile(const Path& path) { fs::remove(path); }

bool fileExists(const Path& path) {
  std::error_code ignored;
  return fs::is_regular_file(path, ignored);
}

bool folderExists(const Path& path) {
  std::error_code ignored;
  return fs::is_directory(path, ignored);
}

std::vector<std::string> listFiles(const Path& folder, const std::string& pattern) {
  std::vector<std::string> names;
  if (!folderExists(folder)) return names;
  for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
    std::string name = entry.path().filename().string();
    if (entry.is_regular_file() && ::fnmatch(pattern.c_str(), name.c_str(), 0) == 0) names.push_back(std::move(name));
  }
  std::ranges::sort(names);
  return names;
}

}  // namespace engine
