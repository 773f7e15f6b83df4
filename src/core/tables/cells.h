// Reads the cells of a data table's line from left to right. Each row class defines its columns in `read`:
//
//   void SprayScript::read(Cells& row) {
//     row.read(ID, 0, 99);            // a number and its range
//     row.read(Rank);                 // an enumeration
//     row.text(ColorName, "name");    // the player's text "spray_name_7"; the cell only says "0" when there is none
//     row.read(heroes);               // a list, separated by ";"
//   }
//
// A missing cell, or one of the wrong type, makes the table fail to load. Ranges only help the authors of the tables: a
// value outside its range is accepted, and reported when the tables are checked.
#pragma once

#include <climits>
#include <limits>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// Makes the table fail to load; the message describes the fault.
struct TableError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// An enumeration with a fixed underlying type, as in `enum KIND : int`. Only these can hold any number that a damaged
// table may contain.
template <class Enum>
concept HoldsAnyNumber = std::is_enum_v<Enum> && requires { Enum{0}; };

class Cells {
 public:
  static constexpr int anyLength = INT_MAX;

  // The server reads single tables (`Alone`): without texts, and without access to the client's other tables.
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
  void text(std::string& field, std::string_view property);  // the column may be missing at the end of a line
  void text(std::vector<std::string>& list, std::string_view property);
  void skip(int columns = 1);
  bool atEnd() const { return atEnd_; }

  // Reports a fault to the authors of the tables; doesn't change the row.
  void report(std::string_view value, std::string_view fault) const;
  // Excludes the row from the table.
  void leaveOut() { leftOut_ = true; }

  int line() const { return line_; }  // from 1, for messages; 0 after the last line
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
  int column_ = 0;         // the next column
  std::string_view rest_;  // the rest of the line, from that column on
  bool atEnd_ = false;
  int id_ = 0;
  bool leftOut_ = false;
};
