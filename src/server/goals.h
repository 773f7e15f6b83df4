// Whether a player has done what a mission, a lesson or a research goal asks. The client judges the same to light its
// buttons; this is the judgement that counts.
#pragma once

class ClickSchoolScript;
class MissionScript;
class ResearchScript;
struct Account;
struct GameTables;

bool hasReached(const Account& account, const MissionScript& mission);
bool hasReached(const Account& account, const ClickSchoolScript& lesson, const GameTables& tables);
bool hasReached(const Account& account, const ResearchScript& goal, const GameTables& tables);  // its price aside
