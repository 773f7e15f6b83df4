#include "input_limits.h"

#include <gtest/gtest.h>
#include <sanitizer/allocator_interface.h>
#include <time.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <cstdlib>
#include <string_view>

// These functions are nullptr in a build without the sanitizers.
#pragma weak __sanitizer_install_malloc_and_free_hooks
#pragma weak __sanitizer_get_allocated_size

namespace {

constexpr int seconds = 20;
constexpr std::int64_t bytes = 256 << 20;
constexpr std::size_t shownBytes = 4000;

const std::string* current = nullptr;
std::atomic<bool> isTrying = false;
std::atomic<std::int64_t> taken = 0;

// Only calls `write`, because the program may have been interrupted anywhere.
void say(std::string_view text) {
  [[maybe_unused]] const auto written = write(STDERR_FILENO, text.data(), text.size());
}

[[noreturn]] void stop(std::string_view reason) {
  isTrying = false;
  say("\n");
  if (const auto* const test = testing::UnitTest::GetInstance()->current_test_info()) {
    say(test->test_suite_name());
    say(".");
    say(test->name());
  }
  say(reason);
  say(std::string_view(*current).substr(0, shownBytes));
  say("\n");
  std::abort();
}

void count(const volatile void*, std::size_t size) {
  if (isTrying && (taken += std::int64_t(size)) > bytes) stop(": an input takes more than 256 MB:\n");
}
void discount(const volatile void* memory) {
  if (isTrying && memory) taken -= std::int64_t(__sanitizer_get_allocated_size(const_cast<const void*>(memory)));
}

timer_t clockOfThread() {
  std::signal(SIGXCPU, [](int) { stop(": an input takes more than 20 s:\n"); });
  sigevent event{};
  event.sigev_notify = SIGEV_SIGNAL;
  event.sigev_signo = SIGXCPU;
  timer_t timer{};
  if (timer_create(CLOCK_THREAD_CPUTIME_ID, &event, &timer) != 0) std::abort();
  if (__sanitizer_install_malloc_and_free_hooks) __sanitizer_install_malloc_and_free_hooks(count, discount);
  return timer;
}

void stopAfter(int most) {
  static const timer_t timer = clockOfThread();
  const itimerspec time{.it_interval = {}, .it_value = {.tv_sec = most, .tv_nsec = 0}};
  timer_settime(timer, 0, &time, nullptr);
}

}  // namespace

InputLimits::InputLimits(const std::string& input) {
  current = &input;
  stopAfter(seconds);
  taken = 0;
  isTrying = true;
}

InputLimits::~InputLimits() {
  isTrying = false;
  stopAfter(0);
}
