// How an operation of the server says no. Nothing that it has done to the caller's account so far is kept.
//   require(account.gold >= price, Error::NotEnoughGold);
#pragma once

#include <string>

// The player reads the text "ERROR_" and the number.
enum class Error {
  Closed = 1,
  BadRequest = 2,  // what no client of ours would send
  NoSession = 6,
  NotFound = 7,
  NotEnoughChips = 11,
  NotEnoughGold = 12,
  UnknownPlayer = 13,
  NotOwned = 15,  // a mod, an item, a spray, a skin, a banner, a box
  AlreadyTaken = 16,
  NotReached = 17,
  Locked = 18,
  IncompleteLineup = 20,
  NoBattle = 21,
  ForgedPacket = 22,
  DailyLimit = 23,
  HeroNotOwned = 24,
  HeroBusy = 25,
  OfferOver = 26,
  NotEnoughBalls = 27,
  NoRoom = 28,
  NotEnoughSuperBalls = 36,

  NameTaken = 37,
  BadName = 38,
  InClan = 40,
  NotInClan = 41,
  NotMaster = 42,
  ClanFull = 43,
  MasterMustStay = 44,
  LineRefused = 51,
  InParty = 60,
  NoParty = 61,
  PartyFull = 62,
  PartyPlaying = 63,
  HeroOwned = 121,
  OneReviewADay = 162,
  AnotherDevice = 999,
  AccountTaken = 1003,
  SignInFailed = 1009,
};

struct Refusal {
  Error error;
  std::string details = {};  // the reply's D
};

inline void require(bool holds, Error otherwise) {
  if (!holds) throw Refusal{otherwise};
}
