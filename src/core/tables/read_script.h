// Loads the text files of the data tables.
#pragma once

#include <string>
#include <string_view>

class ReadScript {
 public:
  // Returns a table's text, which is valid as long as its content package is loaded. Throws a TableError if there is no
  // such file. With IsCheckCRC, appends the checksum to Mathfx::DATA_CRC.
  static std::string_view readFile(const std::string& fileName, bool IsCheckCRC);
  // Returns the number made of all digits in a cell: 12 for "id12". Throws a TableError if there are no digits, or too
  // many.
  static int parseInt(std::string_view cell);
};
