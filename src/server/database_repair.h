// What becomes of a server's database that is damaged or gone, before the server opens it: the newest sound copy takes
// its place, and each record that can still be read of the damaged file is laid over it. The damaged file stays, under
// another name. The log tells what came from where.
#pragma once

#include <stdexcept>
#include <string>
#include <vector>

#include "engine/base/files.h"

// A file without which the server doesn't start: better nobody plays than everybody begins anew. Once it is set aside,
// the next start does without it.
struct CannotOpen : std::runtime_error {
  CannotOpen(const engine::Path& which, const std::string& why);
  engine::Path file;
};
void setAside(const engine::Path& file);

// A sound file that another program keeps for itself. Once that has ended, the server starts.
struct InUse : std::runtime_error {
  explicit InUse(const engine::Path& which);
  engine::Path file;
};

// The newest copy stands first. Throws CannotOpen when neither the file nor a copy tells anything of the table that the
// file is named after.
void repairDatabase(const engine::Path& file, const std::vector<engine::Path>& copies);
