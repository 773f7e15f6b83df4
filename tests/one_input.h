// What one input may cost a test that tries many bad ones: a crash is not the only way to hurt a player. The limits are
// 2 s of processor time, ten times that under the sanitizers, and 256 MB; what takes them ends the program, for it
// might never come back, and names the test and the input.
#pragma once

#include <string>

class OneInput {
 public:
  // The text may change until it is over. Only the calling thread's time counts, but everybody's memory.
  explicit OneInput(const std::string& input);
  ~OneInput();
  OneInput(const OneInput&) = delete;
};
