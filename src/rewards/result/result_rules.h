// Decisions of the result screen, apart from its widgets: titles, buttons, badges, and where its shortcuts lead.
#pragma once

#include <array>
#include <span>
#include <string>

class ResultUIData;

namespace result_rules {

// `ended`: not won, but no defeat either, because what was achieved counts, such as the rounds held in a defence.
enum class Verdict { won, lost, ended };

struct Header {
  Verdict verdict = Verdict::ended;
  std::string title;                        // two lines
  const char* startLabel = "BATTLE_START";  // key of the start button's text
  bool showsBoss = false;                   // the start button shows the boss's face: the stage has no further part
  bool canStart = true;                     // false: the start button is disabled until a battle is possible
};
Header headerOf(const ResultUIData& record);
int challengeReached(int stageId);  // level that the player has chosen for the stage's challenge; 0: none
std::string GetDefenceTime(int seconds);

// What one hero did in the battle.
struct Deeds {
  int dealt = 0, taken = 0;  // damage
  int skills = 0;
  float accuracy = 0, evasion = 0;  // percent
};
std::string deedCaptions();  // one caption per line, in the order of deedValues
std::string deedValues(const Deeds& deeds);

// The best hero in each measure. Ties go to the earlier hero, also if all have 0.
struct Badge {
  const char* key;
  std::size_t hero;
};
std::array<Badge, 5> badgesOf(std::span<const Deeds> heroes);

// Initial data for the lobby's views to which the result screen leads: heroPage shows a hero in the line-up for the
// battle's mode, bookPage other players' line-ups for that mode.
std::string heroPage(const ResultUIData& record, int heroId);
std::string bookPage(const ResultUIData& record);

}  // namespace result_rules
