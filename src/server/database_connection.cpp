/*
 * Opens SQLite files and wraps prepared statements, so that an error SQLite reports for one
 * becomes a DatabaseFailure with its kind marked. `openDatabase` finds out by trial whether the
 * file can be shared between connections, and otherwise takes it for one alone. `openBeside` later
 * asks the open connection which of the two it was. `Statement` carries the queries here, and
 * those of the repair.
 */
#include "server/database_connection.h"

#include <fcntl.h>
#include <sqlite3.h>

#include <cerrno>

#include "server/database_repair.h"

using namespace engine;

namespace {

// Reads the connection's latest error, so it has to come before any other call on that connection.
[[noreturn]] void fail(sqlite3* connection) {
  DatabaseFailure problem(sqlite3_errmsg(connection));
  const int code = sqlite3_errcode(connection);
  // SQLite reports a used-up quota as a plain I/O error, not as SQLITE_FULL; only the system's own
  // number tells.
  problem.isDiskFull = code == SQLITE_FULL || sqlite3_system_errno(connection) == EDQUOT;
  problem.isLocked = code == SQLITE_BUSY;
  // What this program asks is sound, so where that isn't understood, the list of the tables is damaged.
  problem.isDamage = code == SQLITE_CORRUPT || code == SQLITE_NOTADB || code == SQLITE_ERROR;
  throw problem;
}

Connection connect(const Path& file, const char* system) {
  sqlite3* connection = nullptr;
  const int result = sqlite3_open_v2(file.c_str(), &connection,
                                     SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_FULLMUTEX, system);
  // Owned before the check, as SQLite usually hands out a connection even when opening fails, and
  // that too must be closed.
  Connection opened(connection, sqlite3_close);
  if (result != SQLITE_OK) throw DatabaseFailure("can't open " + file.string() + ": " + sqlite3_errstr(result));
  sqlite3_busy_timeout(connection, longestWait);
  return opened;
}

// F_GETLK only asks, so a lock held by somebody else is a good answer too. A file that can't be
// opened passes, and `connect` then reports why.
bool knowsLocks(const Path& file) {
  const Descriptor opened(::open(file.c_str(), O_RDONLY | O_CREAT | O_CLOEXEC, 0644));
  struct flock lock{.l_type = F_RDLCK, .l_whence = SEEK_SET, .l_start = 0, .l_len = 1, .l_pid = 0};
  return !opened.isOpen() || fcntl(opened.number(), F_GETLK, &lock) == 0;
}

}  // namespace

Connection openDatabase(const Path& file, const char* journal) {
  const char* const system = knowsLocks(file) ? nullptr : "unix-none";
  Connection opened = connect(file, system);
  // Failures are passed over here: the read makes SQLite set up the shared memory of a file in WAL
  // mode, and its error is looked at next.
  for (const char* const statement : {journal, "SELECT 1 FROM sqlite_master"})
    sqlite3_exec(opened.get(), statement, nullptr, nullptr, nullptr);
  const int error = sqlite3_extended_errcode(opened.get());
  const bool canShare = error != SQLITE_IOERR_SHMOPEN && error != SQLITE_IOERR_SHMSIZE && error != SQLITE_IOERR_SHMMAP;
  if (!canShare || system) {
    opened = connect(file, system);
    // Must precede the first access in WAL mode: SQLite then keeps the log's index in its own
    // memory and needs no shared file.
    run(opened.get(), "PRAGMA locking_mode = EXCLUSIVE");
  }
  run(opened.get(), journal);
  return opened;
}

// It mustn't look for locks as above: closing what it opens for that would end those of the other connection.
Connection openBeside(sqlite3* connection) {
  const Statement mode(connection, "PRAGMA locking_mode");
  if (!mode.step() || mode.text(0) != "normal") return {nullptr, sqlite3_close};
  return connect(sqlite3_db_filename(connection, "main"), nullptr);
}

// A file system that knows no locks keeps nobody from playing.
Descriptor keepOtherServersOut(const Path& file) {
  constexpr off_t besideSqlitesOwn = 0x40000000 + 512;  // which are 512 bytes long, in a page that is never used
  Descriptor opened(::open(file.c_str(), O_RDWR | O_CLOEXEC));
  struct flock lock{.l_type = F_WRLCK, .l_whence = SEEK_SET, .l_start = besideSqlitesOwn, .l_len = 1, .l_pid = 0};
  // This lock belongs to the descriptor, not the process, so it outlasts SQLite closing its own
  // descriptors of the file. Errors other than these two let the start go on.
  if (opened.isOpen() && fcntl(opened.number(), F_OFD_SETLK, &lock) != 0 && (errno == EAGAIN || errno == EACCES))
    throw InUse(file);
  return opened;
}

void run(sqlite3* connection, const std::string& statements) {
  if (sqlite3_exec(connection, statements.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK) fail(connection);
}

Statement::Statement(sqlite3* connection, const std::string& text) : connection_(connection) {
  // If this fails, the destructor won't run, but SQLite has left `statement_` null, so nothing
  // leaks.
  if (sqlite3_prepare_v2(connection, text.c_str(), int(text.size()), &statement_, nullptr) != SQLITE_OK)
    fail(connection);
}
Statement::~Statement() { sqlite3_finalize(statement_); }

void Statement::bind(int place, const std::string& text) const {
  // Places count from 1, while columns count from 0. A statement that has been stepped needs
  // `again` before it is bound anew.
  sqlite3_bind_text64(statement_, place, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8);
}
void Statement::bind(int place, std::int64_t number) const { sqlite3_bind_int64(statement_, place, number); }

bool Statement::step() const {
  const int result = sqlite3_step(statement_);
  if (result != SQLITE_ROW && result != SQLITE_DONE) fail(connection_);
  return result == SQLITE_ROW;
}
// Repeats the error of a failed step, which `step` has already thrown. The bound values stay.
void Statement::again() const { sqlite3_reset(statement_); }

std::string Statement::text(int column) const {
  const auto* const bytes = reinterpret_cast<const char*>(sqlite3_column_text(statement_, column));
  // The length is asked after the text, since fetching that may convert the value and change its
  // size.
  return bytes ? std::string(bytes, std::size_t(sqlite3_column_bytes(statement_, column))) : "";
}
std::int64_t Statement::number(int column) const { return sqlite3_column_int64(statement_, column); }

std::string makingTable(const std::string& name) {
  return "CREATE TABLE IF NOT EXISTS " + name + " (key TEXT PRIMARY KEY NOT NULL, record TEXT NOT NULL)";
}
std::string keepingRecord(const std::string& table) {
  // A key that exists gets the new record, which lets the repair lay rows of the damaged file over
  // those of the copy.
  return "INSERT INTO " + table + " (key, record) VALUES (?, ?) ON CONFLICT DO UPDATE SET record = excluded.record";
}

std::vector<std::string> tablesIn(sqlite3* connection) {
  std::vector<std::string> names;
  // Names go into statements unquoted, so one with any other character is left out: "accounts"
  // stays, "accounts2" doesn't.
  const Statement list(connection, "SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT GLOB '*[^a-z_]*'");
  while (list.step()) names.push_back(list.text(0));
  return names;
}

// The indexes as well: a record that is missing there would be kept twice from then on, and read as it was first.
bool isDamaged(sqlite3* connection, const std::string& table) {
  try {
    // The 1 ends the check of the whole file at its first problem, which is enough for a yes or
    // no.
    const Statement check(connection, "PRAGMA integrity_check(" + (table.empty() ? "1" : table) + ")");
    return !check.step() || check.text(0) != "ok";
  } catch (const DatabaseFailure& problem) {
    if (problem.isDamage) return true;
    throw;
  }
}

Path beside(const Path& file, const std::string& ending) { return Path(file) += ending; }

// Not every folder can be flushed.
void flushToDisk(const Path& fileOrFolder) {
  const Descriptor opened(::open(fileOrFolder.c_str(), O_RDONLY | O_CLOEXEC));
  if (::fsync(opened.number()) != 0 && !folderExists(fileOrFolder))
    throw std::runtime_error("can't flush " + fileOrFolder.string());
}
