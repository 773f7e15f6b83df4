// How an operation of the server says no. Nothing that it has done to the caller's account so far is kept.
//   require(account.gold >= price, Error::NotEnoughGold);
#pragma once

#include <string>

enum class Error;  // rules/errors.h

struct Refusal {
  Error error;
  std::string details = {};  // the reply's D
};

inline void require(bool holds, Error otherwise) {
  if (!holds) throw Refusal{otherwise};
}
