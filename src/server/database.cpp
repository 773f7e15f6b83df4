#include "server/database.h"

#include <sqlite3.h>

#include <algorithm>
#include <cerrno>
#include <utility>

#include "engine/base/application.h"
#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/base/split.h"
#include "server/database_connection.h"
#include "server/database_copies.h"
#include "server/database_repair.h"

using namespace engine;

namespace {

constexpr std::size_t rowsOfAPortion = 512;
constexpr int page = 4096;                                                 // bytes
constexpr std::int64_t shortestWal = 64, longestWal = 1000;                // pages
constexpr const char* limitOfWal = "PRAGMA journal_size_limit = 4194304";  // bytes, to which it shrinks again

// "26.12.29" is 26012029.
std::int64_t ownVersion() {
  std::int64_t number = 0;
  for (const std::string_view part : split(applicationVersion, '.'))
    number = number * 1000 + parseInt(part).value_or(0);
  return number;
}

// That it has a write-ahead log again is noted in the file itself. On a full disk there is room for that, but none for
// a rollback journal, which so few bytes don't need.
Connection openWithWal(const Path& file) {
  try {
    return openDatabase(file, writeAhead);
  } catch (const DatabaseFailure& problem) {
    if (!problem.isDiskFull) throw;
    return openDatabase(file, "PRAGMA journal_mode = MEMORY; PRAGMA journal_mode = WAL");
  }
}

// Changes nothing, but is written.
std::string noting(std::int64_t version) { return "PRAGMA user_version = " + std::to_string(version); }

}  // namespace

Database::Database(const Path& file)
    : copies_(std::make_unique<DatabaseCopies>(file)), connection_(nullptr, sqlite3_close) {
  std::filesystem::create_directories(file.parent_path());
  try {
    {
      const Descriptor meanwhile = keepOtherServersOut(file);
      repairDatabase(file, copies_->all());
    }
    connection_ = openWithWal(file);
    lock_.emplace(keepOtherServersOut(file));
    ::run(connection_.get(), limitOfWal);
    int chunk = page;  // without one, SQLite reserves nothing
    sqlite3_file_control(connection_.get(), nullptr, SQLITE_FCNTL_CHUNK_SIZE, &chunk);
  } catch (const DatabaseFailure& problem) {
    if (problem.isLocked) throw InUse(file);
    throw std::runtime_error("The accounts in " + file.string() + " can't be opened: " + problem.what() + ".");
  }
  greetVersion();
}

// Closing puts the write-ahead log into the file only where no other program looks on, and then whoever copies the file
// lacks that. Else the file tells from then on that it has none: it may be put back beside that of a server that was
// killed.
Database::~Database() {
  copies_.reset();  // it reads by the connection
  sqlite3_wal_checkpoint_v2(connection_.get(), nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
  sqlite3_exec(connection_.get(), "PRAGMA journal_mode = DELETE", nullptr, nullptr, nullptr);
}

// Before another version writes, all is copied. Where that can't be now, the next start tries again.
void Database::greetVersion() {
  const Statement lastWriter(connection_.get(), "PRAGMA user_version");
  if (lastWriter.step()) version_ = lastWriter.number(0);
  lastWriter.again();
  if (version_ == ownVersion()) return;
  if (!tablesIn(connection_.get()).empty() && !copies_->make(connection_.get())) return;
  version_ = ownVersion();
  tryToWriteNothing();
}

bool Database::read(const std::string& table, const std::function<void(std::vector<Row>& portion)>& take) const {
  if (!std::ranges::count(tablesIn(connection_.get()), table)) return false;
  const Statement all(connection_.get(), "SELECT key, record FROM " + table);
  std::vector<Row> portion;
  bool isMore = true;
  while (isMore) {
    portion.clear();
    while (portion.size() < rowsOfAPortion && (isMore = all.step())) portion.push_back({all.text(0), all.text(1)});
    take(portion);
  }
  return true;
}

std::vector<std::string> Database::earlier(const Place& place) const {
  std::vector<std::string> texts;
  for (const Path& copy : copies_->all()) try {
      const Connection opened = openDatabase(copy);
      const Statement record(opened.get(), "SELECT record FROM " + place.table + " WHERE key = ?");
      record.bind(1, place.key);
      if (record.step()) texts.push_back(record.text(0));
    } catch (const DatabaseFailure&) {  // it is damaged as well, or older than the table
    }
  return texts;
}

void Database::keep(const Place& place, std::optional<std::string> text, Saving when, std::function<void()> undo) {
  writes_[place] = std::move(text);
  mustBeSaved_ |= when == Saving::Now;
  undo_.push_back(std::move(undo));
}

void Database::afterwards(std::function<void()> deed) {
  const std::lock_guard lock(mutex_);
  if (depth_ == 0) return deed();
  afterwards_.push_back(std::move(deed));
}

void Database::attempt(const std::function<void()>& act) {
  guarded("the server's clock", [&] {
    try {
      Transaction whole(*this);
      act();
      whole.commit();
    } catch (const DatabaseFailure&) {  // it has been told already
    }
  });
}

void Database::passTime(bool isWorthCopying) {
  const std::lock_guard lock(mutex_);
  if (!isWorthCopying) copies_->wait();
  if (isRefusing_ || copies_->isDue()) saveAll();  // shows whether the disk is well
  if (!isRefusing_ && copies_->isDue()) copies_->makeMeanwhile(connection_.get());
}

void Database::save() {
  if (!writes_.empty() || !late_.empty()) saveAll();
}

// Together with what the disk has refused before.
void Database::saveAll() {
  Writes all = std::move(writes_);
  all.insert(late_.begin(), late_.end());
  try {
    write(all);
    late_.clear();
    if (std::exchange(isRefusing_, false)) logWarning("the server can save again");
  } catch (const DatabaseFailure& problem) {
    if (!std::exchange(isRefusing_, true)) logError("the server can't save: " + std::string(problem.what()));
    tryToWriteNothing();
    if (mustBeSaved_) throw;
    late_ = std::move(all);
  }
}

void Database::write(const Writes& all) {
  for (int tries = 0;; ++tries) try {
      return writeOnce(all);
    } catch (const DatabaseFailure& problem) {
      if (!problem.isDiskFull || !makeRoom(tries)) throw;
    }
}

// The write-ahead log begins anew in the room that it has, once the database holds all of it; or gives that back, where
// the database itself has to grow. A copy that is being made keeps it from that, and goes first; then others do.
bool Database::makeRoom(int tries) {
  const auto empty = [this](int way) {
    return sqlite3_wal_checkpoint_v2(connection_.get(), nullptr, way, nullptr, nullptr) == SQLITE_OK;
  };
  return (tries == 0 && empty(SQLITE_CHECKPOINT_RESTART)) || (tries == 1 && empty(SQLITE_CHECKPOINT_TRUNCATE)) ||
         copies_->makeRoom();
}

void Database::writeOnce(const Writes& all) {
  // Everybody waits for who writes beside the server, so only once.
  sqlite3_busy_timeout(connection_.get(), isRefusing_ ? 0 : longestWait);
  // What may wait is flushed together with what may not; until then it outlives the program, though not the machine.
  run(connection_.get(), mustBeSaved_ || isRefusing_ ? "PRAGMA synchronous = FULL" : "PRAGMA synchronous = NORMAL");
  run(connection_.get(), "BEGIN IMMEDIATE");
  try {
    if (all.empty()) run(connection_.get(), noting(version_));
    for (const auto& [place, text] : all) {
      change(makingTable(place.table), {});
      if (text)
        change(keepingRecord(place.table), {&place.key, &*text});
      else
        change("DELETE FROM " + place.table + " WHERE key = ?", {&place.key});
    }
    reserveRoom();
    run(connection_.get(), "COMMIT");
  } catch (const DatabaseFailure&) {
    if (!sqlite3_get_autocommit(connection_.get()))
      sqlite3_exec(connection_.get(), "ROLLBACK", nullptr, nullptr, nullptr);
    throw;
  }
}

// Each page that the write-ahead log holds has its place in the database already. So once it has filled the disk, as
// while somebody looks on, it can still begin anew. Else it takes no more room than the database does.
void Database::reserveRoom() {
  const Statement& count = prepared("PRAGMA page_count");
  count.step();
  const std::int64_t pages = count.number(0);
  count.again();
  sqlite3_wal_autocheckpoint(connection_.get(), int(std::clamp(pages, shortestWal, longestWal)));
  std::int64_t bytes = pages * page;
  if (sqlite3_file_control(connection_.get(), nullptr, SQLITE_FCNTL_SIZE_HINT, &bytes) == SQLITE_OK) return;
  int cause = 0;
  sqlite3_file_control(connection_.get(), nullptr, SQLITE_FCNTL_LAST_ERRNO, &cause);
  DatabaseFailure problem("the database can't grow");
  problem.isDiskFull = cause == ENOSPC || cause == EDQUOT;
  throw problem;
}

// A change whose flush has failed stands in the write-ahead log all the same, and the start after a kill would find it
// there, until another takes its place.
void Database::tryToWriteNothing() {
  try {
    writeOnce({});
  } catch (const DatabaseFailure&) {  // while it refuses, the clock tries again
  }
}

const Statement& Database::prepared(const std::string& text) {
  std::unique_ptr<Statement>& statement = statements_[text];
  if (!statement) statement = std::make_unique<Statement>(connection_.get(), text);
  return *statement;
}

void Database::change(const std::string& text, const std::vector<const std::string*>& values) {
  const Statement& statement = prepared(text);
  for (std::size_t i = 0; i < values.size(); ++i) statement.bind(int(i) + 1, *values[i]);
  try {
    statement.step();
  } catch (const DatabaseFailure&) {
    statement.again();
    throw;
  }
  statement.again();
}

void Database::end() {
  writes_.clear();
  undo_.clear();
  protected_.clear();
  mustBeSaved_ = hasFailed_ = false;
  for (const auto& deed : std::exchange(afterwards_, {})) guarded("after a change", deed);
}

void Transaction::commit() {
  if (database_.hasFailed_) throw std::logic_error("a part of it has failed");
  if (database_.depth_ == 1) database_.save();
  isCommitted_ = true;
}

Transaction::~Transaction() {
  if (!isCommitted_) database_.hasFailed_ = true;
  if (--database_.depth_ > 0) return;
  if (database_.hasFailed_) {
    if (memory_ == Memory::Stays)
      for (auto undo = database_.undo_.rbegin(); undo != database_.undo_.rend(); ++undo) (*undo)();
    database_.afterwards_.clear();
  }
  database_.end();
}
