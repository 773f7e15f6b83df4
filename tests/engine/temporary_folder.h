#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/base/files.h"

// A folder for one test, empty at first and gone afterwards.
struct TemporaryFolder {
  const engine::Path path = engine::Path(testing::TempDir()) / ("test-" + std::to_string(getpid()));

  TemporaryFolder() {
    std::filesystem::remove_all(path);  // left by a test that was killed
    std::filesystem::create_directories(path);
  }
  ~TemporaryFolder() { std::filesystem::remove_all(path); }
  TemporaryFolder(const TemporaryFolder&) = delete;
  TemporaryFolder& operator=(const TemporaryFolder&) = delete;
};
