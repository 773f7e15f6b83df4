#include "server/database_repair.h"

#include <algorithm>
#include <fstream>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "server/database.h"
#include "server/database_connection.h"

using namespace engine;

namespace {

constexpr const char* repairedEnding = ".repaired";
constexpr std::int64_t mostRowsOfAPage = 10'000;  // and below it: so many are lost with it at most
constexpr std::int64_t mostRows = 10'000'000;     // a higher number is damage itself, and counting there takes years

// From here on the repaired file counts. A start that breaks off on the way leaves the rest to the next one.
void replace(const Path& file) {
  const Path repaired = beside(file, repairedEnding);
  if (!fileExists(repaired)) return;
  if (fileExists(file)) setAside(file);
  std::filesystem::rename(repaired, file);
  flushToDisk(file.parent_path());
}

// A copy has no write-ahead log. Where one takes the file's place, or has got there by hand, what lies beside it is
// that of the file before, and would be played over it.
bool hasWalOfAnother(const Path& file) {
  constexpr std::size_t formOfWriting = 18;  // a byte of the file, which is 1 where it is written without one
  char begin[formOfWriting + 1] = {};
  std::ifstream(file, std::ios::binary).read(begin, sizeof begin);
  return fileExists(beside(file, walEnding)) && (!fileExists(file) || begin[formOfWriting] == 1);
}

Path newestSound(const std::vector<Path>& copies) {
  const auto isSound = [](const Path& copy) {
    bool isWhole = false;  // one that can't be opened isn't, but an older one may be
    guarded("opening " + copy.filename().string(), [&] {
      const Connection opened = openDatabase(copy);
      isWhole = !isDamaged(opened.get()) && !tablesIn(opened.get()).empty();
    });
    return isWhole;
  };
  const auto found = std::ranges::find_if(copies, isSound);
  return found == copies.end() ? Path() : *found;
}

bool isNothingThere(const Path& file) { return !fileExists(file) || tablesIn(openDatabase(file).get()).empty(); }

// Row by row, as each may lie on a page that is lost. What the disk can't read now stops the start: it may be well
// tomorrow. Returns how many there were.
std::int64_t copyRows(sqlite3* from, sqlite3* to, const std::string& table) {
  const Statement source(from, "SELECT key, record FROM " + table + " WHERE rowid = ?");
  const Statement target(to, keepingRecord(table));
  std::int64_t last = INT64_MAX, longestGap = mostRowsOfAPage, found = 0;
  try {
    const Statement highest(from, "SELECT max(rowid) FROM " + table);
    if (highest.step() && highest.number(0) >= 0 && highest.number(0) <= mostRows)
      last = longestGap = highest.number(0);
  } catch (const DatabaseFailure& problem) {
    if (!problem.isDamage) throw;
  }
  for (std::int64_t row = 1, gap = 1; row <= last && gap <= longestGap; ++row, ++gap) {
    std::string key, record;
    try {
      source.again();
      source.bind(1, row);
      if (!source.step()) continue;
      key = source.text(0);
      record = source.text(1);
    } catch (const DatabaseFailure& problem) {
      if (!problem.isDamage) throw;
      continue;
    }
    target.again();
    target.bind(1, key);
    target.bind(2, record);
    target.step();
    ++found;
    gap = 0;
  }
  return found;
}

// Whether anything is known of it now.
bool layOver(sqlite3* from, sqlite3* to, const std::string& table) {
  // What was deleted since the copy stays so. Only where something is lost, somebody may come back who had gone.
  const bool isWhole = !isDamaged(from, table);
  run(to, makingTable(table));
  if (isWhole) run(to, "DELETE FROM " + table);
  std::int64_t found = 0;
  try {
    found = copyRows(from, to, table);
  } catch (const DatabaseFailure& problem) {
    if (!problem.isDamage) throw;
  }
  const Statement count(to, "SELECT count(*) FROM " + table);
  count.step();
  logWarning(
      format("{0}: {1} records are from the damaged file, {2} from the copy", table, found, count.number(0) - found));
  return isWhole || count.number(0) > 0;
}

// Whether anything is known of the accounts.
bool layOver(const Path& damaged, const Path& fresh, const std::string& accounts) {
  const Connection from = openDatabase(damaged), to = openDatabase(fresh, "PRAGMA journal_mode = OFF");
  std::vector<std::string> tables;
  try {
    run(from.get(), "PRAGMA writable_schema = ON; BEGIN");  // else a file that is too short can't be read at all
    tables = tablesIn(from.get());
  } catch (const DatabaseFailure& problem) {
    if (!problem.isDamage) throw;
    logWarning("nothing can be read of the damaged file: " + std::string(problem.what()));
  }
  bool isKnown = std::ranges::count(tablesIn(to.get()), accounts) > 0;
  run(to.get(), "BEGIN");
  for (const std::string& table : tables)
    if (layOver(from.get(), to.get(), table) && table == accounts) isKnown = true;
  run(to.get(), "COMMIT");
  return isKnown;
}

// A link keeps its place, and what it leads to is mended there.
Path behindLinks(const Path& file) {
  if (std::filesystem::exists(file)) return std::filesystem::canonical(file);
  if (!std::filesystem::is_symlink(file)) return file;
  return behindLinks(file.parent_path() / std::filesystem::read_symlink(file));
}

// Whoever can't read it is asked about the link.
bool isDamaged(const Path& file, const Path& named) {
  try {
    return fileExists(file) && isDamaged(openDatabase(file).get());
  } catch (const DatabaseFailure& problem) {
    if (problem.isLocked) throw;
    throw CannotOpen(named, problem.what());
  }
}

}  // namespace

CannotOpen::CannotOpen(const Path& which, const std::string& why)
    : runtime_error("The accounts can't be opened, for " + which.string() + " can't be read: " + why +
                    ". Put a copy of it in its place; or move it away, and what it held is gone."),
      file(which) {}

InUse::InUse(const Path& which)
    : runtime_error("The accounts can't be opened, for another program is using " + which.string() +
                    ". End that, and start again."),
      file(which) {}

void setAside(const Path& file) {
  Path aside;
  for (int number = 1; aside.empty() || fileExists(aside); ++number)
    aside = beside(file, ".damaged-" + std::to_string(number));
  logWarning(file.string() + " is kept as " + aside.filename().string());
  // The write-ahead log first: without the file, nobody would know any more whose it is.
  if (fileExists(beside(file, walEnding))) std::filesystem::rename(beside(file, walEnding), beside(aside, walEnding));
  deleteFile(beside(file, indexEnding));
  if (fileExists(file)) std::filesystem::rename(file, aside);
}

void repairDatabase(const Path& named, const std::vector<Path>& copies) {
  const Path file = behindLinks(named);
  if (hasWalOfAnother(file)) setAside(beside(file, walEnding));
  replace(file);
  const bool isBroken = isDamaged(file, named);
  if (!isBroken && (copies.empty() || !isNothingThere(file))) return;
  const Path copy = newestSound(copies), fresh = beside(file, ".new");
  if (!isBroken && copy.empty()) return;
  if (file != named && !fileExists(file))
    throw std::runtime_error("The accounts can't be opened, for " + named.string() + " leads to " + file.string() +
                             ", which isn't there. Bring its disk back, and start again; or delete the link, and the "
                             "newest copy takes its place.");

  logError(file.string() + (isBroken ? " is damaged; " : " is gone; ") +
           (copy.empty() ? "there is no copy of it" : copy.filename().string() + " takes its place"));
  try {
    deleteFile(fresh);
    if (!copy.empty()) std::filesystem::copy_file(copy, fresh);
    if (isBroken && !layOver(file, fresh, named.stem().string())) throw CannotOpen(named, "it is damaged");
  } catch (...) {
    deleteFile(fresh);
    throw;
  }
  flushToDisk(fresh);
  std::filesystem::rename(fresh, beside(file, repairedEnding));
  flushToDisk(file.parent_path());  // before the damaged file goes: else a machine that fails now may know of neither
  replace(file);
}
