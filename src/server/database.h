// The server's records: an SQLite file in WAL mode, with one table for each store (store.h). Each request, socket
// message and tick of the clock is one transaction:
//
//   database.transact([&] {
//     accounts.save(nickname, account);             // throws DatabaseFailure if the disk refuses
//     database.protect(room);                       // memory outside of the stores, before it changes
//     database.afterwards([=] { tell(nickname); })  // once all of it is saved
//   });
//
// If it throws, the file and the memory are as before. Saved data survives a crash of the program; a power failure can
// lose the last transactions. SQLite first writes changes into a second file, the write-ahead log. `merge` moves them
// into the database, so that this file alone is complete and can be copied. The folder `copies` beside it holds a copy
// for each of the last five days with changes; today's is renewed every ten minutes while there are new ones.
#pragma once

#include <functional>
#include <future>
#include <memory>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/base/files.h"

struct DatabaseFailure : std::runtime_error {
  using runtime_error::runtime_error;
  bool isDamage = false;
};

class Database {
 public:
  // Makes the file if there is none. If it is damaged or missing, its newest sound copy takes its place; a damaged one
  // is renamed. Throws if the disk has no room for the copy.
  explicit Database(const engine::Path& file);
  ~Database();

  // Set if the file was damaged or missing: the day of the copy in its place, as in "2026-06-10"; empty if a damaged
  // file had no copy.
  const std::optional<std::string>& restoredCopy() const { return restoredCopy_; }

  // Runs `work` as a transaction, or as a part of the one that is running.
  void transact(const std::function<void()>& work);
  // Like transact, but doesn't throw. For the server's clock, whose next tick tries again.
  void attempt(const std::function<void()>& work);
  // Restores `value` if the transaction fails. It must stay at its address until the end of the transaction.
  template <class Value>
  void protect(Value& value) {
    whenUndone([&value, before = value]() mutable {  // some types can't be assigned
      std::destroy_at(&value);
      std::construct_at(&value, std::move(before));
    });
  }
  void whenUndone(std::function<void()> restore);
  void afterwards(std::function<void()> action);  // runs `action` once the transaction is saved; at once if none runs

  // For Store. The names of tables aren't escaped, so they must be constants of the program.
  struct Row {
    std::string key, record;
  };
  void read(const std::string& table, const std::function<void(Row row)>& take);
  // Returns false if the table has this very record already.
  bool write(const std::string& table, const std::string& key, const std::string& record);
  void erase(const std::string& table, const std::string& key);

  // Moves the changes from the write-ahead log into the database file, unless another connection is reading them.
  void merge();
  // Calls `merge` two seconds after a change. `now` is the time of any steady clock, in seconds.
  void mergeSoon(double now);
  // Every ten minutes, if anything has changed since the last copy, begins one that replaces today's earlier one. It is
  // made on a thread of its own.
  void copyRegularly(double now);

 private:
  class Connection;
  // A copy has a number, by which the copies are ordered: the system's clock may have been wrong when they were made.
  struct Copy {
    engine::Path file;
    int number;
  };
  static bool isSound(const engine::Path& file);
  std::vector<Copy> copies() const;  // the newest first
  void replaceDamaged();
  void setAside() const;
  bool hasMissedFiles() const;
  void takeOverFiles(const std::string& table);

  const engine::Path file_, folderOfCopies_;
  std::optional<std::string> restoredCopy_;
  std::unique_ptr<Connection> connection_;
  std::recursive_mutex mutex_;  // tests, the tour and benches prepare accounts beside the server's thread
  bool isOpen_ = false;         // whether a transaction is running
  std::vector<std::function<void()>> undo_, afterwards_;
  // Connection::changes at the last merge and at the last copy; -1: an earlier run may have left changes.
  int merged_ = -1, copied_ = -1;
  std::optional<double> mergeDue_;  // see mergeSoon
  std::optional<double> copyDue_;   // see copyRegularly
  std::future<void> copying_;
};
