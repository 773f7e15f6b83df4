// What a patch server offers: the version file, and the content packages as the build has packed them. They are read
// once, for a later build replaces them under a server that runs. By the same ones its game is played.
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

  // What it holds; throws when there is no such package.
  std::unique_ptr<engine::FileSource> package(const std::string& name) const;

 private:
  const std::string* find(const std::string& name) const;
  std::string versionFile(const engine::HttpServer::Request& request) const;

  std::string folder_;
  std::shared_ptr<const std::map<std::string, std::string>> files_;  // copies of this offer the same
};
