/*
 * Reads the steps of the tutorials and derives two numbers from the whole list: the most days of
 * super pass that a step gives, for use in texts, and the last step of the first login. Both are 0
 * if no step qualifies.
 */
#include "data/tables/tutorial_script.h"

#include <algorithm>

#include "core/tables/text_numbers.h"

namespace {
const TableFile<TutorialScript> file("tutorial", {.acts = true});

// Steps with 0, 7 and 3 days give 7.
const TextNumber days("welcomePassDays", [] {
  int most = 0;
  for (const TableRow<TutorialScript>& step : TutorialScript::GET_LIST()) most = std::max(most, step->superpass);
  return most;
});
}  // namespace

void TutorialScript::read(Cells& row) {
  row.read(tutorial_Id, 1, 999'999);
  row.read(replay_Id, 0, 999'999);
  row.read(skip);
  row.read(sort);
  row.read(background_Number);
  row.read(rank_flag, 0, 3);

  row.read(character_left, 32);
  row.text(character_left_name, "character_left_name");
  row.read(character_left_alpha);
  row.read(character_right, 32);
  row.text(character_right_name, "character_right_name");
  row.read(character_right_alpha);
  row.read(description_type);
  row.read(position);
  row.text(description, "desc");

  row.read(select);
  row.read(left_hero, 0, 999'999);
  row.text(left_hero_desc, "left_hero_desc");
  row.text(left_hero_keyword, "left_hero_keyword");
  row.read(right_hero, 0, 999'999);
  row.text(right_hero_desc, "right_hero_desc");
  row.text(right_hero_keyword, "right_hero_keyword");

  row.read(anchor_x);
  row.read(anchor_y);
  // The order of these pointers is the order of the cells, so it can't be changed without the
  // table.
  for (int* place : {&light_url_x, &light_url_y, &light_under_url_x, &light_under_url_y, &light_range})
    row.read(*place, 0, 1280);
  row.read(arrow);

  row.read(screen_before_time, 0, 9.9f);
  row.read(screen_after_time, 0, 9.9f);
  row.read(next_Id, 0, 999'999);
  row.read(superpass, 0, 99);
  // Needs both the text and the number, so it comes after the two are read. Steps without a super
  // pass keep their text as it is.
  if (superpass > 0) description = withRowNumbers(description, {superpass});
}

// Takes the highest id and doesn't follow next_Id: steps 1, 100 and 101 give 101. New steps at the
// end of this tutorial therefore need higher ids than those before them.
int TutorialScript::LAST_TUTORIAL_ID() {
  int last = 0;
  for (const TableRow<TutorialScript>& step : GET_LIST())
    if (step->sort == SORT::FIRST_LOGIN) last = std::max(last, step->tutorial_Id);
  return last;
}
