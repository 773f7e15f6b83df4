#include "server/store.h"

#include <fstream>

#include "game_test.h"
#include "refusing_disk.h"

using namespace engine;

namespace {

struct Note {
  int pages = 0;
  std::string text;
  FIELDS(pages, text)
};

struct Shelf {
  std::string label;
  int room = 7;
  std::vector<Note> notes;
  std::map<std::string, Note> marked;
  FIELDS(label, room, notes, marked)
};

struct StoreTest : GameTest {
  const Path file = folder.path / "server" / "all.sqlite", older = folder.path / "server" / "notes";

  std::map<std::string, int> pagesKept() const {
    Database database(file);
    std::map<std::string, int> pages;
    const Store<Note> notes(database, "notes", older);
    for (const auto& [key, note] : notes.all()) pages[key] = note.pages;
    return pages;
  }
  std::map<std::string, std::string> filesIn(const Path& place) const {
    std::map<std::string, std::string> files;
    for (const std::string& name : listFiles(place, "*")) files[name] = *readFile(place / name);
    return files;
  }
};

using Pages = std::map<std::string, int>;

}  // namespace

TEST_F(StoreTest, RecordsOutliveTheServerWhateverTheirKeys) {
  {
    Database database(file);
    Store<Note> store(database, "notes", older);
    for (const char* key : {"../../outside", "마렌", "", "'; DROP TABLE notes; --", "gone"}) store.save(key, {1});
    store.save("마렌", {2});
    store.erase("gone");
  }
  EXPECT_EQ(pagesKept(), (Pages{{"", 1}, {"'; DROP TABLE notes; --", 1}, {"../../outside", 1}, {"마렌", 2}}));
  EXPECT_EQ(listFiles(file.parent_path(), "*"), std::vector<std::string>{"all.sqlite"});
}

TEST_F(StoreTest, WhatOlderVersionsKeptComesAlongOnceAndStaysBeside) {
  writeFile(older / "1.json", R"({"key":"a","record":{"pages":1}})");
  writeFile(older / "2.json", R"({"key":"b","record":{"pages":"many","text":"kept"}})");
  writeFile(older / "3.json", R"({"key":"torn","rec)");
  std::filesystem::create_directory(older / "4.json");  // can't be read
  const auto before = filesIn(older);
  EXPECT_EQ(pagesKept(), (Pages{{"a", 1}, {"b", 0}}));
  EXPECT_EQ(filesIn(older), before);
  {
    Database database(file);
    Store<Note> store(database, "notes", older);
    store.erase("a");
  }
  EXPECT_EQ(pagesKept(), (Pages{{"b", 0}})) << "what is gone stays so";
}

TEST_F(StoreTest, OneBadEntryCostsOnlyItself) {
  {
    Database database(file);
    Store<std::string> texts(database, "notes", older);
    texts.save("a", "a text where a record should be");
    Store<std::map<std::string, std::string>> shelves(database, "shelves", older);
    shelves.save("a", {{"label", "!"}, {"room", "wide"}});
  }
  for (int start = 0; start < 2; ++start) {
    Database database(file);
    EXPECT_EQ((Store<Note>(database, "notes", older).all().size()), 0u);
    const Store<Shelf> shelves(database, "shelves", older);
    ASSERT_TRUE(shelves.find("a"));
    EXPECT_EQ(toJson(*shelves.find("a")), R"({"label":"!","room":7,"notes":[],"marked":{}})");
    EXPECT_EQ(listFiles(file.parent_path(), "*.damaged").size(), 2u) << "the damaged text is kept";
  }
}

TEST_F(StoreTest, ADamagedFileIsKeptAndCostsOnlyWhatCannotBeRead) {
  constexpr int many = 100;
  {
    Database database(file);
    Store<Note> store(database, "notes", older);
    for (int i = 0; i < many; ++i) store.save(std::to_string(i), {i, std::string(3000, 'x')});
  }
  const std::string whole = *readFile(file);
  std::string damaged = whole;
  damaged.replace(damaged.size() / 2, 5000, std::string(5000, '\xEE'));
  writeFile(file, damaged);
  const std::size_t left = pagesKept().size();
  EXPECT_GT(left, many * 9 / 10u);
  EXPECT_LT(left, std::size_t(many));
  EXPECT_EQ(readFile(Path(file) += ".damaged-1"), damaged);
  EXPECT_EQ(pagesKept().size(), left);

  writeFile(file, "no database at all, but longer than nothing");
  writeFile(older / "1.json", R"({"key":"a","record":{"pages":1}})");
  EXPECT_EQ(pagesKept(), (Pages{{"a", 1}}));
  EXPECT_TRUE(fileExists(Path(file) += ".damaged-2"));
}

TEST_F(StoreTest, AStartThatBreaksOffLeavesNothing) {
  Database database(file);
  std::optional<Transaction> start(std::in_place, database, Transaction::Memory::MayGo);
  Store<Note>(database, "notes", older).save("a", {1});
  start.reset();
  EXPECT_TRUE((Store<Note>(database, "notes", older).all().empty()));
}

// What one change does happens whole or not at all, except for what may wait.
TEST_F(StoreTest, WhatTheDiskRefusesHasNotHappened) {
  RefusingDisk disk;
  std::vector<std::string> told;
  int remembered = 1;
  {
    Database database(file);
    Store<Note> notes(database, "notes", older);
    Store<Note> others(database, "others", older);
    notes.save("a", {1});
    const auto change = [&] {
      Transaction whole(database);
      notes.save("a", {2});
      notes.erase("a");
      others.save("b", {2});
      database.protect(remembered);
      remembered = 2;
      database.afterwards([&] { told.emplace_back("changed"); });
      whole.commit();
    };
    disk.refuseAll();
    EXPECT_THROW(change(), NotSaved);
    EXPECT_EQ(notes.find("a")->pages, 1);
    EXPECT_FALSE(others.find("b"));
    EXPECT_EQ(remembered, 1);
    EXPECT_TRUE(told.empty());

    others.save("seen", {3}, Saving::WithTheNext);
    EXPECT_EQ(others.find("seen")->pages, 3);
    EXPECT_THROW(others.save("seen", {4}), NotSaved);
    EXPECT_EQ(others.find("seen")->pages, 3);

    disk.obey();
    change();
    EXPECT_EQ(remembered, 2);
    EXPECT_EQ(told.size(), 1u);
  }
  Database database(file);
  EXPECT_TRUE((Store<Note>(database, "notes", older).all().empty()));
  EXPECT_EQ((Store<Note>(database, "others", older).all().size()), 2u) << "what had to wait is kept by now";
}
