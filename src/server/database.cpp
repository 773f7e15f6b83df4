#include "server/database.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

#include <algorithm>
#include <utility>

#include "engine/base/log.h"

using namespace engine;

namespace {

constexpr std::size_t rowsOfAPortion = 512;

[[noreturn]] void fail(sqlite3* connection) { throw NotSaved(sqlite3_errmsg(connection)); }

}  // namespace

class Statement {
 public:
  Statement(sqlite3* connection, const std::string& text) : connection_(connection) {
    if (sqlite3_prepare_v2(connection, text.c_str(), int(text.size()), &statement_, nullptr) != SQLITE_OK)
      fail(connection);
  }
  ~Statement() { sqlite3_finalize(statement_); }
  Statement(const Statement&) = delete;
  Statement& operator=(const Statement&) = delete;

  // The text has to live until the statement has run.
  void bind(int place, const std::string& text) const {
    sqlite3_bind_text64(statement_, place, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8);
  }
  void bind(int place, sqlite3_int64 number) const { sqlite3_bind_int64(statement_, place, number); }

  // False after the last row. The next call of `again` begins anew.
  bool step() const {
    const int result = sqlite3_step(statement_);
    if (result != SQLITE_ROW && result != SQLITE_DONE) fail(connection_);
    return result == SQLITE_ROW;
  }
  void again() const { sqlite3_reset(statement_); }
  std::string text(int column) const {
    const auto* const bytes = reinterpret_cast<const char*>(sqlite3_column_text(statement_, column));
    return bytes ? std::string(bytes, std::size_t(sqlite3_column_bytes(statement_, column))) : "";
  }
  sqlite3_int64 number(int column) const { return sqlite3_column_int64(statement_, column); }

 private:
  sqlite3* const connection_;
  sqlite3_stmt* statement_ = nullptr;
};

namespace {

using Connection = std::unique_ptr<sqlite3, decltype(&sqlite3_close)>;

Connection connect(const Path& file, const char* system) {
  sqlite3* connection = nullptr;
  const int result = sqlite3_open_v2(file.c_str(), &connection, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, system);
  Connection opened(connection, sqlite3_close);
  if (result != SQLITE_OK) throw std::runtime_error("can't open " + file.string() + ": " + sqlite3_errstr(result));
  return opened;
}

void run(sqlite3* connection, const char* statements) {
  if (sqlite3_exec(connection, statements, nullptr, nullptr, nullptr) != SQLITE_OK) fail(connection);
}

// One flush a transaction, and a reader may look on.
constexpr const char *look = "SELECT 1 FROM sqlite_master", *writeAhead = "PRAGMA journal_mode = WAL";

bool knowsLocks(const Path& file) {
  const int handle = ::open(file.c_str(), O_RDONLY | O_CREAT | O_CLOEXEC, 0644);
  struct flock lock{.l_type = F_RDLCK, .l_whence = SEEK_SET, .l_start = 0, .l_len = 1, .l_pid = 0};
  const bool isKnown = handle < 0 || fcntl(handle, F_GETLK, &lock) == 0;
  ::close(handle);
  return isKnown;
}

// What the server shares with those who look on needs room on the disk, and a file system that knows locks and maps
// files into memory. Elsewhere it works alone.
Connection open(const Path& file, const char* first = look) {
  const char* const system = knowsLocks(file) ? nullptr : "unix-none";
  Connection opened = connect(file, system);
  for (const char* const statement : {first, look}) sqlite3_exec(opened.get(), statement, nullptr, nullptr, nullptr);
  const int error = sqlite3_extended_errcode(opened.get());
  const bool canShare = error != SQLITE_IOERR_SHMOPEN && error != SQLITE_IOERR_SHMSIZE && error != SQLITE_IOERR_SHMMAP;
  if (canShare && !system) return opened;
  opened = connect(file, system);
  run(opened.get(), "PRAGMA locking_mode = EXCLUSIVE");
  return opened;
}

// A table's name comes from this program alone, and needs no quotes.
std::string making(const std::string& name) {
  return "CREATE TABLE IF NOT EXISTS " + name + " (key TEXT PRIMARY KEY NOT NULL, record TEXT NOT NULL)";
}
std::string keeping(const std::string& name) {
  return "INSERT INTO " + name + " VALUES (?, ?) ON CONFLICT DO UPDATE SET record = excluded.record";
}

std::vector<std::string> tablesIn(sqlite3* connection) {
  std::vector<std::string> names;
  const Statement list(connection, "SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT GLOB '*[^a-z_]*'");
  while (list.step()) names.push_back(list.text(0));
  return names;
}

Path beside(const Path& file, const std::string& ending) { return Path(file) += ending; }

// Nothing but damage counts as such: what a disk can't read now may be well tomorrow.
bool isDamaged(sqlite3* connection) {
  try {
    const Statement check(connection, "PRAGMA quick_check(1)");
    return !check.step() || check.text(0) != "ok";
  } catch (const NotSaved&) {
    const int error = sqlite3_errcode(connection);
    if (error == SQLITE_CORRUPT || error == SQLITE_NOTADB) return true;
    throw;
  }
}

// Row by row, as each may lie on a page that is lost.
void copyTable(sqlite3* from, sqlite3* to, const std::string& name) {
  run(to, making(name).c_str());
  const Statement source(from, "SELECT key, record FROM " + name + " WHERE rowid = ?");
  const Statement target(to, keeping(name));
  sqlite3_int64 last = 1'000'000;
  guarded("counting what was kept", [&] {
    const Statement count(from, "SELECT max(rowid) FROM " + name);
    if (count.step()) last = count.number(0);
  });
  for (sqlite3_int64 row = 1; row <= last; ++row) try {
      source.again();
      source.bind(1, row);
      if (!source.step()) continue;
      const std::string key = source.text(0), record = source.text(1);
      target.again();
      target.bind(1, key);
      target.bind(2, record);
      target.step();
    } catch (const NotSaved&) {  // this one is lost
    }
}

// The damaged file is kept as it is, under another name, and what can be read of it takes its place.
void rebuild(const Path& file) {
  Path aside;
  for (int number = 1; aside.empty() || fileExists(aside); ++number)
    aside = beside(file, ".damaged-" + std::to_string(number));
  logError("the server can't read all of " + file.string() + ", and keeps it as " + aside.filename().string());
  std::filesystem::copy_file(file, aside);
  if (fileExists(beside(file, "-wal"))) std::filesystem::copy_file(beside(file, "-wal"), beside(aside, "-wal"));
  const Path fresh = beside(file, ".new");
  deleteFile(fresh);
  {
    const Connection from = open(file), to = open(fresh);
    run(to.get(), "BEGIN");
    guarded("reading a damaged file", [&] {
      for (const std::string& name : tablesIn(from.get())) copyTable(from.get(), to.get(), name);
    });
    run(to.get(), "COMMIT");
  }
  for (const char* const ending : {"-wal", "-shm"}) deleteFile(beside(file, ending));
  std::filesystem::rename(fresh, file);
}

}  // namespace

Database::Database(const Path& file) {
  std::filesystem::create_directories(file.parent_path());
  if (fileExists(file) && isDamaged(open(file).get())) rebuild(file);
  connection_ = open(file, writeAhead).release();
  ::run(connection_, writeAhead);
}

Database::~Database() {
  statements_.clear();
  sqlite3_close(connection_);
}

bool Database::read(const std::string& table, const std::function<void(std::vector<Row>& portion)>& take) const {
  if (!std::ranges::count(tablesIn(connection_), table)) return false;
  const Statement all(connection_, "SELECT key, record FROM " + table);
  std::vector<Row> portion;
  bool isMore = true;
  while (isMore) {
    portion.clear();
    while (portion.size() < rowsOfAPortion && (isMore = all.step())) portion.push_back({all.text(0), all.text(1)});
    take(portion);
  }
  return true;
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
    } catch (const NotSaved&) {  // it has been told already
    }
  });
}

// Together with what the disk has refused before.
void Database::save() {
  Writes all = std::move(writes_);
  all.insert(late_.begin(), late_.end());
  if (all.empty()) return;
  try {
    write(all);
    late_.clear();
    if (std::exchange(isRefusing_, false)) logWarning("the server can save again");
  } catch (const NotSaved& problem) {
    if (!std::exchange(isRefusing_, true)) logError("the server can't save: " + std::string(problem.what()));
    if (mustBeSaved_) throw;
    late_ = std::move(all);
  }
}

void Database::change(const std::string& text, const std::vector<const std::string*>& values) {
  std::unique_ptr<Statement>& statement = statements_[text];
  if (!statement) statement = std::make_unique<Statement>(connection_, text);
  for (std::size_t i = 0; i < values.size(); ++i) statement->bind(int(i) + 1, *values[i]);
  try {
    statement->step();
  } catch (const NotSaved&) {
    statement->again();
    throw;
  }
  statement->again();
}

void Database::write(const Writes& all) {
  try {
    // What may wait is flushed together with what may not; until then it outlives the program, though not the machine.
    ::run(connection_, mustBeSaved_ ? "PRAGMA synchronous = FULL" : "PRAGMA synchronous = NORMAL");
    ::run(connection_, "BEGIN IMMEDIATE");
    for (const auto& [place, text] : all) {
      change(making(place.table), {});
      if (text)
        change(keeping(place.table), {&place.key, &*text});
      else
        change("DELETE FROM " + place.table + " WHERE key = ?", {&place.key});
    }
    ::run(connection_, "COMMIT");
  } catch (const NotSaved&) {
    if (!sqlite3_get_autocommit(connection_)) sqlite3_exec(connection_, "ROLLBACK", nullptr, nullptr, nullptr);
    throw;
  }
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
