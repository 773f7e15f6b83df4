// What a patch server offers: the version file, and the content packages as the build has packed them.
#pragma once

#include "engine/base/files.h"
#include "engine/net/http_server.h"

class PatchFiles {
 public:
  static constexpr const char* path = "/ZQ/Android/";

  explicit PatchFiles(engine::Path packed) : packed_(std::move(packed)) {}
  engine::HttpServer::Response operator()(const engine::HttpServer::Request& request) const;

 private:
  std::string versionFile(const engine::HttpServer::Request& request) const;

  engine::Path packed_;
};
