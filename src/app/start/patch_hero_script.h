// The quiz during a download: which of two heroes is like the player? Quiz t is about the heroes 2t - 1 and 2t.
// Its tables are built in, and its texts shipped, as the content isn't downloaded yet.
#pragma once

#include <string>
#include <vector>

#include "core/tables/table.h"

struct PatchHeroQAScript : Table<PatchHeroQAScript> {
  int id = 0;
  int question_type = 0;  // number of the quiz
  int answer1_hero = 0;
  int answer2_hero = 0;
  void read(Cells& row);

  std::string question() const { return text("question"); }
  std::string answer1() const { return text("answer1"); }
  std::string answer2() const { return text("answer2"); }

  static std::vector<int> GetQuestionTypeList();  // in the order of the file
  static std::vector<TableRow<PatchHeroQAScript>> Get(int question_type);

 private:
  std::string text(const char* property) const;
};

// Describes a hero as a result of the quiz.
struct PatchHeroTitleScript : Table<PatchHeroTitleScript> {
  int id = 0;
  void read(Cells& row) { row.read(id); }

  std::vector<std::string> desc() const;  // keywords
  std::string result() const;
};
