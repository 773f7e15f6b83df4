// Copies of the server's database, in the folder "copies" beside it: one a day while it runs, and one before another
// version of the program first writes. Those of the last five days stay, of each the first and the last.
#pragma once

#include <atomic>
#include <thread>
#include <vector>

#include "engine/base/date.h"
#include "engine/base/files.h"

struct sqlite3;

class DatabaseCopies {
 public:
  explicit DatabaseCopies(const engine::Path& database);
  ~DatabaseCopies();  // one that isn't finished is given up

  std::vector<engine::Path> all() const;  // the newest first

  // Returns when it is there; false when it failed, which the log tells.
  bool make(sqlite3* from);
  bool isDue() const;  // that of the day
  void wait();         // there is nothing to lose yet
  // On a thread of its own, in steps so small that nobody waits for them.
  void makeMeanwhile(sqlite3* from);
  // For a full disk: all but the newest may go, one a call. False when nothing is left to give.
  bool makeRoom();

 private:
  void begin();
  bool tryToCopy(sqlite3* from) const;
  void copy(sqlite3* from) const;
  bool fill(sqlite3* from) const;  // false when it is given up
  void makeWayFor(const engine::Path& next) const;
  void leaveRoom() const;
  void giveUp();

  const engine::Path database_, folder_, unfinished_;
  engine::Date next_;
  std::string day_;  // of the copy that is being made
  std::thread maker_;
  std::atomic<bool> isMaking_ = false, isGivenUp_ = false;
};
