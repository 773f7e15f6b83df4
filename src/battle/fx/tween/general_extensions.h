// Small helpers for numbers that are shown digit by digit, and for counters that wrap around.
#pragma once

namespace Vask::Lib {

struct GeneralExtensions {
  static int GetDigitCount(int number);
  // Returns a decimal digit; position 0 has the units. Throws for a negative position.
  static int GetDigit(int number, int position);
};

struct Utils {
  static void CountNMaxReset(int& counter, int max) { counter = counter + 1 < max ? counter + 1 : 0; }
};

}  // namespace Vask::Lib
