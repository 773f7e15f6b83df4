#include "tutorial/lessons/lesson_progress.h"

#include <algorithm>
#include <vector>

#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/ui_define.h"
#include "core/ui/zq_color.h"
#include "data/player/feats.h"
#include "data/player/user_record.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "tutorial/click_school_script.h"

using namespace engine;
using enum UIDefine::RANK;

namespace {

bool isCounted(const Progress& goal) {
  switch (goal.what) {
    case Feat::Mod:
    case Feat::Item:
    case Feat::Spray:
    case Feat::Skin:
    case Feat::Challenge:
    case Feat::Amount: return true;
    default: return false;
  }
}

std::string coloured(const std::string& text, bool isReached) {
  return ZQColor::SetColorHtml(isReached ? ZQColor::Color::GREEN : ZQColor::Color::RED, text);
}

std::string countText(const Progress& goal) {
  return "(" + coloured(written(goal.reached), goal.isReached()) + "/" + written(goal.needed) + ")";
}

std::string rankLabel(int rank) {
  const char* const key = rank == NONE ? "Normal" : rank == RARE ? "RARE" : rank == LEGENDARY ? "LEGENDARY" : "SUPER";
  return format("<color={0}>{1}</color>", UIDefine::GET_RANK_COLOR_STRING(rank), Lang::MSG(key));
}

// The name of the rank is omitted if there is only one.
std::string rankText(const std::vector<Progress>& ranks) {
  if (ranks.size() == 1) return countText(ranks.front());
  std::string all;
  for (const Progress& each : ranks) all += (all.empty() ? "" : " ") + rankLabel(each.of) + " " + countText(each);
  return all;
}

std::string heroText(const std::vector<Progress>& goals) {
  std::string names;
  for (const Progress& goal : goals)
    if (const auto hero = goal.what == Feat::Hero ? StageUnitScript::GET(goal.of) : nullptr)
      addName(names, coloured(hero->name, goal.isReached()));
  return "(" + names + ")";
}

}  // namespace

std::string progressText(const ClickSchoolScript& lesson) {
  const std::vector<Progress> goals = lesson.progress(UserRecord::Instance()->feats());
  if (!lesson.GetHeroIDs().empty()) return heroText(goals);
  const auto first = std::ranges::find_if(goals, isCounted);
  if (first == goals.end()) return "";
  std::vector<Progress> ranks;  // only the first goal of each rank: what must be owned comes before what must be split
  for (const Progress& goal : goals)
    if (goal.what == first->what && (ranks.empty() || ranks.back().of != goal.of)) ranks.push_back(goal);
  return rankText(ranks);
}
