// What changes with the day and the week. Both begin at midnight UTC, the week on Monday.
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

// Brings an account up to now. The client begins its day anew only at a login and with TimeUpdate, so these two call
// it.
void keepUp(Account& account, const GameTables& tables);
// The event's letters of the last 24 hours come as one: who stays away for longer misses the others.
void sendNews(Account& account);

std::int64_t secondsLeft(const MessageData& mail);  // until it runs out
bool canBeTaken(const MessageData& mail);
void clearMailbox(Account& account);

constexpr std::chrono::hours foolsBoxPause(4);

int attendanceDay(const Account& account);                        // from 1
void beginSuperPass(Account& account, std::chrono::days length);  // doubles the gift of this day already
int heroOfTheDay(const GameTables& tables);
int heroOnSale(Account& account, const GameTables& tables);  // another, when the player wins that one anyway
int bossOfTheDay(const GameTables& tables, int last);        // over the weekend the last one stays
bool isRunning(const Account& account, int event);
void handOutWorldMissions(Account& account, const GameTables& tables);
