// The texts of the data tables.
#pragma once

#include <string>
#include <string_view>

class ReadScript {
 public:
  // The text stays as long as the content package that it comes from. Throws a TableError when there is none. With
  // IsCheckCRC its checksum joins Mathfx::DATA_CRC.
  static std::string_view readFile(const std::string& fileName, bool IsCheckCRC);
  // The digits of a cell, whatever stands between them: "id12" is 12. Throws a TableError when they make no number.
  static int parseInt(std::string_view cell);
};
