#include "server/patch_files.h"

#include "engine/base/application.h"
#include "engine/base/bytes.h"
#include "engine/data/json.h"
#include "engine/data/pack.h"
#include "net/login/version_file.h"

using namespace engine;

namespace {

constexpr const char* contentFolder = "content";

}  // namespace

HttpServer::Response PatchFiles::operator()(const HttpServer::Request& request) const {
  const std::string name = request.path.substr(std::string_view(path).size());
  if (name == "version.json") return {.body = versionFile(request), .type = "application/json"};

  const Path asked(name), file = packed_ / asked.filename();
  if (asked.parent_path() != contentFolder || !fileExists(file)) return {.status = 404};
  return {.body = readFile(file).value_or(""), .type = "application/octet-stream"};
}

// The game's server is this one, under the name by which the client has found it.
std::string PatchFiles::versionFile(const HttpServer::Request& request) const {
  const std::string manifest = readFile(packed_ / manifestPackage).value_or("");
  VersionFile version;
  version.path = contentFolder;
  version.asset_version = contentHash(manifest).substr(0, 6);
  version.apk_version = oldestApplication;
  version.server_url = "http://" + http::findHeader(request.headers, "Host").value_or("") + "/";
  return toJson(version);
}
