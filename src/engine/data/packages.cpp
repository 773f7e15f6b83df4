/*
 * Finds, downloads and caches packages, and keeps the list of the loaded ones. A `PackageRequest`
 * tries the program's own packages first, then the cache on disk, and the network last. Its reply
 * is only taken in when `done` is called, directly or through the other methods, after which
 * `load` turns the bytes into a `Package`. `addPackage` and `unload` are the places where packages
 * enter and leave the two lists `owned` and `loaded`.
 */
#include "engine/data/packages.h"

#include <algorithm>
#include <chrono>
#include <filesystem>

#include "engine/base/bytes.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/data/archive.h"
#include "engine/data/own_packages.h"
#include "engine/data/record_asset.h"
#include "engine/net/address.h"
#include "engine/net/http.h"

namespace engine {

REGISTER_ASSET(PackageManifest, "manifest")

namespace {

// Keeps the packages alive, while `loaded` holds the references that are handed out, in the order
// of loading. Both must change together.
std::vector<std::unique_ptr<Package>> owned;
std::vector<Ref<Package>> loaded;

Path cacheFolder() { return folders().cache / "packages"; }

// Returns the path in the cache. It depends on the server's address, because several servers may offer a package of the
// same name. The port is ignored, as the local server's port can change at each start.
Path cachedFile(const std::string& address, const std::string& hash) {
  // Host and path are hashed, so example.com/a/heroes gives the same file on ports 8000 and 9000.
  // An address that can't be parsed is hashed as it stands. As the package's hash is part of the
  // name too, a new version never meets the file of an old one.
  const std::optional<http::Address> read = http::Address::read(address);
  return cacheFolder() / (contentHash(read ? read->host + read->path : address) + "-" + hash + ".zip");
}

// Whether the program's own package is identical to the one that the server offers at `address`.
bool isOwn(const std::string& address, const std::string& hash) {
  // Without an `OwnPackages` instance nothing counts as the program's own, and everything comes
  // from the cache or the server.
  const OwnPackages* const own = OwnPackages::kept();
  const PackageEntry* const package = own ? own->manifest().find(lastPart(address)) : nullptr;
  return package && package->hash == hash;
}

bool isScene(const std::string& name) { return name.ends_with(".scene"); }

}  // namespace

std::unique_ptr<PackageManifest> PackageManifest::read(std::string_view bytes, const std::string& path) {
  return readRecordAsset<PackageManifest>(bytes, path);
}

const PackageEntry* PackageManifest::find(std::string_view name) const {
  const auto found = std::find_if(packages.begin(), packages.end(), [name](const auto& p) { return p.name == name; });
  return found == packages.end() ? nullptr : &*found;
}

// Lists each package after those that it depends on, and leaves out `name` itself. If a needs b
// and c, and b needs c, the visit goes a, b, c and the result is c, b. A needed package that the
// manifest doesn't know is listed all the same.
std::vector<std::string> PackageManifest::dependencies(const std::string& name) const {
  std::vector<std::string> needed, visited;
  const auto visit = [&](const auto& self, const std::string& at) -> void {
    if (std::find(visited.begin(), visited.end(), at) != visited.end()) return;
    // Marked before its dependencies are visited, so that packages that depend on each other don't
    // recurse forever.
    visited.push_back(at);
    if (const PackageEntry* const entry = find(at))
      for (const std::string& other : entry->dependsOn) self(self, other);
    if (at != name) needed.push_back(at);
  };
  visit(visit, name);
  return needed;
}

// Merges by name. A package that is already known keeps its hash and only gains the dependencies
// that it lacked.
void PackageManifest::add(const PackageManifest& other) {
  for (const PackageEntry& entry : other.packages) {
    const auto known = std::ranges::find(packages, entry.name, &PackageEntry::name);
    if (known == packages.end()) {
      packages.push_back(entry);
      continue;
    }
    for (const std::string& needed : entry.dependsOn)
      if (std::ranges::count(known->dependsOn, needed) == 0) known->dependsOn.push_back(needed);
  }
}

Package::Package(std::string packageName, std::unique_ptr<FileSource> files)
    : name_(std::move(packageName)), assets_(std::move(files)) {}

std::vector<std::string> Package::assetPaths() const {
  std::vector<std::string> paths;
  std::copy_if(assets_.names().begin(), assets_.names().end(), std::back_inserter(paths), std::not_fn(isScene));
  return paths;
}

std::vector<std::string> Package::scenePaths() const {
  std::vector<std::string> paths;
  std::copy_if(assets_.names().begin(), assets_.names().end(), std::back_inserter(paths), isScene);
  return paths;
}

const std::vector<Ref<Package>>& loadedPackages() { return loaded; }

Ref<Package> addPackage(std::string name, std::unique_ptr<FileSource> files) {
  owned.push_back(std::make_unique<Package>(std::move(name), std::move(files)));
  return loaded.emplace_back(owned.back().get());
}

void addContentFolders() {
  std::vector<Path> found;
  for (const auto& entry : std::filesystem::directory_iterator(folders().content / "packages"))
    if (entry.is_directory()) found.push_back(entry.path());
  // Sorted because the order of a directory listing is unspecified, and the order of loading shows
  // in `loadedPackages`.
  std::sort(found.begin(), found.end());
  for (const Path& folder : found) addPackage(folder.filename().string(), folderSource(folder.string()));
}

// `package` is taken by value on purpose: `unloadEverything` passes `loaded.back()`, and a
// reference to that element would no longer be valid after the first erase. The assets are
// released while the package still exists, and the package itself is destroyed last.
void unload(Ref<Package> package, bool destroyLoaded) {
  if (!package) return;
  package->assets().forgetLoaded(destroyLoaded);
  std::erase(loaded, package);
  std::erase_if(owned, [&package](const auto& p) { return p.get() == package.get(); });
}

// Goes backwards through the order of loading; the built-in assets are released after all
// packages.
void unloadEverything() {
  while (!loaded.empty()) unload(loaded.back(), true);
  builtin().forgetLoaded(true);
}

// Shared by all copies of a request, so that a reply received through one copy is seen by the
// others. It also lets the const methods of `PackageRequest` change it.
struct PackageRequest::State {
  std::string address;
  std::string hash;
  std::optional<http::Request> request;  // until its reply has been received
  std::string error;
  std::string bytes;
  Ref<Package> package;

  // Returns false, so that the package is downloaded again, also if the cached file is damaged or can't be read.
  bool readCached() {
    // Without a hash a cached file couldn't be checked, so such packages are neither read from the
    // cache nor written to it.
    if (hash.empty()) return false;
    guarded("reading a cached package", [&] { bytes = readFile(cachedFile(address, hash)).value_or(""); });
    return !bytes.empty() && contentHash(bytes) == hash;
  }

  void receive() {
    // Emptying `request` marks the reply as received, so `done` doesn't come here a second time.
    const http::Request reply = *std::exchange(request, std::nullopt);
    if (reply.failed()) {
      error = reply.error();
    } else if (!hash.empty() && contentHash(reply.body()) != hash) {
      error = "the package is damaged";
    } else {
      bytes = reply.body();
      if (!hash.empty()) guarded("caching a package", [&] { writeFile(cachedFile(address, hash), bytes); });
    }
    if (!error.empty()) logError(lastPart(address) + ": " + error);
  }

  // Uses up `bytes`, so `load` calls it only while it has neither a package nor an error. If
  // `OwnPackages` is in use, the server's archive is wrapped so that only its data counts;
  // otherwise it is used directly. The result is null if the bytes are no readable archive.
  std::unique_ptr<FileSource> files() {
    const OwnPackages* const own = OwnPackages::kept();
    if (isOwn(address, hash)) return own->files(lastPart(address));
    std::unique_ptr<Archive> sent = Archive::from(std::move(bytes));
    return sent && own ? own->files(lastPart(address), std::move(sent)) : std::move(sent);
  }
};

PackageRequest::PackageRequest(const std::string& address, const std::string& hash)
    : state_(std::make_shared<State>()) {
  state_->address = address;
  state_->hash = hash;
  // If no request is started, `done` returns true at once.
  if (!isOwn(address, hash) && !state_->readCached()) state_->request = http::get(address);
}

// Must be called repeatedly while a download runs, because the call that finds the reply complete
// also checks and caches it. A request without state counts as done, with "no request" as its
// error.
bool PackageRequest::done() const {
  if (!state_ || !state_->request) return true;
  if (!state_->request->done()) return false;
  state_->receive();
  return true;
}

bool PackageRequest::failed() const { return !error().empty(); }
// `done` comes before the look at the error, as it may be the call that sets it. While the
// download runs the text is empty, so `failed` is false.
std::string PackageRequest::error() const { return !state_ ? "no request" : done() ? state_->error : ""; }
// If `done` is false, both the state and its request exist, so neither needs a check here.
float PackageRequest::progress() const { return done() ? 1 : state_->request->progress(); }

Ref<Package> PackageRequest::load() const {
  if (!state_ || !done() || !state_->error.empty()) return {};
  State& state = *state_;
  // Later calls return the same package instead of adding it to the list again.
  if (state.package) return state.package;
  std::unique_ptr<FileSource> files = state.files();
  if (!files) {
    // Stored in the state, so that later calls stop at the check above and don't try the used-up
    // bytes again.
    state.error = "no archive, a cut-off one, or one that is too large";
    logError(lastPart(state.address) + ": " + state.error);
    return {};
  }
  return state.package = addPackage(lastPart(state.address), std::move(files));
}

Ref<Package> loadPackage(const std::string& address, const std::string& hash, float atMostSeconds) {
  using Time = std::chrono::steady_clock;
  const PackageRequest request(address, hash);
  const Time::time_point end =
      Time::now() + std::chrono::duration_cast<Time::duration>(std::chrono::duration<float>(atMostSeconds));
  // Looks at the request before the clock, so a package that is cached or the program's own is
  // loaded even with a limit of 0 seconds.
  while (!request.done()) {
    if (Time::now() >= end) {
      logError(lastPart(address) + ": did not arrive in time");
      return {};
    }
    http::wait(std::chrono::milliseconds(20));
    http::poll();
  }
  return request.load();
}

namespace packageCache {

// Only looks whether the file exists. Its content is checked against the hash when a request reads
// it, so a damaged file still counts as contained but is downloaded again.
bool contains(const std::string& address, const std::string& hash) {
  return isOwn(address, hash) || fileExists(cachedFile(address, hash));
}

std::uint64_t totalBytes() {
  std::uint64_t total = 0;
  for (const std::string& name : listFiles(cacheFolder(), "*.zip"))
    total += std::filesystem::file_size(cacheFolder() / name);
  return total;
}

// Errors are ignored, such as for a folder that doesn't exist. Packages already loaded keep
// working, because they were built from bytes in memory and not from the cached files.
void clear() {
  std::error_code ignored;
  std::filesystem::remove_all(cacheFolder(), ignored);
}

}  // namespace packageCache

}  // namespace engine
