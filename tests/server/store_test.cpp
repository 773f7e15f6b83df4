#include "server/store.h"

#include "game_test.h"

using namespace engine;

namespace {

struct Note {
  int pages = 0;
  FIELDS(pages)
};

using StoreTest = GameTest;

}  // namespace

TEST_F(StoreTest, RecordsOutliveTheServerWhateverTheirKeys) {
  const Path shelf = folder.path / "shelf";
  {
    Store<Note> store(shelf);
    for (const char* key : {"../../outside", "마렌", "", "gone"}) store.save(key, {1});
    store.save("마렌", {2});
    store.erase("gone");
  }
  writeFile(shelf / "torn.json", R"({"key":"torn","rec)");
  const Store<Note> store(shelf);
  EXPECT_EQ(toJson(store.all()), R"({"":{"pages":1},"../../outside":{"pages":1},"마렌":{"pages":2}})");
  EXPECT_EQ(listFiles(shelf, "*.json").size(), 3u);
  EXPECT_TRUE(fileExists(shelf / "torn.json.damaged"));
}

TEST_F(StoreTest, WhatTheDiskRefusesDoesNotCount) {
  const Path shelf = folder.path / "shelf";
  Store<Note> store(shelf);
  store.save("a", {1});
  std::filesystem::remove_all(shelf);
  writeFile(shelf, "no folder");
  EXPECT_ANY_THROW(store.save("a", {2}));
  EXPECT_EQ(store.find("a")->pages, 1);
}
