// Pictures and sounds can come from anybody, and the libraries that read them trust every byte. So that happens in a
// process of its own (src/opener), which gets nothing but the file and a little time and memory. Whatever hangs,
// crashes or grows there costs that one file, and the next goes to a fresh process. As many run as threads ask at once.
#pragma once

#include <cstdint>
#include <functional>
#include <stop_token>
#include <string_view>
#include <vector>

#include "engine/opener/sender.h"

namespace engine::opener {

// Starts processes before they are needed.
void begin();

// In place of what is wrong with a stranger's file when nothing more of theirs is opened. The log has said so already.
struct GivenUp {};

// All of these wait, and throw what is wrong with the file.
// `roomFor` gives the place for so many pixels, and isn't called when there are none.
void openPicture(std::string_view file, int width, int height,
                 const std::function<std::uint32_t*(int width, int height)>& roomFor);
std::vector<std::int16_t> openSound(std::string_view file, const std::stop_token& stop = {});

// Whether strangers' content has failed for so long that nothing more of it is opened.
bool hasGivenUp();

}  // namespace engine::opener
