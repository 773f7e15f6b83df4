// A player may play on a friend's server. It decides what is only data: tables, texts and maps. Pictures, sounds and
// whatever names a class or calls an operation come with the program, which has the packages beside it. From them it
// also takes the data that the server lacks.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/base/files.h"
#include "engine/data/assets.h"
#include "engine/data/packages.h"

namespace engine {

class Archive;

// While one exists, packages come from somebody else's server. At one's own there is none, for that offers just these.
class OwnPackages {
 public:
  // They stay as they are, though a build may put others in their place. Throws when one is missing.
  explicit OwnPackages(const Path& folder);
  ~OwnPackages();
  OwnPackages(const OwnPackages&) = delete;

  static const OwnPackages* kept();

  const PackageManifest& manifest() const { return *manifest_; }
  // Of a package that a server has sent what it decides, and for the rest the program's own.
  std::unique_ptr<FileSource> files(const std::string& package, std::unique_ptr<Archive> sent = nullptr) const;

  // The program's own file of that name, also where a server has another: "desc_ui.csv". None when nobody keeps them.
  static std::optional<std::string> text(std::string_view file);

 private:
  AssetBank list_;
  const Ref<PackageManifest> manifest_;
  // Each is opened when it is first asked for, or the first frame would wait for them all.
  std::unordered_map<std::string, std::function<std::shared_ptr<const Archive>()>> archives_;
};

// Whether a server decides that file. A table may act all the same: then its rules say so (core/tables/table.h).
bool isData(std::string_view file);

}  // namespace engine
