/*
 * Tests the store of records and the database file beneath it: what a reopened file holds after
 * saves, damage, a refusing disk or a failed transaction. A Store reads and writes one named table
 * of a Database. The tests often open a Database in a short scope and then open the file anew, so
 * that results come from the disk and not from memory. Opening a damaged or missing file brings
 * back the newest readable daily copy. Time comes from two sources: the wall clock names a copy's
 * day, and the seconds passed as arguments decide when work is due.
 */
#include "server/store.h"

#include "game_test.h"
#include "refusing_disk.h"

using namespace engine;

namespace {

// The pages tell which save has been kept, and the text gives a record the size that a test needs.
struct Note {
  int pages = 0;
  std::string text;
  FIELDS(pages, text)
};

struct StoreTest : GameTest {
  const Path file = folder.path / "server" / "notes.sqlite", copies = folder.path / "server" / "copies";

  using Pages = std::map<std::string, int>;
  // Opens the file anew, as a restart would, which also restores a damaged file from a copy.
  // Records that can't be read as a Note are missing from the result.
  Pages pagesKept() const {
    Database database(file);
    Pages pages;
    const Store<Note> notes(database, "notes");
    for (const auto& [key, note] : notes.all()) pages[key] = note.pages;
    return pages;
  }
  // The database is closed on return, so a test can then read, overwrite or remove the file as a
  // whole.
  void save(const std::string& key, const Note& note) const {
    Database database(file);
    Store<Note>(database, "notes").save(key, note);
  }
  // A newly opened database makes a copy at time 0 only if the day has none yet, so a second call
  // on the same day leaves the first copy as it is.
  void copyNow() const { Database(file).copyRegularly(0); }
};

}  // namespace

TEST_F(StoreTest, RecordsPersistWithAnyKey) {
  {
    Database database(file);
    Store<Note> store(database, "notes");
    // The keys look like a path, like a statement and like nothing, and each must come back as
    // plain data. The second save of 마렌 replaces the first, so one record with 2 pages is left.
    for (const char* key : {"../../outside", "마렌", "", "'; DROP TABLE notes; --", "gone"}) store.save(key, {1});
    store.save("마렌", {2});
    store.erase("gone");
  }
  EXPECT_EQ(pagesKept(), (Pages{{"", 1}, {"'; DROP TABLE notes; --", 1}, {"../../outside", 1}, {"마렌", 2}}));
  EXPECT_EQ(listFiles(file.parent_path(), "notes*"), std::vector<std::string>{"notes.sqlite"}) << "it can be copied";
}

TEST_F(StoreTest, UnreadableRecordStays) {
  const std::string text = "a text where a record should be";
  {
    // Puts strings into the table that is read as notes below, so these two records can't be read
    // there, while b can.
    Database database(file);
    Store<std::string>(database, "notes").save("a", text);
    Store<std::string>(database, "notes").save("gone", text);
    Store<Note>(database, "notes").save("b", {1});
  }
  EXPECT_EQ(pagesKept(), (Pages{{"b", 1}}));
  EXPECT_GT(log.count("the record a in notes can't be read"), 0);
  Database database(file);
  Store<Note> notes(database, "notes");
  // Saving over the unreadable record would lose its content, so it throws and the text is still
  // there at the end. Erasing works without reading the record.
  EXPECT_THROW(notes.save("a", {2}), DatabaseFailure);
  notes.erase("gone");
  EXPECT_EQ((Store<std::string>(database, "notes").all()), (std::map<std::string, std::string>{{"a", text}}));
}

TEST_F(StoreTest, RecordsOfFirstVersionsAreTakenOver) {
  const auto accounts = [this] {
    Database database(file);
    EXPECT_EQ(Store<std::string>(database, "clan_chats").all().size(), 1u);
    return Store<std::string>(database, "accounts").all();
  };
  const std::map<std::string, std::string> first{{"마렌", "seven"}};
  // Runs once without a database and once with one whose tables exist but are empty. Empty tables
  // mustn't be taken as a sign that the old files have been read already.
  for (const bool hasStartedSince : {false, true}) {
    std::filesystem::remove_all(file.parent_path());
    if (hasStartedSince) {  // with a version that didn't know these files
      Database database(file);
      for (const char* table : {"accounts", "clan_chats"}) Store<std::string>(database, table);
    }
    writeFile(file.parent_path() / "accounts" / "1.json", R"({"key":"마렌","record":"seven"})");
    // Ends in the middle of its key. That is logged, and the whole record beside it is taken over
    // nevertheless.
    writeFile(file.parent_path() / "accounts" / "2.json", R"({"key":"ma)");
    writeFile(file.parent_path() / "clan-chats" / "1.json", R"({"key":"1","record":"a"})");
    EXPECT_EQ(accounts(), first);
    {
      // Erases the record after it was taken over. The next opening mustn't read it from the old
      // files a second time.
      Database database(file);
      Store<std::string>(database, "accounts").erase("마렌");
    }
    EXPECT_TRUE(accounts().empty()) << "a deleted account doesn't return";
  }
  EXPECT_NE(log.all(), "") << "the second file is damaged";
}

// Copies the files while the database is open, as a killed server leaves them: the last changes are in the write-ahead
// log.
TEST_F(StoreTest, KilledServerLosesNothing) {
  const Path killed = folder.path / "killed";
  Database database(file);
  Store<Note> notes(database, "notes");
  notes.save("a", {1});
  notes.save("a", {2});
  std::filesystem::copy(file.parent_path(), killed, std::filesystem::copy_options::recursive);
  // The first database is still open, so closing hasn't merged its log. Opening the copied files
  // has to apply the log that was copied with them, or the 2 pages would be missing.
  Database found(killed / file.filename());
  EXPECT_EQ((Store<Note>(found, "notes").find("a")->pages), 2);
}

// The write-ahead log that another game has left would damage a copied database, so none may be left.
TEST_F(StoreTest, FileAloneIsCompleteAfterSeconds) {
  const Path alone = folder.path / "copied.sqlite";
  Database database(file);
  Store<Note> notes(database, "notes");
  // Two rounds, at 0 and 5 seconds, because merging has to work again after it was done once.
  // Right after the save the log isn't empty; three seconds later it is, and the file copied alone
  // has the current record.
  for (int second = 0; second < 10; second += 5) {
    notes.save("a", {second});
    database.mergeSoon(second);
    EXPECT_GT(std::filesystem::file_size(Path(file) += "-wal"), 0u);
    database.mergeSoon(second + 3);
    EXPECT_EQ(std::filesystem::file_size(Path(file) += "-wal"), 0u);
    std::filesystem::copy_file(file, alone, std::filesystem::copy_options::overwrite_existing);
    Database copied(alone);
    EXPECT_EQ((Store<Note>(copied, "notes").find("a")->pages), second);
  }
}

TEST_F(StoreTest, DamagedFileIsReplacedByCopy) {
  Date now(2026, 6, 10, 12);
  // Captures `now` by reference, so each step of `now` in the loop moves the wall clock. The clock
  // is reset after the loop, before `now` goes out of scope.
  setWallClock([&now] { return now; });
  for (int day = 1; day <= 7; ++day) {
    save("a", {day, std::string(10'000, 'x')});
    copyNow();
    now = now + std::chrono::days(1);
    writeFile(copies / "before the update.sqlite", "the user's own");
  }
  setWallClock({});
  const std::vector<std::string> days = listFiles(copies, "2026*");
  // Copies were made on seven days, from 10 to 16 June, and the newest five stay, beginning with
  // the 12th. The user's file isn't counted among them.
  EXPECT_EQ(days.size(), 5u);
  EXPECT_EQ(listFiles(copies, "*").size(), 6u) << "the user's own file stays";
  EXPECT_EQ(days.back(), "2026-06-16.sqlite");

  const std::string whole = *readFile(file), noDatabase = "no database at all, but longer than nothing";
  const std::string torn = whole.substr(0, whole.size() / 2);
  // Makes the two newest copies useless, one torn and one empty, so restoring has to go back to 15
  // June. That was the sixth day, hence the 6 pages below.
  writeFile(copies / days.back(), torn);
  writeFile(copies / "2026-06-17.sqlite", "");
  int number = 0;
  for (const std::string& damaged : {torn, noDatabase, std::string()}) {
    writeFile(file, damaged);
    {
      const Database database(file);
      EXPECT_EQ(database.restoredCopy(), "2026-06-15");
    }
    EXPECT_EQ(pagesKept(), (Pages{{"a", 6}}));
    // The damaged content is set aside under a rising number and not lost, even when it is empty.
    EXPECT_EQ(readFile(Path(file) += ".damaged-" + std::to_string(++number)), damaged);
  }
  // A missing file is restored like a damaged one. Without any copy the database starts empty, and
  // restoredCopy() is empty too.
  std::filesystem::remove(file);
  EXPECT_EQ(Database(file).restoredCopy(), "2026-06-15");
  std::filesystem::remove_all(copies);
  writeFile(file, noDatabase);
  EXPECT_EQ(Database(file).restoredCopy(), "");
  EXPECT_EQ(pagesKept(), Pages());
}

TEST_F(StoreTest, CopyIsRestoredOnceThereIsRoom) {
  save("a", {1});
  copyNow();
  writeFile(file, "no database");
  const Path obstacle = Path(file) += ".new";  // a folder with a file, in place of a full disk
  writeFile(obstacle / "file", "");
  // As long as the copy can't be put in place, opening fails and the damaged file stays untouched.
  // Starting with an empty database would look as if all records were gone.
  EXPECT_THROW(Database{file}, DatabaseFailure);
  EXPECT_EQ(readFile(file), "no database");
  std::filesystem::remove_all(obstacle);
  EXPECT_EQ(pagesKept(), (Pages{{"a", 1}}));
}

TEST_F(StoreTest, NewestCopyIsTheOneMadeLast) {
  // The second copy is made with the clock in 2037, so its name sorts last although five more
  // follow. Of the seven copies the five made last stay, 3 to 7 June 2026, and the newest has 6
  // pages.
  std::vector<int> years{2026, 2037, 2026, 2026, 2026, 2026, 2026};
  for (int day = 0; day < int(years.size()); ++day) {
    setWallClock([date = Date(years[std::size_t(day)], 6, day + 1)] { return date; });
    save("a", {day});
    copyNow();
  }
  setWallClock({});
  EXPECT_EQ(listFiles(copies, "2037*"), std::vector<std::string>());
  writeFile(file, "no database");
  EXPECT_EQ(pagesKept(), (Pages{{"a", 6}}));
}

TEST_F(StoreTest, CopyIsRenewedRegularlyButNotAtStart) {
  {
    Database database(file);
    Store<Note> notes(database, "notes");
    for (const int pages : {1, 2}) {
      notes.save("a", {pages});
      database.copyRegularly(600 * pages);
    }
  }
  // The day has a copy already, made at 1200 seconds with 2 pages. The database opened by copyNow
  // leaves it alone, so these 3 pages aren't in it.
  save("a", {3});
  copyNow();
  writeFile(file, "no database");
  EXPECT_EQ(pagesKept(), (Pages{{"a", 2}}));
}

TEST_F(StoreTest, CopyIsOnlyMadeAfterChanges) {
  {
    Database database(file);
    Store<Note> notes(database, "notes");
    for (int day = 1; day <= 4; ++day) {
      setWallClock([date = Date(2026, 6, day)] { return date; });
      // Only days 1 and 3 change anything. On days 2 and 4 enough time has passed for a copy, but
      // it would hold nothing new.
      if (day % 2 == 1) notes.save("a", {day});
      database.copyRegularly(600 * day);
    }
  }
  setWallClock({});
  EXPECT_EQ(listFiles(copies, "*"), (std::vector<std::string>{"2026-06-01.sqlite", "2026-06-03.sqlite"}));
}

TEST_F(StoreTest, FailedCopyLeavesNothingAndIsTriedAgain) {
  RefusingDisk disk;
  // The long text spreads the copy over many writes, so the disk can refuse while it is being
  // made.
  save("a", {1, std::string(100'000, 'x')});
  disk.refuse(10);
  copyNow();
  EXPECT_EQ(listFiles(copies, "*"), std::vector<std::string>());
  {
    Database database(file);
    disk.refuse(10);
    // The copy at 0 fails like the one before, and the one at 600 succeeds. That makes one copy
    // and two errors in the log.
    for (const double time : {0, 600}) database.copyRegularly(time);
  }
  EXPECT_EQ(listFiles(copies, "*").size(), 1u);
  forwardThreadLogLines();
  EXPECT_EQ(log.count("disk I/O error"), 2);
}

TEST_F(StoreTest, FailedTransactionIsUndone) {
  RefusingDisk disk;
  std::vector<std::string> told;
  int remembered = 1;
  {
    Database database(file);
    Store<Note> notes(database, "notes"), others(database, "others");
    notes.save("a", {1});
    // Changes two tables and a variable in one transaction and asks for a message afterwards.
    // protect comes before the assignment, since it needs the old value 1 to put it back. The
    // function given to afterwards may run only once the changes are kept.
    const auto change = [&](bool isRefused = false) {
      database.transact([&] {
        notes.save("a", {2});
        notes.erase("a");
        others.save("b", {2});
        database.protect(remembered);
        remembered = 2;
        database.afterwards([&] { told.emplace_back("changed"); });
        if (isRefused) throw std::runtime_error("refused");
      });
    };
    const auto expectNothing = [&] {
      EXPECT_EQ(notes.find("a")->pages, 1);
      EXPECT_FALSE(others.find("b"));
      EXPECT_EQ(remembered, 1);
      EXPECT_TRUE(told.empty());
    };
    EXPECT_THROW(change(true), std::runtime_error);
    expectNothing();
    // The first failure came from the code inside the transaction, this one comes from the disk.
    // Both must leave the same state.
    disk.refuseAll();
    EXPECT_THROW(change(), DatabaseFailure);
    expectNothing();
    // An equal record needs no writing, so saving it succeeds even while the disk refuses
    // everything.
    EXPECT_NO_THROW(notes.save("a", {1})) << "nothing changes";

    disk.obey();
    change();
    EXPECT_EQ(remembered, 2);
    EXPECT_EQ(told.size(), 1u);
  }
  Database database(file);
  EXPECT_TRUE((Store<Note>(database, "notes").all().empty()));
  EXPECT_EQ((Store<Note>(database, "others").all().size()), 1u);
}
