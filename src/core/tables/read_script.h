// The texts of the data tables.
#pragma once

#include <string>
#include <string_view>

class ReadScript {
 public:
  // The text stays as long as the content package that it comes from. Throws a TableError when there is none. With
  // IsCheckCRC its checksum joins Mathfx::DATA_CRC.
  static std::string_view readFile(const std::string& fileName, bool IsCheckCRC);
};
