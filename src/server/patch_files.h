// The files of a patch server: the version file, and the packages as the build has packed them. They are read once,
// because a new build can replace them while the server runs. The game server reads its tables from here, too.
#pragma once

#include <map>
#include <memory>

#include "engine/base/files.h"
#include "engine/net/http_server.h"

namespace engine {
class FileSource;
}

class PatchFiles {
 public:
  static constexpr const char* path = "/ZQ/Android/";

  PatchFiles(const engine::Path& packed);
  engine::HttpServer::Response operator()(const engine::HttpServer::Request& request) const;

  // Returns the files in a package. Throws if there is no such package.
  std::unique_ptr<engine::FileSource> package(const std::string& name) const;

 private:
  const std::string* find(const std::string& name) const;
  std::string versionFile(const engine::HttpServer::Request& request) const;

  std::string folder_;
  std::shared_ptr<const std::map<std::string, std::string>> files_;  // shared by copies of this object
};
