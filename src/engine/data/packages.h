// Content packages: archives that a patch server offers. A manifest lists them with their hashes and dependencies.
// Downloaded packages are cached by address and hash.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/fields.h"
#include "engine/data/assets.h"

namespace engine {

struct PackageEntry {
  std::string name;
  std::string hash;  // of the archive's bytes: 32 hex digits
  std::vector<std::string> dependsOn;
  FIELDS(name, hash, dependsOn)
};

// The list of packages, an asset of the manifest package.
class PackageManifest : public Object {
 public:
  static std::unique_ptr<PackageManifest> read(std::string_view bytes, const std::string& path);

  std::vector<PackageEntry> packages;
  FIELDS(packages)

  const PackageEntry* find(std::string_view name) const;
  // Returns direct and indirect dependencies, each once and after its own dependencies.
  std::vector<std::string> dependencies(const std::string& name) const;
  // Adds the packages of `other` that are missing here, and the missing dependencies of those that both contain.
  void add(const PackageManifest& other);
};

class Package : public Object {
 public:
  Package(std::string packageName, std::unique_ptr<FileSource> files);

  const std::string& name() const { return name_; }
  AssetBank& assets() { return assets_; }
  std::vector<std::string> assetPaths() const;  // with file endings
  std::vector<std::string> scenePaths() const;

 private:
  std::string name_;
  AssetBank assets_;
};

// Loaded packages, in the order of loading. Their scenes can be loaded by name.
const std::vector<Ref<Package>>& loadedPackages();
// Adds a package with these files to the loaded ones.
Ref<Package> addPackage(std::string name, std::unique_ptr<FileSource> files);
// Adds all folders of content/packages without packing them: for tests, benchmarks, tools and the option --scene.
void addContentFolders();
// With `destroyLoaded`, references to the package's assets become null; otherwise the assets stay valid.
void unload(Ref<Package> package, bool destroyLoaded);
// Unloads all packages and all built-in assets.
void unloadEverything();

// Downloads a package, unless the cache or the program has one with that hash. Without a hash it is always downloaded
// and not cached. A package that doesn't match its hash is an error. From a third-party server only data is used
// (own_packages.h).
class PackageRequest {
 public:
  PackageRequest() = default;
  PackageRequest(const std::string& address, const std::string& hash = {});

  bool done() const;
  bool failed() const;
  std::string error() const;  // empty if there is none
  float progress() const;
  // Adds the package to the loaded ones; repeated calls return the same. Returns null during the download and after an
  // error.
  Ref<Package> load() const;

 private:
  struct State;
  std::shared_ptr<State> state_;
};
// Waits for the download and loads the package. Returns null after an error or a timeout.
Ref<Package> loadPackage(const std::string& address, const std::string& hash, float atMostSeconds = 20);

namespace packageCache {

bool contains(const std::string& address, const std::string& hash);  // also true if the program has the package
std::uint64_t totalBytes();
void clear();

}  // namespace packageCache

}  // namespace engine
