// The exception that refuses a request. What the request has changed is undone.
//   require(account.gold >= price, Error::NotEnoughGold);
#pragma once

#include <string>

enum class Error;  // rules/errors.h

struct Refusal {
  Error error;
  std::string details = {};  // sent as the reply's field `D`
};

inline void require(bool condition, Error otherwise) {
  if (!condition) throw Refusal{otherwise};
}
