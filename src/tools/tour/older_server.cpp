/*
 * Derives from today's content and replies what a server without the latest additions would offer.
 * `packOlderContent` sends the files of each package through `olderFile` into a source folder, and
 * packs that at the end. `makeOlder` edits one reply in place, and strips the names in `newFields`
 * from the outer JSON as well as from JSON that travels inside it as text.
 */
#include "tools/tour/older_server.h"

#include <algorithm>

#include "core/base/compress_util.h"
#include "engine/base/split.h"
#include "engine/base/text.h"
#include "engine/data/assets.h"
#include "engine/data/json_value.h"
#include "engine/data/pack.h"

using namespace engine;

namespace {

// Fields that replies have got lately. Whoever adds one adds its name here, for a while.
constexpr const char* newFields[] = {"plays_conquest", "wounds", "doubled", "worn",          "torn",        "struck",
                                     "stars",          "lost",   "r_point", "conquest_gold", "conquest_mod"};

std::string joined(const std::vector<std::string>& parts, const char* between) {
  std::string text;
  for (const std::string& part : parts) text += (text.empty() ? "" : between) + part;
  return text;
}

// A column that nobody fills yet may have come yesterday.
std::string withoutNewColumn(const std::string& table) {
  std::vector<std::vector<std::string>> rows;
  for (const std::string& line : split<std::string>(table, '\n'))
    if (!line.empty()) rows.push_back(split<std::string>(line, ','));
  // The last column counts as new only if each row is as long as the first and ends in 0: "1,5,0"
  // and "2,7,0" become "1,5" and "2,7". A single other value, or a heading, keeps the table as it
  // is.
  const bool isNew =
      std::ranges::all_of(rows, [&](const auto& row) { return row.size() == rows[0].size() && row.back() == "0"; });
  if (!isNew) return table;
  std::string older;
  for (std::vector<std::string>& row : rows) {
    row.pop_back();
    older += joined(row, ",") + "\n";
  }
  return older;
}

// Empty lines are dropped and not counted. Of seven lines with text, the third and the sixth go.
std::string withoutEachThirdLine(const std::string& text) {
  std::string older;
  int number = 0;
  for (const std::string& line : split<std::string>(text, '\n'))
    if (!line.empty() && ++number % 3 != 0) older += line + "\n";
  return older;
}

// Of its screens and models nothing fits any more. Of pictures and sounds each fourth is new, and others were redrawn.
std::optional<std::string> olderFile(const std::string& name, const std::string& bytes, int number) {
  // Nullopt leaves the file out of the package. The order of the checks matters: a table whose
  // name starts with "desc" loses lines, not a column.
  if (name == "package.json") return {};
  if (name.ends_with(".template") || name.ends_with(".scene") || name.ends_with(".clip")) return "{}";
  if (name.ends_with(".animator")) return {};
  if (name.starts_with("desc")) return withoutEachThirdLine(bytes);
  if (name.ends_with(".csv")) return withoutNewColumn(bytes);
  if (name.ends_with(".json")) return bytes;  // the maps, by which that server judges battles
  // `number` runs on through the packages and also counts files that were handled above, so the
  // choice depends on the order of listing. A line break at the end changes the bytes of an .svg
  // but not its picture.
  if (number % 4 == 0) return {};
  return name.ends_with(".svg") ? bytes + "\n" : bytes;
}

// Erases the names from this object, then descends into the objects and arrays within it. An array
// has no names of its own, but its entries are searched.
void drop(JsonValue& value) {
  if (value.is_object())
    for (const char* const name : newFields) value.erase(name);
  for (JsonValue& entry : value)
    if (entry.is_structured()) drop(entry);
}

std::string withoutNewFields(const std::string& json) {
  JsonValue value = parseJson(json);
  drop(value);
  return value.dump();
}

}  // namespace

Path packOlderContent(const Path& folder) {
  int number = 0;
  for (const auto& package : std::filesystem::directory_iterator(folders().content / "packages")) {
    if (!package.is_directory() || package.path().filename() == "tutorial") continue;  // that is new, too
    const std::unique_ptr<FileSource> files = folderSource(package.path().string());
    for (const std::string& name : files->names())
      if (const auto older = olderFile(name, *files->read(name), ++number))
        writeFile(folder / "source" / package.path().filename() / name, *older);
  }
  packContent(folder / "source", folder / "packed");
  return folder / "packed";
}

// The login's reply travels packed, and a socket's message within a frame.
void makeOlder(const std::string& address, std::string& reply) {
  const bool isOfGame =
      address.starts_with("ws:") || address.find("/Game/") != address.npos || address.find("/Auth/") != address.npos;
  // Replies from other addresses, and those that aren't a JSON object, stay untouched.
  if (!isOfGame || !reply.starts_with('{')) return;
  JsonValue value = parseJson(reply);
  // To `drop`, packed or quoted JSON is a mere string, into which it doesn't descend. These two
  // parts are therefore unpacked, stripped and put back by themselves, before the outer object is
  // handled.
  if (value.contains("zip")) {
    const std::optional<std::string> inner = CompressUtil::Decompression(value["zip"].get<std::string>());
    value["zip"] = CompressUtil::Compression(withoutNewFields(*inner));
  }
  if (value.contains("C") && value["C"].is_string()) value["C"] = withoutNewFields(value["C"].get<std::string>());
  drop(value);
  reply = value.dump();
}

bool isOfOlderServer(std::string_view logLine) {
  return logLine.ends_with("is missing; its fields keep their defaults");
}
