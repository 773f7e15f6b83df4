#pragma once

#include <cstdint>
#include <utility>

namespace engine::opener {

// Whose files these are. Where the system lets no process be started, ours are opened within this one, and no others.
// A stranger is somebody else's server, whose files may take only so long (engine/base/budget.h). What the player picks
// on this device can come from anywhere, but is no server's fault.
enum class Sender { Us, Player, Stranger };

// While it exists, this thread works on files of that one.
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

// A picture's stamp tells whose it is: where strangers' files are worked on, they are odd, elsewhere even.
inline std::uint64_t stampOf(std::uint64_t number) { return 2 * number + (SentBy::now() == Sender::Stranger); }
inline Sender senderOf(std::uint64_t stamp) { return stamp % 2 == 1 ? Sender::Stranger : Sender::Us; }

}  // namespace engine::opener
