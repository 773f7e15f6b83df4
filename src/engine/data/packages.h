// Content packages: archives that a patch server offers. A manifest lists them with their content hash and what they
// depend on; the cache keeps what was fetched, by address and hash.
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

// An asset of the manifest package.
class PackageManifest : public Object {
 public:
  static std::unique_ptr<PackageManifest> read(std::string_view bytes, const std::string& path);

  std::vector<PackageEntry> packages;
  FIELDS(packages)

  const PackageEntry* find(std::string_view name) const;
  // Direct and indirect ones, each once, those that others need first.
  std::vector<std::string> dependencies(const std::string& name) const;
  // What another lists beside this: packages, and what those need that both have.
  void add(const PackageManifest& other);
};

class Package : public Object {
 public:
  Package(std::string packageName, std::unique_ptr<FileSource> files);

  const std::string& name() const { return name_; }
  AssetBank& assets() { return assets_; }
  std::vector<std::string> assetPaths() const;  // with their ending
  std::vector<std::string> scenePaths() const;

 private:
  std::string name_;
  AssetBank assets_;
};

// Loaded packages, in the order of loading. Their scenes can be loaded by name.
const std::vector<Ref<Package>>& loadedPackages();
// One that didn't come from a server.
Ref<Package> addPackage(std::string name, std::unique_ptr<FileSource> files);
// The content as it is being made, without packing: for tests, measurements and tools.
void addContentFolders();
// With `destroyLoaded` all that came from it reads as none; else it lives on.
void unload(Ref<Package> package, bool destroyLoaded);
// All packages, and every asset that was built in.
void unloadEverything();

// Fetches a package, unless the cache or the program has one with that hash; without a hash it is fetched anew and not
// kept. Bytes that don't match the hash are refused. Of somebody else's server it
// takes only data (own_packages.h).
class PackageRequest {
 public:
  PackageRequest() = default;
  PackageRequest(const std::string& address, const std::string& hash = {});

  bool done() const;
  bool failed() const;
  std::string error() const;  // empty when all is well
  float progress() const;
  // Adds it to the loaded packages, once; none after a failure.
  Ref<Package> load() const;

 private:
  struct State;
  std::shared_ptr<State> state_;
};
// Waits until the package is there, at most so many seconds: then none.
Ref<Package> loadPackage(const std::string& address, const std::string& hash, float atMostSeconds = 20);

namespace packageCache {

bool holds(const std::string& address, const std::string& hash);  // or the program has it
std::uint64_t totalBytes();
void clear();

}  // namespace packageCache

}  // namespace engine
