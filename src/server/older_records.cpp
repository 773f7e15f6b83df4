/*
 * Reads a folder of JSON records and hands each on as a database row. A note file in the folder
 * marks it as done, so the caller has to check for it first, then take the records and save them,
 * and write the note last.
 */
#include "server/older_records.h"

#include "engine/base/log.h"
#include "engine/base/utf16.h"
#include "engine/data/json_value.h"
#include "server/database_repair.h"

using namespace engine;

namespace {

constexpr const char* note = "taken-over.txt";

std::string readNow(const Path& file) {
  try {
    return readFile(file).value_or("");
  } catch (const std::filesystem::filesystem_error& problem) {
    throw CannotOpen(file, problem.code().message());
  }
}

}  // namespace

bool isTakenOver(const Path& folder) { return fileExists(folder / note); }

void takeOverRecords(const Path& folder, const std::function<void(const Database::Row&)>& take) {
  for (const std::string& name : listFiles(folder, "*.json")) {
    // This stays outside the guarded step, so that CannotOpen reaches the caller and ends the
    // loop.
    const std::string text = readNow(folder / name);
    guarded("taking over " + (folder / name).string(), [&] {
      const JsonValue entry = parseJson(toUtf8(toUtf16(text)));  // bytes that are no letters cost themselves alone
      take({entry.at("key").get<std::string>(), entry.at("record").dump()});
    });
  }
}

void noteTakenOver(const Path& folder) {
  // A folder that doesn't exist is not created just to hold a note.
  if (!folderExists(folder) || isTakenOver(folder)) return;
  guarded("noting what was taken over", [&] {
    writeFile(folder / note, "What these files held lies in accounts.sqlite now. Nobody reads them any more.\n");
  });
}
