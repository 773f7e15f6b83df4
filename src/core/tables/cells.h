// The cells of one line of a data table, taken from left to right. A row says once, in its `read`, what each column
// holds:
//
//   void SprayScript::read(Cells& row) {
//     row.read(ID, 0, 99);            // a number and its range
//     row.read(Rank);                 // an enumeration
//     row.text(ColorName, "name");    // the player's text "spray_name_7"; the cell only says "0" when there is none
//     row.read(heroes);               // a list, separated by ";"
//   }
//
// A cell that isn't what it must be, or is missing, ends the loading of the table. Ranges are for whoever writes the
// tables: a value outside of one is taken as it is, and reported when the tables are checked.
#pragma once

#include <climits>
#include <limits>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// Ends the loading of a table; the message says what is wrong with it.
struct TableError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// An enumeration that names its type, as in `enum KIND : int`: no other can hold what a damaged table may say.
template <class Enum>
concept HoldsAnyNumber = std::is_enum_v<Enum> && requires { Enum{0}; };

class Cells {
 public:
  static constexpr int anyLength = INT_MAX;

  // The server reads the same rows, each alone: without texts, and without the client's other tables.
  enum Reading { WithTheOthers, Alone };
  explicit Cells(std::string_view tableName, Reading reading = WithTheOthers) : table_(tableName), reading_(reading) {}
  bool isAlone() const { return reading_ == Alone; }
  // Takes the next line that isn't empty from `text`; false if there is none.
  bool nextRow(std::string_view& text);

  void read(int& field, int least = INT_MIN, int most = INT_MAX);
  void read(float& field, float least = std::numeric_limits<float>::lowest(),
            float most = std::numeric_limits<float>::max());
  void read(std::string& field, int mostLetters = anyLength);
  void read(std::vector<int>& list);
  void read(std::vector<std::string>& list, int mostLetters = anyLength);
  template <HoldsAnyNumber Enum>
  void read(Enum& field) {
    int number = int(field);
    read(number);
    field = Enum(number);
  }
  template <HoldsAnyNumber Enum>
  void read(std::vector<Enum>& list) {
    std::vector<int> numbers;
    read(numbers);
    list.clear();
    for (const int number : numbers) list.push_back(Enum(number));
  }
  void text(std::string& field, std::string_view property);  // also behind the last cell
  void text(std::vector<std::string>& list, std::string_view property);
  void skip(int columns = 1);
  bool atEnd() const { return atEnd_; }

  // For whoever writes the tables: the row stays as it is.
  void report(std::string_view value, std::string_view fault) const;
  // The row doesn't go into the table.
  void leaveOut() { leftOut_ = true; }

  int line() const { return line_; }  // from 1, for messages; 0 once all are read
  // The whole number in the first column.
  int id() const { return id_; }
  bool isLeftOut() const { return leftOut_; }

 private:
  std::string_view next();
  [[noreturn]] void fail(std::string_view cell, const char* expected) const;

  std::string_view table_;
  Reading reading_;
  int line_ = 0;           // from 1
  int row_ = 0;            // from 1, empty lines not counted
  int column_ = 0;         // the next one
  std::string_view rest_;  // from there on
  bool atEnd_ = false;
  int id_ = 0;
  bool leftOut_ = false;
};
