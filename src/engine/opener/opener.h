// Pictures and sounds can come from anybody, and the libraries that read them trust every byte. So that happens in a
// process of its own (src/opener), which gets nothing but the file and a little time and memory. Whatever hangs,
// crashes or grows there costs that one file, and the next goes to a fresh process. As many run as threads ask at once,
// and one that has held a stranger's file never gets one of ours.
#pragma once

#include <cstdint>
#include <functional>
#include <stop_token>
#include <string>
#include <string_view>
#include <vector>

#include "engine/opener/sender.h"

namespace engine::opener {

// The first frame comes sooner without any. So from now on ours are opened within this program...
void holdBack();
// ...until the first process is ready, which this starts.
void begin();

// In place of what is wrong with another's file when nothing more of theirs is opened. The log has said so already.
struct GivenUp {};

// All of these wait, and throw what is wrong with the file.
// `roomFor` gives the place for so many pixels, and isn't called when there are none.
void openPicture(std::string_view file, int width, int height,
                 const std::function<std::uint32_t*(int width, int height)>& roomFor);
std::vector<std::int16_t> openSound(std::string_view file, const std::stop_token& stop = {});

// While it exists, this thread works on pictures of that one, which counts like the time that opening them takes. What
// it makes of them is theirs as well.
class WorkFor {
 public:
  explicit WorkFor(Sender sender);
  ~WorkFor();

 private:
  const SentBy sentBy_;
  const double begin_;
};

// Whether strangers' content has taken so long that nothing more of it is opened.
bool hasGivenUp();

// For tests: what runs in place of the program, and the share of their time that strangers' files get.
void replace(std::string program, double patience);

}  // namespace engine::opener
