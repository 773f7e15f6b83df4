#pragma once

#include <utility>

namespace engine::opener {

// Whose files these are. Where the system lets no process be started, ours are opened within this one, and no others.
// And strangers' files may only fail for so long (engine/base/budget.h).
enum class Sender { Us, Stranger };

// While it exists, this thread opens files of that one.
class SentBy {
 public:
  explicit SentBy(Sender sender) : before_(std::exchange(current_, sender)) {}
  ~SentBy() { current_ = before_; }
  SentBy(const SentBy&) = delete;

  static Sender now() { return current_; }

 private:
  static inline thread_local Sender current_ = Sender::Us;
  const Sender before_;
};

}  // namespace engine::opener
