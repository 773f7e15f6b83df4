// Files by which servers recognise the player. If the program replaced one, the player would have to begin anew.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/base/files.h"

namespace engine {

// Returns the file's text; nullopt if there is no such file. Throws, with a message for the player, if the file can't
// be read, or if `isUsable` refuses its text.
std::optional<std::string> readIdentityFile(const Path& path,
                                            const std::function<bool(const std::string& text)>& isUsable);
// Throws, with a message for the player, if the text can't be saved.
void writeIdentityFile(const Path& path, const std::string& text);

}  // namespace engine
