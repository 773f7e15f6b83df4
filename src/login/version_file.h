// What a patch server says of the current version.
#pragma once

#include <string>

#include "engine/base/fields.h"

struct VersionFile {
  std::string path;           // the folder of the current content
  std::string asset_version;  // of that content
  std::string apk_version;    // the oldest application that may go on
  std::string server_url;     // of the game server
  FIELDS(path, asset_version, apk_version, server_url)
};
