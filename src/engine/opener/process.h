// One process that opens pictures and sounds (src/opener), as the client sees it. A file may have taken it over, so
// nothing that it says is taken for granted, and the client alone decides how long it may work.
#pragma once

#include <sys/types.h>

#include <stdexcept>
#include <stop_token>
#include <string>
#include <string_view>
#include <utility>

#include "engine/base/descriptor.h"
#include "engine/opener/request.h"

namespace engine::opener {

// It is no more: a file has broken it, or the system has ended it, as it does when memory is short.
struct Ended : std::runtime_error {
  Ended() : runtime_error("it breaks what opens it") {}
};

class Process {
 public:
  // Starts the program of that name, which lies beside this one, and waits until it is ready. Throws when the system
  // doesn't let it be.
  explicit Process(const std::string& name);
  ~Process();
  Process(const Process&) = delete;

  bool isGone() const;
  bool isUsable() const { return isUsable_; }  // for another file

  // Throws what is wrong with the file, also when it takes more than so many seconds.
  Reply ask(const Request& request, std::string_view file, double seconds, const std::stop_token& stop);
  // Out of the memory that both share.
  void take(void* to, std::size_t bytes);

  // Since this was last asked, in seconds of work. When it is waited for, a part of that time counts at least, for one
  // that was taken over may sleep.
  double taken();

 private:
  struct Line {
    Line();
    explicit Line(std::pair<int, int> ends) : ours(ends.first), its(ends.second) {}
    Descriptor ours, its;
  };
  Process(const std::string& name, Line line, Line life);
  Reply hear(double seconds, const std::stop_token& stop);
  double secondsWorked() const;
  double secondsTaken() const;

  const Descriptor line_, life_, memory_;
  pid_t id_ = 0;
  bool isUsable_ = true;
  double workedBefore_ = 0, waited_ = 0;
};

}  // namespace engine::opener
