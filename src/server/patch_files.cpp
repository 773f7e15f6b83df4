/*
 * Loads a folder of packages into memory and serves them in two ways: to clients over HTTP,
 * together with a generated version file, and to the server itself as opened archives. Copies
 * share one map that never changes after loading, so they are cheap and show the same files.
 */
#include "server/patch_files.h"

#include <stdexcept>

#include "engine/base/application.h"
#include "engine/base/bytes.h"
#include "engine/data/assets.h"
#include "engine/data/json.h"
#include "engine/data/pack.h"
#include "login/version_file.h"

using namespace engine;

namespace {

constexpr const char* contentFolder = "content";

std::map<std::string, std::string> filesIn(const Path& folder) {
  std::map<std::string, std::string> files;
  for (const std::string& name : listFiles(folder, "*")) files[name] = readFile(folder / name).value_or("");
  return files;
}

}  // namespace

PatchFiles::PatchFiles(const Path& packed)
    : folder_(packed.string()), files_(std::make_shared<const std::map<std::string, std::string>>(filesIn(packed))) {}

const std::string* PatchFiles::find(const std::string& name) const {
  const auto file = files_->find(name);
  return file == files_->end() ? nullptr : &file->second;
}

// A name that isn't there and a file that archiveSource gives no source for end in the same error.
std::unique_ptr<FileSource> PatchFiles::package(const std::string& name) const {
  const std::string* const packed = find(name);
  std::unique_ptr<FileSource> content = packed ? archiveSource(*packed) : nullptr;
  if (!content) throw std::runtime_error("the server finds no package " + name + " in " + folder_);
  return content;
}

HttpServer::Response PatchFiles::operator()(const HttpServer::Request& request) const {
  // The path must begin with `path`, which the choice of the part in LocalServer ensures; substr
  // throws if it is shorter.
  const std::string name = request.path.substr(std::string_view(path).size());
  if (name == "version.json") return {.body = versionFile(request), .type = "application/json"};

  const Path asked(name);
  const std::string* const file = find(asked.filename().string());
  // The lookup uses the file name alone, so the folder is compared separately: "content/a/x" has
  // the parent "content/a" and gets 404.
  if (asked.parent_path() != contentFolder || !file) return {.status = 404};
  // The response takes a share of the map along with the pointer into it, which keeps the text
  // alive while it is sent.
  return {.type = "application/octet-stream", .file = {files_, file}};
}

// Returns the version file. It names this server as the game server, by the host name that the client has used.
std::string PatchFiles::versionFile(const HttpServer::Request& request) const {
  const std::string* const manifest = find(manifestPackage);
  VersionFile version;
  version.path = contentFolder;
  // Derived from the manifest's bytes, so a build that leaves the manifest unchanged keeps its
  // version.
  version.asset_version = contentHash(manifest ? *manifest : "").substr(0, 6);
  version.apk_version = applicationVersion;
  version.server_url = "http://" + http::findHeader(request.headers, "Host").value_or("") + "/";
  return toJson(version);
}
