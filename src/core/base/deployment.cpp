/*
 * Reads the settings on the first call and then returns the same object, which callers can change.
 */
#include "core/base/deployment.h"

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/data/json.h"

using namespace engine;

Deployment& deployment() {
  static Deployment settings = [] {
    Deployment read;
    if (const std::optional<std::string> text = readText(folders().shipped / "deployment.json"))
      if (const JsonError error = fromJson(*text, read)) logError("deployment.json: " + error.text);
    // An address of slashes only becomes empty: npos + 1 is 0, so everything is erased.
    read.patchServer.erase(read.patchServer.find_last_not_of('/') + 1);  // paths are appended to it
    read.isOfficialServer = !read.patchServer.empty();
    return read;
  }();
  return settings;
}
