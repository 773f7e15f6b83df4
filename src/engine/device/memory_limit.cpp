#include "engine/device/memory_limit.h"

#include <sys/resource.h>

#include <algorithm>

#include "engine/base/budget.h"

namespace engine::memory_limit {

namespace {

// The address sanitizer takes terabytes, none of which are used.
constexpr bool isSanitized = __has_feature(address_sanitizer);

bool isOn = false;

void limitTo(rlim_t most) {
  rlimit data{};
  if (isSanitized || getrlimit(RLIMIT_DATA, &data) != 0) return;
  data.rlim_cur = std::min(most, data.rlim_max);
  setrlimit(RLIMIT_DATA, &data);
}

}  // namespace

void begin() {
  isOn = true;
  limitTo(budget::memory);
}

Lifted::Lifted() {
  if (isOn) limitTo(RLIM_INFINITY);
}
Lifted::~Lifted() {
  if (isOn) limitTo(budget::memory);
}

}  // namespace engine::memory_limit
