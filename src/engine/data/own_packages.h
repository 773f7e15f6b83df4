// The program's own content packages, used with third-party servers. Such a server only supplies data: tables, texts
// and maps. Everything else, such as pictures, sounds and files that name classes or operations, comes from the
// packages beside the program, as does data that the server lacks.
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

// While an instance exists, downloaded packages are restricted in this way. There is none for the client's own server,
// which offers these same packages.
class OwnPackages {
 public:
  // Opens the packages, so that a later build can't change them. Throws if one is missing.
  explicit OwnPackages(const Path& folder);
  ~OwnPackages();
  OwnPackages(const OwnPackages&) = delete;

  static const OwnPackages* kept();

  const PackageManifest& manifest() const { return *manifest_; }
  // Returns the files of a package: the data that the server has sent, and otherwise the program's own files.
  std::unique_ptr<FileSource> files(const std::string& package, std::unique_ptr<Archive> sent = nullptr) const;

  // Returns the program's own file of that name, such as "desc_ui.csv", even if the server has sent another one.
  // Returns nullopt if there is no such file or no instance.
  static std::optional<std::string> text(std::string_view file);

 private:
  AssetBank list_;
  const Ref<PackageManifest> manifest_;
  // By package name. Archives are only read on first use, because reading all of them would delay the first frame.
  std::unordered_map<std::string, std::function<std::shared_ptr<const Archive>()>> archives_;
};

// Whether a third-party server may supply that file. Tables that can press buttons are excepted by `TableRules::acts`
// (core/tables/table.h).
bool isData(std::string_view file);

}  // namespace engine
