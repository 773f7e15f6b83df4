// All that the server keeps, in one file. Whatever a request, a socket's message or a tick of the clock changes happens
// whole or not at all, on the disk and in memory:
//
//   Transaction whole(database);
//   ...                            // stores save, messages are sent, memory under `protect` changes
//   whole.commit();                // throws DatabaseFailure when the disk refuses; then nothing of it has happened
//
// Records are saved in one of two ways. What somebody is told of must be on the disk first. What follows from the time
// alone, or what others can live without, may wait: when the disk refuses, it holds in memory, and is written together
// with whatever comes next. So reading, chatting and logging in go on.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/base/descriptor.h"
#include "engine/base/files.h"
#include "server/database_failure.h"

class DatabaseCopies;
class Statement;
struct sqlite3;

enum class Saving { Now, WithTheNext };

class Database {
 public:
  // What is damaged is repaired (database_repair.h). Throws CannotOpen where that can't be, and InUse while another
  // program has the file.
  explicit Database(const engine::Path& file);
  ~Database();
  Database(const Database&) = delete;
  Database& operator=(const Database&) = delete;

  struct Row {
    std::string key, text;
  };
  // In portions, so that many accounts don't lie in memory twice. False when nothing has ever been kept in that table.
  bool read(const std::string& table, const std::function<void(std::vector<Row>& portion)>& take) const;

  struct Place {
    std::string table, key;
    auto operator<=>(const Place&) const = default;
  };
  // What copies of the file have there, the newest first: for a text that turns out to be damaged.
  std::vector<std::string> earlier(const Place& place) const;
  // Within a transaction: what is to stand there from now on, if anything, and how memory gets back to what it was.
  void keep(const Place& place, std::optional<std::string> text, Saving when, std::function<void()> undo);
  // When the transaction fails, the value is again what it is now. So it has to live, in its place, until that ends.
  template <class Value>
  void protect(Value& value) {
    if (depth_ == 0 || !protected_.insert(&value).second) return;
    undo_.push_back([&value, before = std::make_shared<Value>(value)] {
      std::destroy_at(&value);
      std::construct_at(&value, std::move(*before));
    });
  }
  // What others can see happens once all is saved; at once without a transaction.
  void afterwards(std::function<void()> deed);
  // A transaction for what the clock does: should it fail, the next tick tries again.
  void attempt(const std::function<void()>& act);
  // For the clock: makes a copy a day, if there is anything to lose, and looks whether a disk that refuses is well
  // again.
  void passTime(bool isWorthCopying = true);

 private:
  friend class Transaction;
  using Writes = std::map<Place, std::optional<std::string>>;

  void greetVersion();
  void save();
  void saveAll();
  void write(const Writes& all);
  void writeOnce(const Writes& all);
  void reserveRoom();
  void tryToWriteNothing();
  bool makeRoom(int tries);
  const Statement& prepared(const std::string& text);
  void change(const std::string& statement, const std::vector<const std::string*>& values);
  void end();

  std::recursive_mutex mutex_;  // a program beside the server may prepare accounts
  std::unique_ptr<DatabaseCopies> copies_;
  std::optional<engine::Descriptor> lock_;  // goes after the connection, whose own locks end with it
  std::unique_ptr<sqlite3, int (*)(sqlite3*)> connection_;
  std::int64_t version_ = 0;                                      // of the program that wrote last
  std::map<std::string, std::unique_ptr<Statement>> statements_;  // by their text, ready to run again
  int depth_ = 0;                                                 // a transaction within another is a part of it
  bool hasFailed_ = false, mustBeSaved_ = false, isRefusing_ = false;
  Writes writes_, late_;  // of this transaction; what the disk refused of earlier ones
  std::vector<std::function<void()>> undo_, afterwards_;
  std::set<const void*> protected_;
};

class Transaction {
 public:
  // When a server can't start, its memory is gone before the transaction is: then there is nothing to put right.
  enum class Memory { Stays, MayGo };

  explicit Transaction(Database& database, Memory memory = Memory::Stays)
      : database_(database), lock_(database.mutex_), memory_(memory) {
    ++database_.depth_;
  }
  ~Transaction();
  Transaction(const Transaction&) = delete;
  Transaction& operator=(const Transaction&) = delete;

  void commit();

 private:
  Database& database_;
  const std::unique_lock<std::recursive_mutex> lock_;
  const Memory memory_;
  bool isCommitted_ = false;
};
