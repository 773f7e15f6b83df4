#include "server/database.h"

#include <sqlite3.h>

#include <algorithm>
#include <map>
#include <utility>

#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/data/json_value.h"

using namespace engine;

namespace {

constexpr std::size_t copiesKept = 5;
constexpr const char* copyNames = "[0-9][0-9][0-9][0-9]-[0-9][0-9]-[0-9][0-9].sqlite";  // other files are the user's
constexpr int longestWait = 1000;  // milliseconds to wait while another connection locks the file

// "accounts.sqlite" and what SQLite keeps beside it.
constexpr const char* endings[] = {"", "-wal", "-shm"};
Path beside(const Path& file, const std::string& ending) { return Path(file) += ending; }

}  // namespace

// ---- SQLite

class Database::Connection {
 public:
  explicit Connection(const Path& file) {
    if (const int result = sqlite3_open(file.c_str(), &connection_); result != SQLITE_OK) {
      const std::error_code refused(sqlite3_system_errno(connection_), std::system_category());
      sqlite3_close(connection_);
      const std::string reason = refused ? refused.message() : sqlite3_errstr(result);
      throw DatabaseFailure(file.string() + " can't be opened: " + reason);
    }
    sqlite3_busy_timeout(connection_, longestWait);
  }
  ~Connection() {
    for (const auto& [sql, statement] : statements_) sqlite3_finalize(statement);
    sqlite3_close(connection_);
  }
  Connection(const Connection&) = delete;
  Connection& operator=(const Connection&) = delete;

  // Calls `take` with the first two columns of each row.
  void run(const std::string& sql, const std::vector<std::string_view>& values = {},
           const std::function<void(Row row)>& take = {}) {
    sqlite3_stmt*& statement = statements_[sql];  // prepared once
    if (!statement) check(sqlite3_prepare_v2(connection_, sql.c_str(), -1, &statement, nullptr));
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> reset(statement, sqlite3_reset);
    for (int i = 0; const std::string_view value : values)
      sqlite3_bind_text64(statement, ++i, value.data(), value.size(), SQLITE_STATIC, SQLITE_UTF8);
    int result;
    while ((result = sqlite3_step(statement)) == SQLITE_ROW)
      if (take) take({text(statement, 0), text(statement, 1)});
    check(result);
  }
  int changes() const { return sqlite3_total_changes(connection_); }  // number of records changed so far
  bool isInTransaction() const { return !sqlite3_get_autocommit(connection_); }

 private:
  static std::string text(sqlite3_stmt* statement, int column) {
    const auto* const bytes = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
    return {bytes ? bytes : "", std::size_t(sqlite3_column_bytes(statement, column))};
  }
  void check(int result) const {
    if (result == SQLITE_OK || result == SQLITE_DONE) return;
    DatabaseFailure failure(sqlite3_db_filename(connection_, "main") + std::string(": ") + sqlite3_errmsg(connection_));
    const int code = result & 0xFF;
    failure.isDamage = code == SQLITE_CORRUPT || code == SQLITE_NOTADB;
    throw failure;
  }

  sqlite3* connection_ = nullptr;
  std::map<std::string, sqlite3_stmt*> statements_;
};

// ---- Opening

Database::Database(const Path& file) : file_(file), folderOfCopies_(file.parent_path() / "copies") {
  std::filesystem::create_directories(folderOfCopies_);
  std::error_code refused;  // as on a disk of another system, which knows no owners
  std::filesystem::permissions(file_.parent_path(), std::filesystem::perms::owner_all, refused);
  if (refused) logWarning("other users may be able to read " + file_.parent_path().string() + ": " + refused.message());
  if (!isSound(file_)) replaceDamaged();
  if (hasMissedFiles()) setAside();
  connection_ = std::make_unique<Connection>(file_);
  connection_->run("PRAGMA journal_mode = WAL");
  connection_->run("PRAGMA synchronous = NORMAL");
}

Database::~Database() = default;

// Whether the file is an undamaged database with at least one table.
bool Database::isSound(const Path& file) {
  // SQLite would take an empty file for a new database, and delete its write-ahead log.
  if (!fileExists(file) || std::filesystem::file_size(file) == 0) return false;
  try {
    Connection database(file);
    std::string result;
    database.run("PRAGMA quick_check(1)", {}, [&](const Row& row) { result = row.key; });
    bool hasTable = false;
    database.run("SELECT name FROM sqlite_master LIMIT 1", {}, [&](const Row&) { hasTable = true; });
    return result == "ok" && hasTable;
  } catch (const DatabaseFailure& failure) {
    if (failure.isDamage) return false;
    throw;
  }
}

void Database::replaceDamaged() {
  const std::vector<Copy> all = copies();
  const auto copy = std::ranges::find_if(all, isSound, &Copy::file);
  const bool isMissing = !fileExists(file_), hasCopy = copy != all.end();
  if (isMissing && !hasCopy) return;  // the first start
  // Written before the damaged file is renamed, so that a full disk leaves all as it was, and the next start tries
  // again.
  const Path replacement = beside(file_, ".new");
  try {
    deleteFile(replacement);
    if (hasCopy) std::filesystem::copy_file(copy->file, replacement);
  } catch (const std::filesystem::filesystem_error& problem) {
    std::error_code ignored;
    std::filesystem::remove(replacement, ignored);  // part of the copy would fill the disk
    throw DatabaseFailure("The saved game is damaged, and its copy can't take its place (" + problem.code().message() +
                          "). Nothing is lost: please make room on the disk, and start again.");
  }
  setAside();
  if (hasCopy) std::filesystem::rename(replacement, file_);
  restoredCopy_ = hasCopy ? copy->file.stem().string() : "";
  logError(file_.string() + (isMissing ? " was missing; " : " was damaged; ") +
           (hasCopy ? "the copy of " + *restoredCopy_ + " takes its place" : "there is no copy of it"));
}

// Renames the files of a damaged database, so that its data can still be recovered.
void Database::setAside() const {
  int number = 0;
  std::string name;
  const auto isTaken = [&](const char* ending) { return fileExists(beside(file_, name + ending)); };
  do name = ".damaged-" + std::to_string(++number);
  while (std::ranges::any_of(endings, isTaken));
  for (const char* const ending : endings)
    if (const Path part = beside(file_, ending); fileExists(part)) {
      std::filesystem::rename(part, beside(file_, name + ending));
      logError(part.string() + " is kept as " + beside(file_, name + ending).filename().string());
    }
}

// ---- Transactions

void Database::transact(const std::function<void()>& work) {
  const std::lock_guard lock(mutex_);
  if (isOpen_) return work();
  try {
    connection_->run("BEGIN");
    isOpen_ = true;
    work();
    connection_->run("COMMIT");
  } catch (...) {
    isOpen_ = false;
    if (connection_->isInTransaction()) guarded("undoing a transaction", [this] { connection_->run("ROLLBACK"); });
    for (auto restore = undo_.rbegin(); restore != undo_.rend(); ++restore) (*restore)();
    undo_.clear();
    afterwards_.clear();
    throw;
  }
  isOpen_ = false;
  undo_.clear();
  for (const auto& action : std::exchange(afterwards_, {})) guarded("after a transaction", action);
}

void Database::attempt(const std::function<void()>& work) {
  guarded("the server's clock", [&] {
    try {
      transact(work);
    } catch (const DatabaseFailure&) {  // not logged here, because requests log the same failure
    }
  });
}

void Database::whenUndone(std::function<void()> restore) {
  const std::lock_guard lock(mutex_);
  if (isOpen_) undo_.push_back(std::move(restore));
}

void Database::afterwards(std::function<void()> action) {
  const std::lock_guard lock(mutex_);
  if (!isOpen_) return action();
  afterwards_.push_back(std::move(action));
}

// ---- Records

void Database::read(const std::string& table, const std::function<void(Row row)>& take) {
  bool isNew = true;
  connection_->run("SELECT name FROM sqlite_master WHERE name = ?", {table}, [&](const Row&) { isNew = false; });
  if (isNew)
    transact([&] {
      connection_->run("CREATE TABLE " + table + " (key TEXT PRIMARY KEY NOT NULL, record TEXT NOT NULL)");
      takeOverFiles(table);
    });
  connection_->run("SELECT key, record FROM " + table, {}, take);
}

// Whether an earlier version has made the database without taking over the accounts of the first versions, and nobody
// has played since.
bool Database::hasMissedFiles() const {
  if (!fileExists(file_) || listFiles(file_.parent_path() / "accounts", "*.json").empty()) return false;
  Connection database(file_);
  bool hasTable = false, hasAccount = false;
  database.run("SELECT name FROM sqlite_master WHERE name = 'accounts'", {}, [&](const Row&) { hasTable = true; });
  if (hasTable) database.run("SELECT key FROM accounts LIMIT 1", {}, [&](const Row&) { hasAccount = true; });
  return hasTable && !hasAccount;
}

// The first versions of the game kept each record in a file: {"key": "Rowan", "record": {...}}. The accounts'
// folder is renamed, so that an account that is deleted later doesn't return.
void Database::takeOverFiles(const std::string& table) {
  std::string name = table == "review_numbers" ? "reviews/counters" : table;
  std::ranges::replace(name, '_', '-');
  const Path folder = file_.parent_path() / name;
  for (const std::string& file : listFiles(folder, "*.json")) {
    const std::string text = readFile(folder / file).value();
    std::optional<Row> row;
    guarded("taking over " + (folder / file).string(), [&] {
      const JsonValue entry = parseJson(text);
      row = {entry.at("key").get<std::string>(), entry.at("record").dump()};
    });
    if (row) write(table, row->key, row->record);
  }
  if (table == "accounts" && folderExists(folder))
    afterwards([folder] { std::filesystem::rename(folder, Path(folder) += ".old"); });
}

bool Database::write(const std::string& table, const std::string& key, const std::string& record) {
  const int before = connection_->changes();
  connection_->run("INSERT INTO " + table + " (key, record) VALUES (?, ?) ON CONFLICT DO UPDATE " +
                       "SET record = excluded.record WHERE record <> excluded.record",
                   {key, record});
  return connection_->changes() != before;
}

void Database::erase(const std::string& table, const std::string& key) {
  connection_->run("DELETE FROM " + table + " WHERE key = ?", {key});
}

// ---- Merging

void Database::merge() {
  const std::lock_guard lock(mutex_);
  if (isOpen_) return;
  connection_->run("PRAGMA busy_timeout = 0");  // the server must not wait for others
  bool isBusy = true;
  connection_->run("PRAGMA wal_checkpoint(TRUNCATE)", {}, [&](const Row& row) { isBusy = row.key != "0"; });
  connection_->run("PRAGMA busy_timeout = " + std::to_string(longestWait));
  if (!isBusy) merged_ = connection_->changes();
}

void Database::mergeSoon(double now) {
  constexpr double pause = 2;
  const std::lock_guard lock(mutex_);
  if (connection_->changes() == merged_) return;
  if (!mergeDue_) mergeDue_ = now + pause;
  if (now < *mergeDue_) return;
  mergeDue_.reset();
  try {
    merge();
  } catch (const DatabaseFailure&) {  // not logged here, because requests log the same failure
  }
}

// ---- Copies

std::vector<Database::Copy> Database::copies() const {
  std::vector<Copy> all;
  for (const std::string& name : listFiles(folderOfCopies_, copyNames)) {
    Copy& copy = all.emplace_back(folderOfCopies_ / name);
    try {
      Connection(copy.file).run("PRAGMA user_version", {}, [&](const Row& row) { copy.number = std::stoi(row.key); });
    } catch (const DatabaseFailure&) {  // a damaged copy counts as the oldest
    }
  }
  std::ranges::stable_sort(all, std::greater(), [](const Copy& copy) { return std::pair(copy.number, copy.file); });
  return all;
}

void Database::copyRegularly(double now) {
  constexpr double pause = 600;
  if (copyDue_ && now < *copyDue_) return;
  if (copying_.valid()) copying_.wait();  // a long copy may still be running, and writes to the same file
  const std::lock_guard lock(mutex_);
  const int changes = connection_->changes();
  if (changes == copied_) return;
  const Path copy = folderOfCopies_ / (toIsoText(Date::utcNow()).substr(0, 10) + ".sqlite");
  const bool isStart = !copyDue_;  // somebody may have removed or replaced the file, and need today's copy
  copyDue_ = now + pause;
  if (isStart && fileExists(copy)) return;
  copying_ = std::async(std::launch::async, [this, copy, changes] {
    const Path unfinished = folderOfCopies_ / "unfinished";
    guarded("copying the accounts", [&] {
      std::filesystem::remove_all(unfinished);
      std::filesystem::create_directory(unfinished);
      const Path file = unfinished / copy.filename();
      Connection(file_).run("VACUUM INTO ?", {file.native()});
      const std::vector<Copy> earlier = copies();
      const int number = earlier.empty() ? 1 : earlier.front().number + 1;
      Connection(file).run("PRAGMA user_version = " + std::to_string(number));
      std::filesystem::rename(file, copy);
      copied_ = changes;
      const std::vector<Copy> all = copies();
      for (std::size_t i = copiesKept; i < all.size(); ++i) deleteFile(all[i].file);
    });
    std::filesystem::remove_all(unfinished);  // also after a failure, because it would fill the disk
  });
}
