// Daily and weekly changes. Days begin at midnight UTC, weeks on Monday.
#pragma once

#include "engine/base/date.h"

struct Account;
struct GameTables;
struct MessageData;

int dayOf(engine::Date date);  // days since 1970
int today();
int weekOf(int day);
engine::Date endOfToday();
std::string serverTime(engine::Date date);  // "2026-03-01 09:30:00"

// Limits the times until which the player has to wait, as the system's clock may have been ahead when they were set.
void limitWaits(Account& account);
// Updates the account to the current day: its counters, missions, events and the day's gift. Only logins and TimeUpdate
// call this, because the client begins a new day only with their replies. If the system's clock was ahead and is right
// again, the player goes on from today, without getting the gifts of a day twice.
void keepUp(Account& account, const GameTables& tables);
// Sends the gifts of EventList::PUSH that were due in the last 24 hours, all in one mail. Earlier ones are lost.
void sendEventGifts(Account& account);

std::int64_t secondsLeft(const MessageData& mail);  // until the mail expires

constexpr std::chrono::hours foolsBoxPause(4);

int attendanceDay(const Account& account);  // day of the calendar of gifts, from 1
// Begins the super pass, and sends today's attendance gift again, as the pass doubles it.
void beginSuperPass(Account& account, std::chrono::days length);
int heroOfTheDay(const GameTables& tables);
// Returns the hero that the shop sells today: heroOfTheDay if the player owns it (for its skins), otherwise the missing
// hero that the player would win last.
int heroOnSale(Account& account, const GameTables& tables);
int bossOfTheDay(const GameTables& tables, int last);  // `last` on days without a boss
bool isRunning(const Account& account, int event);
void handOutWorldMissions(Account& account, const GameTables& tables);
