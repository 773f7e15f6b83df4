/*
 * Cuts a table's text into lines and cells, and converts each cell to the type of the field it
 * fills. nextRow takes a line and resets the state of the row; after that, each read takes the
 * next cell off the front of rest_, so the calls must follow the order of the columns. Wrong types
 * end in an exception, while doubtful values are stored and go to the shared error log.
 */
#include "core/tables/cells.h"

#include <algorithm>
#include <optional>

#include "core/tables/lang.h"
#include "core/tables/missing_text.h"
#include "core/tables/table_faults.h"
#include "engine/base/number.h"
#include "engine/base/split.h"
#include "engine/base/utf16.h"

namespace {

// Fast parser for numbers without a sign and with up to 7 digits, as in nearly all cells. Other texts are left to the
// engine's parser.
struct ShortNumber {
  int digits = 0;  // all digits as a whole number, without the decimal point
  int decimals = 0;
  bool hasPoint = false;
  bool valid = false;

  explicit ShortNumber(std::string_view text) {
    // Seven digits and a point fit. Eight digits pass too, but can't overflow an int, and the last
    // check sorts out those that are too large.
    if (text.size() > 8) return;
    for (const char c : text) {
      if (c == '.' && !hasPoint) {
        hasPoint = true;
      } else if (c >= '0' && c <= '9') {
        digits = digits * 10 + (c - '0');
        // Adds 1 for each digit after the point: "12.50" gives digits 1250 and decimals 2, which
        // toFloat turns into 1250 / 100 = 12.5.
        decimals += hasPoint;
      } else {
        return;
      }
    }
    // Demands at least one digit, so "" and "." are invalid. Below 10,000,000 a float holds every
    // whole number exactly, which toFloat relies on.
    valid = text.size() > std::size_t(hasPoint) && digits < 10'000'000;
  }
};

std::optional<int> toInt(std::string_view text) {
  const ShortNumber number(text);
  return number.valid && !number.hasPoint ? number.digits : engine::parseInt(text);
}

std::optional<float> toFloat(std::string_view text) {
  // Both numbers are exact, so their quotient is the nearest float.
  constexpr float powers[] = {1, 10, 100, 1e3f, 1e4f, 1e5f, 1e6f, 1e7f};
  const ShortNumber number(text);
  return number.valid ? float(number.digits) / powers[number.decimals] : engine::parseFloat(text);
}

// The column's name in a spreadsheet: "A" to "Z", then "AA".
std::string columnName(int column) {
  // Counts from 0: 25 is "Z", 26 is "AA", 27 is "AB". Two letters reach up to 701, "ZZ".
  std::string name(1, char('A' + column % 26));
  if (column >= 26) name.insert(0, 1, char('A' - 1 + column / 26));
  return name;
}

}  // namespace

bool Cells::nextRow(std::string_view& text) {
  do {
    if (text.empty()) return line_ = 0, false;
    ++line_;
    rest_ = text.substr(0, text.find('\n'));
    text.remove_prefix(std::min(rest_.size() + 1, text.size()));
    // Must follow the removal from text, which needs the length with the "\r". A line with nothing
    // else becomes empty here and is skipped.
    if (rest_.ends_with('\r')) rest_.remove_suffix(1);
  } while (rest_.empty());
  ++row_;
  column_ = 0;
  atEnd_ = leftOut_ = false;
  // Read ahead without using up the cell, so the id is known before the first read. It is 0 if the
  // cell is no whole number.
  id_ = toInt(rest_.substr(0, rest_.find(','))).value_or(0);
  return true;
}

std::string_view Cells::next() {
  if (atEnd_) throw TableError("column " + columnName(column_) + " is missing");
  std::size_t length = 0;  // cells are short, so this is faster than std::find
  while (length < rest_.size() && rest_[length] != ',') ++length;
  const std::string_view cell = rest_.substr(0, length);
  ++column_;
  // A comma at the end of the line leaves one more, empty cell: "1,2," has three.
  atEnd_ = length == rest_.size();
  rest_.remove_prefix(length + !atEnd_);
  return cell;
}

void Cells::skip(int columns) {
  for (int i = 0; i < columns && !atEnd_; ++i) next();
}

void Cells::fail(std::string_view cell, const char* expected) const {
  throw TableError("column " + columnName(column_ - 1) + ": \"" + std::string(cell) + "\" is " + expected);
}

void Cells::read(int& field, int least, int most) {
  const std::string_view cell = next();
  const std::optional<int> number = toInt(cell);
  if (!number) fail(cell, "no whole number");
  field = *number;
  if (field < least || field > most) report(cell, "OUT OF RANGE");
}

void Cells::read(float& field, float least, float most) {
  const std::string_view cell = next();
  const std::optional<float> number = toFloat(cell);
  if (!number) fail(cell, "no number");
  field = *number;
  if (field < least || field > most) report(cell, "OUT OF RANGE");
}

void Cells::read(std::string& field, int mostLetters) {
  field = next();
  if (TableFaults::isFiling && int(engine::utf16Length(field)) > mostLetters) report(field, "TOO LONG");
}

void Cells::read(std::vector<std::string>& list, int mostLetters) {
  std::string cell;
  // The limit applies to the whole cell with its semicolons, not to each part.
  read(cell, mostLetters);
  list = engine::split<std::string>(cell, ';');
}

void Cells::read(std::vector<int>& list) {
  std::vector<std::string> parts;
  read(parts);
  list.clear();
  for (const std::string& part : parts) {
    const std::optional<int> number = toInt(part);
    if (!number) fail(part, "no whole number");
    list.push_back(*number);
  }
}

void Cells::text(std::string& field, std::string_view property) {
  // At the end of the line next() would throw, so it isn't called. Otherwise the cell is used up
  // even when the table is read alone, to keep later columns in step.
  const bool expected = atEnd_ || next() != "0";
  if (isAlone()) return;
  const TextsMayBeMissing triedOnly;
  field = Lang::SCRIPT_MSG(table_, property, id_);
  if (field.empty() && expected) report(property, "NO TEXT");
}

void Cells::text(std::vector<std::string>& list, std::string_view property) {
  std::string all;
  text(all, property);
  list = engine::split<std::string>(all, ';');
}

void Cells::report(std::string_view value, std::string_view fault) const {
  if (isAlone() || !TableFaults::isFiling) return;
  std::string& log = TableFaults::errorLog;
  // Writes a line such as "spray,3,B,120,OUT OF RANGE,". The column is the one read last, so a
  // cell must have been read before.
  log.append(table_).append(",").append(std::to_string(row_)).append(",").append(columnName(column_ - 1));
  log.append(",").append(value).append(",").append(fault).append(",\n");
}
