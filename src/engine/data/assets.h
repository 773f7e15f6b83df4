// Assets: what the game loads by path and type. A kind of asset registers itself with the file endings that hold it, so
// that other folders add theirs.
#pragma once

#include <functional>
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
  // None for bytes that can't be read, with a line in the log.
  std::unique_ptr<Object> (*read)(std::string_view bytes, const std::string& path);

  bool fits(std::string_view path) const;
};

const AssetKind* assetKind(const std::type_info& type);  // none when T is no asset
template <class T>
const AssetKind* assetKind() {
  return assetKind(typeid(T));
}

// Where files come from: a folder or a package's archive. Names have "/" and their ending.
class FileSource {
 public:
  virtual ~FileSource() = default;
  virtual std::vector<std::string> names() const = 0;
  virtual std::optional<std::string> read(const std::string& name) const = 0;
  // Whether a friend's server has sent the file, and the program has no equal one (engine/data/own_packages.h).
  virtual bool isSent(const std::string&) const { return false; }
};
std::unique_ptr<FileSource> folderSource(const std::string& folder);
std::unique_ptr<FileSource> archiveSource(std::string bytes);  // none when it is no archive, or a cut-off one

// The assets of one source, each read when it is first asked for and kept.
class AssetBank {
 public:
  explicit AssetBank(std::unique_ptr<FileSource> files);
  ~AssetBank();

  // Paths without an ending, in any case: "hero/maren". A bare name also finds a file in a folder. None when there is
  // no such asset, or it is of another kind.
  Ref<Object> load(std::string_view path, const AssetKind& kind);
  template <class T>
  Ref<T> load(std::string_view path) {
    return as<T>(load(path, *assetKind<T>()));
  }
  // Of whatever kind the file is.
  Ref<Object> load(std::string_view path);

  const std::vector<std::string>& names() const { return names_; }
  std::optional<std::string> bytes(const std::string& name) const { return files_->read(name); }
  bool isSent(const std::string& name) const { return files_->isSent(name); }
  // What was loaded so far reads as none from now on, or lives on without this bank.
  void forgetLoaded(bool destroy);

 private:
  const std::string* fileFor(std::string_view path, const AssetKind& kind) const;

  std::unique_ptr<FileSource> files_;
  std::vector<std::string> names_;
  std::unordered_map<std::string, std::vector<std::size_t>> byPath_;  // in lower case, without ending
  std::unordered_map<std::string, std::vector<std::size_t>> byName_;  // its last part alone
  std::unordered_map<std::string, std::unique_ptr<Object>> loaded_;   // by kind and file
};

// What is built into the application: content/builtin.
AssetBank& builtin();
template <class T>
Ref<T> loadBuiltin(std::string_view path) {
  return builtin().load<T>(path);
}

// For references in templates: the loaded packages, the latest first, then what is built in.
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

// In the .cpp of an asset class, which has `static std::unique_ptr<Name> read(std::string_view bytes, const
// std::string& path)`, with the file endings that hold it: REGISTER_ASSET(Sprite, "svg", "png")
#define REGISTER_ASSET(Name, ...) \
  static const engine::detail::AssetRegistration<Name> ENGINE_JOIN(assetKind, __COUNTER__)(#Name, {__VA_ARGS__});
