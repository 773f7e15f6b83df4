// Sends requests and hands out their replies. So far only what the soft restart clears.
#pragma once

class HttpAgent {
 public:
  static void TIME_CHECK_CLEAR() {}  // every kind of request may be sent at once again
};

class HttpWating {
 public:
  static void Clear() {}  // takes the waiting circle away
};
