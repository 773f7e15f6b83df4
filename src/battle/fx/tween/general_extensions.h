// Small helpers for numbers that are shown digit by digit, and for counters that go round.
#pragma once

namespace Vask::Lib {

struct GeneralExtensions {
  static int GetDigitCount(int number);
  // Position 0 holds the units. Throws for a negative one.
  static int GetDigit(int number, int position);
};

struct Utils {
  static void CountNMaxReset(int& counter, int max) { counter = counter + 1 < max ? counter + 1 : 0; }
};

}  // namespace Vask::Lib
