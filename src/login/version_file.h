// The current version, as described by a patch server's "version.json".
#pragma once

#include <string>

#include "engine/base/fields.h"

struct VersionFile {
  std::string path;           // folder of the current content
  std::string asset_version;  // version of that content
  std::string apk_version;    // required version of the application; third-party servers refuse newer ones, too
  std::string server_url;     // address of the game server
  FIELDS(path, asset_version, apk_version, server_url)
};
