#include "server/store.h"

#include <thread>

#include "game_test.h"
#include "refusing_disk.h"
#include "server/database_connection.h"
#include "server/database_copies.h"
#include "server/database_repair.h"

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

// A player as two versions know him. The newer one has more fields at every depth, and keeps gold in a purse.
struct Hero {
  int id = 0, rank = 0;
  FIELDS(id, rank)
};
struct Player {
  int gold = 0;
  std::vector<Hero> heroes;
  std::map<std::string, Hero> best;
  std::array<Hero, 2> pair;
  std::optional<Hero> guest;
  FIELDS(gold, heroes, best, pair, guest)
};
struct LaterHero {
  int id = 0, rank = 0, stars = 0;
  FIELDS(id, rank, stars)
};
struct Purse {
  int coins = 0;
  FIELDS(coins)
};
struct LaterPlayer {
  Purse gold;
  std::string mood;
  std::vector<LaterHero> heroes;
  std::map<std::string, LaterHero> best;
  std::array<LaterHero, 2> pair;
  std::optional<LaterHero> guest;
  FIELDS(gold, mood, heroes, best, pair, guest)
};

struct StoreTest : GameTest {
  const Path file = folder.path / "server" / "notes.sqlite", older = folder.path / "server" / "notes";

  std::map<std::string, int> pagesKept() const {
    Database database(file);
    std::map<std::string, int> pages;
    const Store<Note> notes(database, "notes", older);
    for (const auto& [key, note] : notes.all()) pages[key] = note.pages;
    return pages;
  }
  std::map<std::string, std::string> filesIn(const Path& place) const {
    std::map<std::string, std::string> files;
    for (const std::string& name : listFiles(place, "*.json")) files[name] = *readFile(place / name);
    return files;
  }
  void copyNow() const { EXPECT_TRUE(DatabaseCopies(file).make(openDatabase(file).get())); }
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
  EXPECT_EQ(listFiles(file.parent_path(), "*"), std::vector<std::string>{"notes.sqlite"});
}

TEST_F(StoreTest, TheFileAloneIsWholeAfterTheServerAlsoWhileAnotherProgramLooksOn) {
  const Path alone = folder.path / "alone" / file.filename();
  pagesKept();
  const Connection onlooker = openDatabase(file);
  {
    Database database(file);
    Store<Note>(database, "notes", older).save("a", {1});
  }
  std::filesystem::create_directories(alone.parent_path());
  std::filesystem::copy(file, alone);
  Database database(alone);
  EXPECT_TRUE((Store<Note>(database, "notes", older).find("a")));
}

TEST_F(StoreTest, WhatOlderVersionsKeptComesAlongOnceAndStaysBeside) {
  writeFile(older / "1.json", R"({"key":"a","record":{"pages":1}})");
  writeFile(older / "2.json", R"({"key":"b","record":{"pages":"many","text":"kept"}})");
  writeFile(older / "3.json", R"({"key":"torn","rec)");
  const auto before = filesIn(older);
  EXPECT_EQ(pagesKept(), (Pages{{"a", 1}, {"b", 0}}));
  EXPECT_EQ(filesIn(older), before);
  {
    Database database(file);
    Store<Note> store(database, "notes", older);
    store.erase("a");
  }
  EXPECT_EQ(pagesKept(), (Pages{{"b", 0}})) << "what is gone stays so";
  std::filesystem::remove(file);
  EXPECT_EQ(pagesKept(), Pages()) << "also without the database";
}

// Nobody would look for it again.
TEST_F(StoreTest, WhatCannotBeReadOfAnOlderVersionStopsTheStart) {
  writeFile(older / "1.json", R"({"key":"a","record":{"pages":1}})");
  const Path blocked = older / "2.json";
  std::filesystem::create_symlink("/proc/self/mem", blocked);  // begins with nothing: reading fails as on a bad disk
  for (int start = 0; start < 2; ++start) try {
      pagesKept();
      ADD_FAILURE() << "it starts";
    } catch (const CannotOpen& problem) {
      EXPECT_EQ(problem.file, blocked);
    }
  std::filesystem::remove(blocked);
  writeFile(blocked, R"({"key":"b","record":{"pages":2}})");
  EXPECT_EQ(pagesKept(), (Pages{{"a", 1}, {"b", 2}}));
}

TEST_F(StoreTest, WhatAnOlderVersionKeptWaitsForADiskThatTakesIt) {
  writeFile(older / "1.json", R"({"key":"a","record":{"pages":1}})");
  {
    RefusingDisk disk;
    Database database(file);
    disk.refuseAll();
    EXPECT_THROW((Store<Note>(database, "notes", older)), DatabaseFailure);
  }
  EXPECT_EQ(pagesKept(), (Pages{{"a", 1}}));
}

TEST_F(StoreTest, OneBadEntryCostsOnlyItself) {
  {
    Database database(file);
    Store<std::string> texts(database, "notes", older);
    texts.save("a", "a text where a record should be");
    Store<std::map<std::string, std::string>> shelves(database, "shelves", older);
    shelves.save("a", {{"label", "!"}, {"room", "wide"}});
    using Texts = std::map<std::string, std::string>;
    Store<std::map<std::string, std::map<std::string, Texts>>> marked(database, "marked", older);
    marked.save("a", {{"marked", {{"torn", {{"pages", "many"}}}, {"whole", {{"text", "!"}}}}}});
  }
  for (int start = 0; start < 2; ++start) {
    Database database(file);
    EXPECT_EQ((Store<Note>(database, "notes", older).all().size()), 0u);
    const Store<Shelf> shelves(database, "shelves", older);
    ASSERT_TRUE(shelves.find("a"));
    EXPECT_EQ(toJson(*shelves.find("a")), R"({"label":"!","room":7,"notes":[],"marked":{}})");
    const Store<Shelf> marked(database, "marked", older);
    ASSERT_TRUE(marked.find("a"));
    EXPECT_EQ(marked.find("a")->marked.size(), 1u);
    EXPECT_EQ(listFiles(file.parent_path(), "*.damaged").size(), 1u) << "the damaged text is kept";
  }
}

TEST_F(StoreTest, WhoeverGoesBackAVersionAndForwardAgainLosesNothing) {
  const LaterHero maren{1, 10, 3}, tobin{2, 20, 4}, second{1, 11, 5};
  {
    Database database(file);
    Store<LaterPlayer>(database, "players", older)
        .save("Rowan", {{500}, "merry", {maren, tobin, second}, {{"a", maren}, {"b", tobin}}, {maren, tobin}, maren});
  }
  for (const int rank : {30, 40}) {
    Database database(file);
    Store<Player> players(database, "players", older);
    Player player = *players.find("Rowan");
    EXPECT_EQ(player.gold, rank - 30) << "what this version has saved itself";
    player.gold += 10;
    if (rank == 30) {
      player.heroes.erase(player.heroes.begin() + 1);  // Tobin leaves, and the others follow
      player.heroes.push_back({3, 1});
      player.best.erase("b");
    }
    player.heroes[1].rank = rank;
    player.pair[1].id = 7;
    players.save("Rowan", player);
  }
  Database database(file);
  const Store<LaterPlayer> players(database, "players", older);
  EXPECT_EQ(
      toJson(*players.find("Rowan")),
      R"({"gold":{"coins":500},"mood":"merry","heroes":[{"id":1,"rank":10,"stars":3},)"
      R"({"id":1,"rank":40,"stars":5},{"id":3,"rank":1,"stars":0}],"best":{"a":{"id":1,"rank":10,"stars":3}},)"
      R"("pair":[{"id":1,"rank":10,"stars":3},{"id":7,"rank":20,"stars":4}],"guest":{"id":1,"rank":10,"stars":3}})");
}

// A day after the copy: one has left, one has come, all others have gone on.
TEST_F(StoreTest, DamageCostsADayAtMost) {
  constexpr int many = 100;
  const auto write = [&](const std::string& bytes) {
    std::filesystem::remove_all(file.parent_path());
    std::filesystem::create_directories(file.parent_path());
    if (!bytes.empty()) writeFile(file, bytes);
  };
  {
    Database database(file);
    Store<Note> store(database, "notes", older);
    Store<Note>(database, "others", older).save("a", {1});
    for (int i = 0; i < many; ++i) store.save(std::to_string(i), {1, std::string(3000, 'x')});
  }
  copyNow();
  const Path copies = DatabaseCopies(file).all().front().parent_path(), keptCopies = folder.path / "copies";
  std::filesystem::copy(copies, keptCopies);
  {
    Database database(file);
    Store<Note> store(database, "notes", older);
    store.erase("0");
    for (int i = 1; i <= many; ++i) store.save(std::to_string(i), {2, std::string(3000, 'x')});
  }
  const std::string whole = *readFile(file);
  constexpr std::size_t page = 4096;
  const auto rootOf = [&](const std::string& table) {
    const Connection opened = openDatabase(file);
    const Statement root(opened.get(), "SELECT rootpage FROM sqlite_master WHERE name = '" + table + "'");
    return root.step() ? std::size_t(root.number(0) - 1) * page : 0;
  };
  const std::size_t notes = rootOf("notes"), others = rootOf("others"), index = rootOf("sqlite_autoindex_notes_1");
  const auto without = [&](std::size_t begin, std::size_t length) {
    return std::string(whole).replace(begin, length, std::string(length, '\xEE'));
  };

  // The number of the last row stands in front of its text, and tells how far to look for others.
  const std::size_t lastRow = whole.rfind("100{\"pages\"");

  enum Left { Newest, Most, Copied, None, Refused };
  const struct {
    const char* lost;
    std::string bytes;
    Left withCopy, alone;
  } cases[] = {
      {"a page of the notes", without(whole.size() / 2 / page * page, page), Most, Most},
      {"another table", without(others, page), Newest, Newest},
      {"a letter of the index", without(whole.find("42", index), 1), Most, Newest},
      {"the last row's number", without(lastRow - 16, 32), Most, Most},
      {"the table's entry", without(whole.find("CREATE TABLE notes") + 7, 5), Copied, Refused},
      {"the table's name", without(whole.find("CREATE TABLE notes") - 8, 16), Copied, Refused},
      {"the first bytes", without(0, 16), Copied, Refused},
      {"the first page", without(0, page), Copied, Refused},
      {"the table's root", without(notes, page), Copied, Refused},
      {"the second half", whole.substr(0, whole.size() / 2), Most, Most},
      {"all but a line", "no database at all, but longer than nothing", Copied, Refused},
      {"the content", std::string(1, ' '), Copied, None},
      {"the file", "", Copied, None},
  };
  for (const bool isCopied : {true, false})
    for (const auto& [lost, bytes, withCopy, alone] : cases) {
      SCOPED_TRACE(std::string(lost) + (isCopied ? ", with a copy" : ""));
      write(bytes);
      if (isCopied) std::filesystem::copy(keptCopies, copies);
      writeFile(older / "1.json", R"({"key":"of an older version","record":{"pages":1}})");
      writeFile(older / "taken-over.txt", "");
      const Left left = isCopied ? withCopy : alone;
      if (left == Refused) {
        EXPECT_THROW(pagesKept(), CannotOpen);
        EXPECT_EQ(readFile(file), bytes);
        setAside(file);
        EXPECT_EQ(pagesKept(), Pages());
        continue;
      }
      const Pages kept = pagesKept();
      const auto newest = std::ranges::count(kept, 2, &Pages::value_type::second);
      if (left == None) EXPECT_TRUE(kept.empty());
      if (left == Newest) EXPECT_EQ(newest, many);
      if (left == Most) EXPECT_GT(newest, many / 4);
      if (left == Copied) EXPECT_EQ(newest, 0);
      if (isCopied && left != Most) EXPECT_EQ(kept.size(), std::size_t(many));
      if (isCopied) EXPECT_GE(kept.size(), std::size_t(many)) << "at most, somebody is back who had left";
      if (!bytes.empty() && left != None) EXPECT_EQ(readFile(Path(file) += ".damaged-1"), bytes);
      EXPECT_EQ(pagesKept(), kept);
    }
}

// A copy that was put in its place by hand can be kept from every reader.
TEST_F(StoreTest, AFileThatAnotherProgramHasIsWaitedForAndNotReplaced) {
  {
    Database database(file);
    Store<Note>(database, "notes", older).save("a", {1});
  }
  copyNow();
  {
    const Connection another = openDatabase(file, "PRAGMA journal_mode = DELETE");
    run(another.get(), "UPDATE notes SET record = '{\"pages\":2}'; BEGIN EXCLUSIVE");
    EXPECT_THROW(pagesKept(), InUse);
  }
  EXPECT_EQ(pagesKept(), (Pages{{"a", 2}}));
}

// As to a disk that isn't mounted yet.
TEST_F(StoreTest, ALinkThatLeadsNowhereIsNotReplacedAndWhatItLeadsToIsMendedThere) {
  const Path disk = folder.path / "disk", away = folder.path / "away", kept = disk / "players.sqlite";
  std::filesystem::create_directories(disk);
  std::filesystem::create_directories(file.parent_path());
  std::filesystem::create_symlink("../disk/players.sqlite", file);
  const auto save = [&](int pages) {
    Database database(file);
    Store<Note>(database, "notes", older).save("a", {pages});
  };
  save(1);
  copyNow();
  save(2);
  std::filesystem::rename(disk, away);
  EXPECT_THROW(pagesKept(), std::runtime_error);
  std::filesystem::create_directories(disk);
  EXPECT_THROW(pagesKept(), std::runtime_error) << "where a disk is mounted, there is a folder without it, too";
  std::filesystem::remove(disk);
  std::filesystem::rename(away, disk);
  EXPECT_EQ(pagesKept(), (Pages{{"a", 2}}));

  std::filesystem::rename(kept, away);
  std::filesystem::create_symlink("/proc/self/mem", kept);  // as on a bad disk
  try {
    pagesKept();
    ADD_FAILURE() << "it starts";
  } catch (const CannotOpen& problem) {
    EXPECT_EQ(problem.file, file) << "where a copy takes its place";
  }
  std::filesystem::rename(away, kept);

  writeFile(kept, "damaged");
  EXPECT_EQ(pagesKept(), (Pages{{"a", 1}}));
  EXPECT_TRUE(std::filesystem::is_symlink(file));
  EXPECT_EQ(readFile(Path(kept) += ".damaged-1"), "damaged");

  std::filesystem::remove(kept);
  std::filesystem::remove_all(file.parent_path() / "copies");
  {
    Database database(file);
    Store<Note>(database, "others", older).save("a", {1});
  }
  copyNow();  // which knows of no notes
  writeFile(kept, "damaged");
  try {
    pagesKept();
    ADD_FAILURE() << "it starts";
  } catch (const CannotOpen& problem) {
    setAside(problem.file);
  }
  EXPECT_EQ(pagesKept(), Pages()) << "whoever begins anew can start";
}

// By whatever way each comes to them.
TEST_F(StoreTest, TwoServersDoNotShareTheirAccounts) {
  const Path link = folder.path / "another" / file.filename();
  std::filesystem::create_directories(link.parent_path());
  std::filesystem::create_symlink(file, link);
  {
    Database database(file);
    EXPECT_THROW(Database{link}, InUse);
    Store<Note>(database, "notes", older).save("a", {1});
  }
  EXPECT_NO_THROW(Database{link});
}

TEST_F(StoreTest, ACopyThatCannotBeOpenedLeavesItToAnOlderOne) {
  {
    Database database(file);
    Store<Note>(database, "notes", older).save("a", {1});
  }
  copyNow();
  std::filesystem::create_symlink("/proc/self/mem", file.parent_path() / "copies" / "00002-2026-06-10.sqlite");
  std::filesystem::remove(file);
  EXPECT_EQ(pagesKept(), (Pages{{"a", 1}}));
}

// After a kill the last changes lie in the log. Over a copy they would be damage, whoever has made it and put it there.
TEST_F(StoreTest, TheLogOfALostFileIsNotTakenForThatOfItsCopy) {
  const Path killed = folder.path / "killed", players = folder.path / "player's own copy";
  {
    Database database(file);
    Store<Note> notes(database, "notes", older);
    for (int i = 0; i < 50; ++i) notes.save(std::to_string(i), {1, std::string(3000, 'x')});
  }
  std::filesystem::copy(file, players);
  copyNow();
  {
    Database database(file);
    Store<Note> notes(database, "notes", older);
    for (int i = 0; i < 50; ++i) i % 2 ? notes.erase(std::to_string(i)) : notes.save(std::to_string(i), {2});
    std::filesystem::copy(file.parent_path(), killed, std::filesystem::copy_options::recursive);
  }
  const Path servers = DatabaseCopies(killed / file.filename()).all().front();
  for (const Path& putThere : {Path(), servers, players}) {
    std::filesystem::remove_all(file.parent_path());
    std::filesystem::copy(killed, file.parent_path(), std::filesystem::copy_options::recursive);
    std::filesystem::remove(file);
    if (!putThere.empty()) std::filesystem::copy(putThere, file);
    EXPECT_EQ(std::ranges::count(pagesKept(), 1, &Pages::value_type::second), 50) << putThere;
    EXPECT_TRUE(fileExists(Path(file) += "-wal.damaged-1")) << "under a name that no damaged file gets";
  }
}

TEST_F(StoreTest, ADamagedTextComesFromACopy) {
  const auto keep = [&](const std::string& text) {
    const Connection opened = openDatabase(file);
    run(opened.get(), "UPDATE notes SET record = '" + text + "' WHERE key = 'a'");
  };
  {
    Database database(file);
    Store<Note>(database, "notes", older).save("a", {3});
  }
  copyNow();
  keep("{\"pages\":4");
  copyNow();
  EXPECT_EQ(pagesKept(), (Pages{{"a", 3}}));
  EXPECT_EQ(pagesKept(), (Pages{{"a", 3}}));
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
    EXPECT_THROW(change(), DatabaseFailure);
    EXPECT_EQ(notes.find("a")->pages, 1);
    EXPECT_FALSE(others.find("b"));
    EXPECT_EQ(remembered, 1);
    EXPECT_TRUE(told.empty());

    others.save("seen", {3}, Saving::WithTheNext);
    EXPECT_EQ(others.find("seen")->pages, 3);
    EXPECT_THROW(others.save("seen", {4}), DatabaseFailure);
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

TEST_F(StoreTest, AServerStartsOnAFullDisk) {
  {
    Database database(file);
    Store<Note>(database, "notes", older).save("a", {1});
  }
  RefusingDisk disk;
  disk.leave(0);
  EXPECT_EQ(pagesKept(), (Pages{{"a", 1}}));
}

// Its write-ahead log grows to megabytes where it may.
TEST_F(StoreTest, ASmallDiskIsUsedToItsEnd) {
  RefusingDisk disk;
  Database database(file);
  Store<Note> notes(database, "notes", older);
  notes.save("a", {0, std::string(10'000, 'x')});
  disk.leave(600'000);
  for (int i = 1; i < 200; ++i) notes.save("a", {i, std::string(10'000, 'x')});
  EXPECT_EQ(notes.find("a")->pages, 199);
}

TEST_F(StoreTest, OnlyAFullDiskTakesTheCopies) {
  RefusingDisk disk;
  Database database(file);
  Store<Note> notes(database, "notes", older);
  notes.save("a", {1});
  for (int i = 0; i < 2; ++i) copyNow();
  for (const int cause : {EIO, ENOSPC}) {
    disk.leave(0);
    disk.cause = cause;
    EXPECT_THROW(notes.save("b", {1, std::string(1'000'000, 'x')}), DatabaseFailure);
    EXPECT_EQ(DatabaseCopies(file).all().size(), cause == EIO ? 2u : 1u);
  }
}

// Meanwhile the write-ahead log can't begin anew, and takes all the room there is. What it gives back others may take.
TEST_F(StoreTest, OnceNobodyLooksOnAFullDiskIsUsedAgain) {
  for (const bool hasOthers : {true, false}) {
    SCOPED_TRACE(hasOthers);
    std::filesystem::remove_all(file.parent_path());
    RefusingDisk disk;
    Database database(file);
    Store<Note> notes(database, "notes", older);
    const auto save = [&](int first, int last) {
      for (int i = first; i <= last; ++i) notes.save(std::to_string(i), {i, std::string(10'000, 'x')});
    };
    save(0, 0);
    disk.leave(1'000'000, hasOthers);
    {
      const Connection onlooker = openDatabase(file);
      const Statement all(onlooker.get(), "SELECT key FROM notes");
      EXPECT_TRUE(all.step());
      EXPECT_THROW(save(1, 1000), DatabaseFailure);
    }
    notes.save("0", {1});
    EXPECT_EQ(notes.find("0")->pages, 1);
    if (!hasOthers) save(2000, 2010);
  }
}

// What was written before a flush that fails stands in the write-ahead log.
TEST_F(StoreTest, WhatTheDiskRefusesHasNotHappenedAfterAKillEither) {
  RefusingDisk disk;
  const Path killed = folder.path / "killed";
  for (int refused = 1; refused < 8; ++refused) {
    Database database(file);
    Store<Note> notes(database, "notes", older);
    notes.save("a", {0, std::to_string(refused)});
    disk.refuse(refused);
    const auto save = [&] { notes.save("a", {1, std::string(10'000, 'x')}); };
    try {
      save();
    } catch (const DatabaseFailure&) {
    }
    disk.obey();
    const int pages = notes.find("a")->pages;
    std::filesystem::remove_all(killed);
    std::filesystem::copy(file.parent_path(), killed);
    Database found(killed / file.filename());
    EXPECT_EQ((Store<Note>(found, "notes", older).find("a")->pages), pages) << "without write " << refused;
  }
}

// One a day while it runs, and the last five stay.
TEST_F(StoreTest, EachDayIsCopied) {
  Date now(2026, 6, 10, 12);
  setWallClock([&now] { return now; });
  const DatabaseCopies copies(file);
  Database database(file);
  Store<Note> notes(database, "notes", older);
  database.passTime();
  now = now + std::chrono::hours(2);
  database.passTime(false);
  database.passTime();
  EXPECT_TRUE(copies.all().empty()) << "there is nothing to lose yet";
  for (int day = 1; day <= 7; ++day) {
    notes.save("a", {day});
    now = now + std::chrono::days(1);
    const std::string date = toIsoText(now).substr(0, 10);
    const auto isCopied = [&] {
      const std::vector<Path> all = copies.all();
      return !all.empty() && all.front().stem().string().ends_with(date);
    };
    while (!isCopied()) database.passTime();
  }
  setWallClock({});
  ASSERT_EQ(copies.all().size(), 5u);
  EXPECT_EQ(copies.all().front().filename(), "00007-2026-06-17.sqlite");
  Database latest(copies.all().front());
  EXPECT_EQ((Store<Note>(latest, "notes", older).find("a")->pages), 7);
}

TEST_F(StoreTest, AClockThatWasWrongPushesNoCopiesOut) {
  Date now;
  setWallClock([&now] { return now; });
  const auto copyOn = [&](Date date) {
    now = date;
    copyNow();
  };
  pagesKept();
  for (int day = 10; day <= 14; ++day) copyOn(Date(2026, 6, day));
  for (const int year : {1999, 2000, 2001, 2027}) {
    copyOn(Date(year, 1, 1));
    copyOn(Date(2026, 6, 14));
  }
  setWallClock({});
  std::set<std::string> days;
  for (const Path& copy : DatabaseCopies(file).all()) days.insert(copy.stem().string().substr(6));
  EXPECT_EQ(days, (std::set<std::string>{"2026-06-11", "2026-06-12", "2026-06-13", "2026-06-14", "2027-01-01"}));
}

TEST_F(StoreTest, AllIsCopiedBeforeAnotherVersionWrites) {
  Date now(2026, 6, 10, 12);
  setWallClock([&now] { return now; });
  const DatabaseCopies copies(file);
  pagesKept();
  EXPECT_TRUE(copies.all().empty());
  {
    Database database(file);
    Store<Note>(database, "notes", older).save("a", {1});
  }
  const auto changeVersion = [&] { run(openDatabase(file).get(), "PRAGMA user_version = 1"); };
  changeVersion();
  for (int start = 0; start < 2; ++start) pagesKept();
  EXPECT_EQ(copies.all().size(), 1u);

  now = now + std::chrono::days(1);
  for (int start = 0; start < 7; ++start) {
    changeVersion();
    pagesKept();
  }
  setWallClock({});
  std::vector<std::string> kept;
  for (const Path& copy : copies.all()) kept.push_back(copy.stem());
  EXPECT_EQ(kept, (std::vector<std::string>{"00008-2026-06-11", "00002-2026-06-11", "00001-2026-06-10"}));
}
