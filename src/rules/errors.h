// Reasons for which the server refuses a request. A reply contains the number, and the player sees the text "ERROR_"
// with that number.
#pragma once

#include <string>

enum class Error {
  Closed = 1,        // unused: this server is never closed by its operators
  BadRequest = 2,    // expected only if the client was modified
  LoginFailed = 3,   // temporary; trying again may help
  NoAccountYet = 5,  // at the login; the client treats NotFound there in the same way
  NoSession = 6,
  NotFound = 7,
  AccountUnreadable = 8,  // its record is kept, see server/store.h
  CannotSave = 9,         // nothing has changed, and trying again may help
  NotEnoughChips = 11,
  NotEnoughGold = 12,
  UnknownPlayer = 13,
  NotOwned = 15,  // a mod, an item, a spray, a skin, a banner, a box
  AlreadyTaken = 16,
  NotReached = 17,
  Locked = 18,
  LeagueClosed = 19,  // unused: this server's league never closes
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
  StageConquered = 64,
  NoActionPoint = 65,
  ConquestOver = 66,
  HeroOwned = 121,
  OneReviewADay = 162,
  AnotherDevice = 999,
  AccountTaken = 1003,
  SignInFailed = 1009,
};

// The error as replies contain it:  if (reply.E == codeOf(Error::NotInClan)) ...
inline std::string codeOf(Error error) { return std::to_string(int(error)); }
