// What the server's database, its copies and their repair need of SQLite. All throws DatabaseFailure when it fails.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/descriptor.h"
#include "engine/base/files.h"
#include "server/database_failure.h"

struct sqlite3;
struct sqlite3_stmt;

using Connection = std::unique_ptr<sqlite3, int (*)(sqlite3*)>;

constexpr int longestWait = 1000;  // milliseconds, for another program that is at the file
constexpr const char* writeAhead = "PRAGMA journal_mode = WAL";  // one flush a transaction, and a reader may look on

// Makes the file when there is none. What programs share needs room on the disk, and a file system that knows locks and
// maps files into memory; elsewhere the file is opened for this one alone.
Connection openDatabase(const engine::Path& file, const char* journal = "");

// Another connection to a file that this program has open, or none where it is opened for one alone.
Connection openBeside(sqlite3* connection);

// While it is open, no other server has the file, whatever links lead there and from whichever machine; programs that
// look on may. Throws InUse when another has it. Closing it ends the locks of this program's connections to the file.
engine::Descriptor keepOtherServersOut(const engine::Path& file);

void run(sqlite3* connection, const std::string& statements);

class Statement {
 public:
  Statement(sqlite3* connection, const std::string& text);
  ~Statement();
  Statement(const Statement&) = delete;
  Statement& operator=(const Statement&) = delete;

  // The text has to live until the statement has run.
  void bind(int place, const std::string& text) const;
  void bind(int place, std::int64_t number) const;

  bool step() const;   // false after the last row
  void again() const;  // the next step begins anew
  std::string text(int column) const;
  std::int64_t number(int column) const;

 private:
  sqlite3* const connection_;
  sqlite3_stmt* statement_ = nullptr;
};

// Each keeps records by their keys. A name comes from this program alone, and needs no quotes.
std::string makingTable(const std::string& name);
std::string keepingRecord(const std::string& table);
std::vector<std::string> tablesIn(sqlite3* connection);

// Of one table, or of the whole file. Nothing but damage counts as such: what a disk can't read now may be well
// tomorrow.
bool isDamaged(sqlite3* connection, const std::string& table = "");

// "accounts.sqlite" and its write-ahead log: "accounts.sqlite-wal".
engine::Path beside(const engine::Path& file, const std::string& ending);
constexpr const char *walEnding = "-wal", *indexEnding = "-shm";

void flushToDisk(const engine::Path& fileOrFolder);
