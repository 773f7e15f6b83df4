// Files by which servers recognise the player. If the program replaced one, the player would have to begin anew.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/base/files.h"

namespace engine {

// Returns the file's text; nullopt if there is no such file. `problemIn` returns why a text can't be used, empty if it
// can. Throws, with a message for the player, if the file can't be read or used.
std::optional<std::string> readIdentityFile(const Path& path,
                                            const std::function<std::string(const std::string& text)>& problemIn);

}  // namespace engine
