// What the result screen decides, apart from its widgets.
#pragma once

#include <array>
#include <span>
#include <string>

class ResultUIData;

namespace result_rules {

// A defence is never lost: it ends, and the rounds before count.
enum class Verdict { won, lost, ended };

struct Header {
  Verdict verdict = Verdict::ended;
  std::string title;                        // two lines
  const char* startLabel = "BATTLE_START";  // a key
  bool showsBoss = false;                   // on the start button: the stage has no further part
  bool canStart = true;                     // else that button waits until one may
};
Header headerOf(const ResultUIData& record);
// Whether a boss of the world has fallen for the first time. Then the start button leads to the next stage.
bool endsStory(const ResultUIData& record);
int challengeReached(int stageId);  // 0 for the stage itself
std::string GetDefenceTime(int seconds);

// What one hero did in the battle.
struct Deeds {
  int dealt = 0, taken = 0;  // damage
  int skills = 0;
  float accuracy = 0, evasion = 0;  // percent
};
std::string deedCaptions();  // a line each, as in deedValues
std::string deedValues(const Deeds& deeds);

// Who did best at each. A tie goes to the earlier hero; where all are at 0 the place is that after the last.
struct Badge {
  const char* key;
  std::size_t hero;
};
std::array<Badge, 5> badgesOf(std::span<const Deeds> heroes);

// What the lobby's views open with after that battle: a hero in the battle's line-up, and how others line up for it.
std::string heroPage(const ResultUIData& record, int heroId);
std::string bookPage(const ResultUIData& record);

}  // namespace result_rules
