// The connections that stay open, for the chats. So far there are none.
#pragma once

class Nets {
 public:
  static void Reset() {}
};
