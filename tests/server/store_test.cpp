#include "server/store.h"

#include "game_test.h"

using namespace engine;

namespace {

struct Note {
  int pages = 0;
  FIELDS(pages)
};

struct Shelf {
  std::string label;
  int room = 7;
  std::vector<Note> notes;
  std::map<std::string, Note> marked;
  FIELDS(label, room, notes, marked)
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

TEST_F(StoreTest, OneBadEntryCostsOnlyItself) {
  const Path shelf = folder.path / "shelf";
  writeFile(shelf / "old.json", R"({"key":"a","record":{"label":")"
                                "\xFF"
                                R"(!","room":"wide","notes":[{"pages":1},
      {"pages":"many"},{"pages":3}],"marked":{"x":{"pages":[]},"y":{"pages":5}}}})");
  for (int start = 0; start < 2; ++start) {
    const Store<Shelf> store(shelf);
    ASSERT_TRUE(store.find("a"));
    EXPECT_EQ(
        toJson(*store.find("a")),
        "{\"label\":\"\uFFFD!\",\"room\":7,\"notes\":[{\"pages\":1},{\"pages\":3}],\"marked\":{\"y\":{\"pages\":5}}}");
    EXPECT_EQ(listFiles(shelf, "*").size(), 2u) << "the damaged file is kept";
  }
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
