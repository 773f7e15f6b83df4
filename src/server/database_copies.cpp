#include "server/database_copies.h"

#include <sqlite3.h>
#include <sys/resource.h>

#include <algorithm>
#include <stdexcept>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/number.h"
#include "server/database_connection.h"

using namespace engine;
using namespace std::chrono_literals;

namespace {

constexpr int daysKept = 5;
constexpr int pagesOfAStep = 64;
constexpr auto oneDay = std::chrono::days(1);
// They begin with a number, as the clock may be set back.
constexpr const char* copyNames = "[0-9][0-9][0-9][0-9][0-9]-*.sqlite";

std::string dayOf(Date date) { return toIsoText(date).substr(0, 10); }
std::string dayOf(const Path& copy) { return copy.stem().string().substr(6); }

}  // namespace

DatabaseCopies::DatabaseCopies(const Path& database)
    : database_(database),
      folder_(database.parent_path() / "copies"),
      unfinished_(folder_ / "unfinished"),
      next_(Date::utcNow()) {
  const std::vector<Path> copies = all();
  if (!copies.empty() && dayOf(copies.front()) == dayOf(next_))
    next_ = next_.startOfDay() + oneDay;
  else if (!fileExists(database))
    wait();
}

DatabaseCopies::~DatabaseCopies() { giveUp(); }

void DatabaseCopies::giveUp() {
  isGivenUp_ = true;
  if (maker_.joinable()) maker_.join();
  isGivenUp_ = false;
}

std::vector<Path> DatabaseCopies::all() const {
  std::vector<Path> copies;
  for (const std::string& name : listFiles(folder_, copyNames)) copies.insert(copies.begin(), folder_ / name);
  return copies;
}

bool DatabaseCopies::make(sqlite3* from) {
  begin();
  return tryToCopy(from);
}

bool DatabaseCopies::isDue() const {
  const TimeSpan left = next_ - Date::utcNow();
  return !isMaking_ && (left <= 0s || left > oneDay);  // the clock may have been ahead
}

// Who has just begun does more within the hour, and a day has one copy.
void DatabaseCopies::wait() { next_ = std::max(next_, Date::utcNow() + 1h); }

void DatabaseCopies::makeMeanwhile(sqlite3* from) {
  giveUp();  // its thread has ended
  begin();
  isMaking_ = true;
  maker_ = std::thread([this, from] {
    setpriority(PRIO_PROCESS, 0, 19);  // of this thread alone: all others go first
    tryToCopy(from);
    isMaking_ = false;
  });
}

void DatabaseCopies::begin() {
  const Date now = Date::utcNow();
  day_ = dayOf(now);
  next_ = now.startOfDay() + oneDay;
}

bool DatabaseCopies::tryToCopy(sqlite3* from) const {
  const bool isThere = guarded("copying the server's database", [&] { copy(from); });
  guarded("clearing away a copy", [&] { deleteFile(unfinished_); });
  return isThere;
}

void DatabaseCopies::copy(sqlite3* from) const {
  std::filesystem::create_directories(folder_);
  deleteFile(unfinished_);
  leaveRoom();
  if (!fill(from)) return;
  {
    const Connection copied = openDatabase(unfinished_, "PRAGMA journal_mode = DELETE");  // it is a file of its own
    if (isDamaged(copied.get())) throw std::runtime_error("it is damaged; the next start of the server mends it");
  }
  flushToDisk(unfinished_);
  const std::vector<Path> earlier = all();
  const int number = earlier.empty() ? 0 : parseInt(earlier.front().filename().string().substr(0, 5)).value_or(0);
  const Path copy = folder_ / format("{0:00000}-{1}.sqlite", number + 1, day_);
  makeWayFor(copy);
  std::filesystem::rename(unfinished_, copy);
  flushToDisk(folder_);
}

// Whoever goes to another version and back makes many a day: its first and its last stay. Days that seem to come after
// the next copy's are counted by themselves, for the clock was ahead then, or is behind now.
void DatabaseCopies::makeWayFor(const Path& next) const {
  const auto day = [](const Path& copy) { return dayOf(copy); };
  std::vector<Path> copies = all();
  copies.insert(copies.begin(), next);
  std::ranges::stable_sort(copies, std::greater(), day);
  int later = 0, earlier = 0;
  for (std::size_t i = 0; i < copies.size(); ++i) {
    const bool isLast = i == 0 || day(copies[i - 1]) != day(copies[i]);
    const bool isFirst = i + 1 == copies.size() || day(copies[i + 1]) != day(copies[i]);
    int& days = day(copies[i]) > day(next) ? later : earlier;
    days += isLast;
    if (days > daysKept || (!isFirst && !isLast)) deleteFile(copies[i]);
  }
}

// By a connection of its own, which sees the accounts as they are now: a disk that is slow to take the copy holds up
// nobody else. Each step is flushed: else all would be at once, and whoever saves then would wait for it.
bool DatabaseCopies::fill(sqlite3* from) const {
  const Connection to = openDatabase(unfinished_, "PRAGMA journal_mode = OFF; PRAGMA synchronous = OFF");
  const Connection beside = openBeside(from);
  if (beside) run(beside.get(), "BEGIN; SELECT 1 FROM sqlite_master");
  sqlite3_backup* const backup = sqlite3_backup_init(to.get(), "main", beside ? beside.get() : from, "main");
  if (!backup) throw std::runtime_error(sqlite3_errmsg(to.get()));
  int result = SQLITE_OK;
  while (!isGivenUp_ && (result == SQLITE_OK || result == SQLITE_BUSY || result == SQLITE_LOCKED)) {
    result = sqlite3_backup_step(backup, pagesOfAStep);
    if (result == SQLITE_OK) flushToDisk(unfinished_);
    std::this_thread::sleep_for(5ms);
  }
  sqlite3_backup_finish(backup);
  if (result != SQLITE_DONE && !isGivenUp_) throw std::runtime_error(sqlite3_errstr(result));
  return result == SQLITE_DONE;
}

// The accounts need it more than their copies do. Where all that may go isn't enough, none goes.
void DatabaseCopies::leaveRoom() const {
  const std::uintmax_t needed = 2 * std::filesystem::file_size(database_);
  const std::vector<Path> copies = all();
  std::uintmax_t room = std::filesystem::space(folder_).available;
  std::size_t kept = copies.size();
  while (room < needed && kept > 1) room += std::filesystem::file_size(copies[--kept]);
  if (room < needed) throw std::runtime_error("there is no room for it on the disk");
  for (; kept < copies.size(); ++kept) deleteFile(copies[kept]);
}

bool DatabaseCopies::makeRoom() {
  if (isMaking_) return giveUp(), true;
  const std::vector<Path> copies = all();
  return copies.size() > 1 && guarded("making room on the disk", [&] { deleteFile(copies.back()); });
}
