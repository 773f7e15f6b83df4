// Asks the server from time to time whether it still knows the player. So far there is nobody to ask.
#pragma once

struct SessionCheck {
  static inline int sent = 0;
  static void Request() { ++sent; }
};
