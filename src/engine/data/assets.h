// Assets are what the game loads by path and type, such as pictures. Each kind of asset registers itself with its file
// endings, so other folders can add kinds.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <unordered_map>
#include <vector>

#include "engine/base/macros.h"
#include "engine/base/ref.h"

namespace engine {

struct AssetKind {
  std::string name;
  const std::type_info* type;
  std::vector<std::string> endings;  // "svg"
  // Returns nullptr if the bytes can't be read, and logs the reason.
  std::unique_ptr<Object> (*read)(std::string_view bytes, const std::string& path);

  bool fits(std::string_view path) const;
};

const AssetKind* assetKind(const std::type_info& type);  // nullptr if `type` isn't an asset class
template <class T>
const AssetKind* assetKind() {
  return assetKind(typeid(T));
}

// Source of files: a folder or a package's archive. Names are paths with "/" and include the ending.
class FileSource {
 public:
  virtual ~FileSource() = default;
  virtual std::vector<std::string> names() const = 0;
  virtual std::optional<std::string> read(const std::string& name) const = 0;
  // Whether the file came from a third-party server and differs from the program's own (engine/data/own_packages.h).
  virtual bool isSent(const std::string&) const { return false; }
};
std::unique_ptr<FileSource> folderSource(const std::string& folder);
std::unique_ptr<FileSource> archiveSource(std::string bytes);  // nullptr if it isn't a valid archive

// The assets of one source. Each is read on first use and then kept.
class AssetBank {
 public:
  explicit AssetBank(std::unique_ptr<FileSource> files);
  ~AssetBank();

  // `path` has no ending and ignores case: "hero/maren". A name without a folder finds a file in any folder. Returns
  // null if there is no such asset, or only one of another kind.
  Ref<Object> load(std::string_view path, const AssetKind& kind);
  template <class T>
  Ref<T> load(std::string_view path) {
    return as<T>(load(path, *assetKind<T>()));
  }
  // Loads the asset of this path, whatever its kind is.
  Ref<Object> load(std::string_view path);

  const std::vector<std::string>& names() const { return names_; }
  std::optional<std::string> bytes(const std::string& name) const { return files_->read(name); }
  bool isSent(const std::string& name) const { return files_->isSent(name); }
  // Forgets the loaded assets. With `destroy`, references to them become null; without, they stay valid and outlive
  // this bank.
  void forgetLoaded(bool destroy);

 private:
  const std::string* fileFor(std::string_view path, const AssetKind& kind) const;

  std::unique_ptr<FileSource> files_;
  std::vector<std::string> names_;
  std::unordered_map<std::string, std::vector<std::size_t>> byPath_;  // in lower case, without ending
  std::unordered_map<std::string, std::vector<std::size_t>> byName_;  // by the last part of that path
  std::unordered_map<std::string, std::unique_ptr<Object>> loaded_;   // by kind and file
};

// The assets of content/builtin, which are always available.
AssetBank& builtin();
template <class T>
Ref<T> loadBuiltin(std::string_view path) {
  return builtin().load<T>(path);
}

// Looks for an asset in the loaded packages, the latest first, then among the built-in ones. References in templates
// are resolved this way.
Ref<Object> findAsset(std::string_view path, const AssetKind& kind);
template <class T>
Ref<T> findAsset(std::string_view path) {
  return as<T>(findAsset(path, *assetKind<T>()));
}

namespace detail {

void registerAssetKind(AssetKind kind);

template <class T>
struct AssetRegistration {
  AssetRegistration(const char* name, std::vector<std::string> endings) {
    registerAssetKind({name, &typeid(T), std::move(endings),
                       [](std::string_view bytes, const std::string& path) -> std::unique_ptr<Object> {
                         return T::read(bytes, path);
                       }});
  }
};

}  // namespace detail

}  // namespace engine

// Registers an asset class with its file endings: REGISTER_ASSET(Sprite, "svg", "png"). To be used in the .cpp file of
// the class, which needs `static std::unique_ptr<Name> read(std::string_view bytes, const std::string& path)`.
#define REGISTER_ASSET(Name, ...) \
  static const engine::detail::AssetRegistration<Name> ENGINE_JOIN(assetKind, __COUNTER__)(#Name, {__VA_ARGS__});
