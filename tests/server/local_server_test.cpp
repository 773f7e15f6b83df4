#include "server/local_server.h"

#include <gtest/gtest.h>

#include "engine/data/pack.h"
#include "engine/temporary_folder.h"

using namespace engine;

// Two clients may run on one machine.
TEST(LocalServer, TakesAnotherPortIfInUse) {
  const LocalServer first({}, 0);
  const int taken = std::stoi(first.address().substr(first.address().rfind(':') + 1));
  const LocalServer second({}, taken);
  EXPECT_NE(second.address(), first.address());
  try {
    const LocalServer third({}, taken, LocalServer::WithoutPort::Throw);
    ADD_FAILURE() << "two servers have one port";
  } catch (const std::runtime_error& problem) {
    EXPECT_EQ(problem.what(), "port " + std::to_string(taken) + " is in use");
  }
}

// A new build can replace the package files while the server runs.
TEST(LocalServer, KeepsPackagesReadAtStart) {
  const TemporaryFolder folder;
  const Path source = folder.path / "source", packed = folder.path / "packed";
  const auto build = [&](const std::string& text) {
    writeFile(source / "tables" / "unit.csv", text);
    packContent(source, packed);
  };
  build("old");
  const PatchFiles offered(packed);
  const auto answers = [&] {
    std::string all;
    for (const char* const name : {"version.json", "content/AssetBundles", "content/filesize.json", "content/tables"})
      all += offered({.path = std::string(PatchFiles::path) + name}).body + "\n";
    return all + *offered.package("tables")->read("unit.csv");
  };
  const std::string before = answers();
  build("new and longer");
  EXPECT_EQ(answers(), before);
  std::filesystem::remove_all(packed);
  EXPECT_EQ(answers(), before);
}
