/*
 * Reads decimal digits by repeated division, for either sign.
 */
#include "battle/fx/tween/general_extensions.h"

#include <cstdlib>
#include <stdexcept>

namespace Vask::Lib {

int GeneralExtensions::GetDigitCount(int number) {
  int count = 1;
  while ((number /= 10) != 0) ++count;
  return count;
}

int GeneralExtensions::GetDigit(int number, int position) {
  if (position < 0) throw std::invalid_argument("Position must be positive.");
  for (; position > 0 && number != 0; --position) number /= 10;
  // For -472 and position 1, `number` is -47 here and the result is 7.
  return std::abs(number % 10);
}

}  // namespace Vask::Lib
