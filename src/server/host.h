// What a server needs that lets other machines in: a key by which friends know it, and the command that they type.
#pragma once

#include <string>

#include "engine/base/files.h"

namespace host {

// Kept beside the accounts, for their owner alone, and made at the first start: whoever copies that folder takes it
// along. Throws, with a sentence for the host, when the file can't be used.
std::string privateKey(const engine::Path& folder);

// How players get to this machine.
std::string invitation(int port, const std::string& key);

}  // namespace host
