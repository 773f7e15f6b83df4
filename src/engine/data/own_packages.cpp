/*
 * Opens the packages beside the program and joins each with what a server sent under the same
 * name. The constructor loads the manifest and opens a file for each package listed there, but an
 * archive is only built when its function in `archives_` is first called. `files` combines the two
 * sides in a `JoinedSource`, which decides once, when it is created, which names are read from the
 * server's archive. The static methods work through `keptNow`, which is set while an instance
 * exists.
 */
#include "engine/data/own_packages.h"

#include <set>
#include <stdexcept>

#include "engine/base/text.h"
#include "engine/data/archive.h"
#include "engine/data/pack.h"
#include "engine/data/pictures.h"

namespace engine {

namespace {

const OwnPackages* keptNow = nullptr;

std::unique_ptr<Archive> listIn(const Path& folder) {
  std::unique_ptr<Archive> list = Archive::from(readFile(folder / manifestPackage).value_or(""));
  if (!list) throw std::runtime_error("the program's own packages are missing in " + folder.string());
  return list;
}

std::function<std::shared_ptr<const Archive>()> hold(const Path& path) {
  // Opened now and not at first use, so a missing package is noticed at the start. The file is
  // shared because `std::function` requires a copyable callable. The lambda is mutable so that it
  // can keep the archive for later calls.
  const auto file = std::make_shared<Archive::File>(std::fopen(path.c_str(), "rbe"));
  if (!*file) throw std::runtime_error("the program lacks its own package " + path.string());
  return [path, file, archive = std::shared_ptr<const Archive>()]() mutable {
    if (!archive) archive = Archive::from(std::move(*file));
    if (!archive) throw std::runtime_error("the program's own package is damaged: " + path.string());
    return archive;
  };
}

// The files of a server's package and of the program's own, either of which may be missing. A file that is the same in
// both counts as the program's.
class JoinedSource : public FileSource {
 public:
  JoinedSource(std::unique_ptr<Archive> sent, std::shared_ptr<const Archive> own)
      : sent_(std::move(sent)), own_(std::move(own)) {
    // Only names in `sentNames_` are ever read from the server's archive. Anything else in it,
    // whether no data or equal to the program's file by checksum, isn't listed as sent, and `read`
    // looks for that name in `own_` alone.
    if (!sent_) return;
    for (std::string& name : sent_->names())
      if (isData(name) && !(own_ && own_->checksum(name) == sent_->checksum(name))) sentNames_.insert(std::move(name));
  }

  // The server's files come first, so that a search by name finds them before the program's files in other folders.
  std::vector<std::string> names() const override {
    std::vector<std::string> all(sentNames_.begin(), sentNames_.end());
    if (own_)
      for (std::string& name : own_->names())
        if (!isSent(name)) all.push_back(std::move(name));
    return all;
  }
  std::optional<std::string> read(const std::string& name) const override {
    // `sent_` can't be null here, because names are only entered after the constructor has checked
    // it.
    if (isSent(name)) return sent_->read(name);
    return own_ ? own_->read(name) : std::nullopt;
  }
  bool isSent(const std::string& name) const override { return sentNames_.contains(name); }

 private:
  const std::unique_ptr<Archive> sent_;
  const std::shared_ptr<const Archive> own_;
  std::set<std::string> sentNames_;
};

}  // namespace

OwnPackages::OwnPackages(const Path& folder)
    : list_(listIn(folder)), manifest_(list_.load<PackageManifest>(manifestPackage)) {
  for (const PackageEntry& package : manifest_->packages) archives_[package.name] = hold(folder / package.name);
  // Set last, because the destructor doesn't run if the constructor throws, and the pointer would
  // then be left dangling. Only one instance may exist at a time, as the destructor clears the
  // pointer whichever instance it belongs to.
  keptNow = this;
}

OwnPackages::~OwnPackages() { keptNow = nullptr; }

const OwnPackages* OwnPackages::kept() { return keptNow; }

std::unique_ptr<FileSource> OwnPackages::files(const std::string& package, std::unique_ptr<Archive> sent) const {
  // A package that the program doesn't have gets no own archive, so only the data sent by the
  // server is left.
  const auto own = archives_.find(package);
  return std::make_unique<JoinedSource>(std::move(sent), own == archives_.end() ? nullptr : own->second());
}

// Compares only the last part of each name, so the folder doesn't matter. The search builds
// archives until it finds a match. If several packages have a file of that name, which one is
// returned is unspecified, as the map is unordered.
std::optional<std::string> OwnPackages::text(std::string_view file) {
  if (!keptNow) return {};
  for (const auto& [package, archive] : keptNow->archives_)
    for (const std::string& name : archive()->names())
      if (lastPart(name) == file) return archive()->read(name);
  return {};
}

bool isData(std::string_view file) {
  return assetKind<TextAsset>()->fits(file) || assetKind<PackageManifest>()->fits(file);
}

}  // namespace engine
