// Limits the time and memory for one input of a test that tries many invalid ones. The limits are 20 s of processor
// time and, in builds with the sanitizers, 256 MB. If one is exceeded, the program is aborted, as it might never
// return, and reports the test and the input.
#pragma once

#include <string>

class InputLimits {
 public:
  // `input` may change while this exists. Only the processor time of the calling thread counts, but the memory of all
  // threads.
  explicit InputLimits(const std::string& input);
  ~InputLimits();
  InputLimits(const InputLimits&) = delete;
};
