// What the screens of rankings share. The template "Podium" shows one player: five heroes on steps, the banner above
// them and a score in front. "RankingRow" is a row for their lists, a button with the texts "Rank", "NickName",
// "Clanname" and "Score" and the mark "Choice"; whoever uses it adds the component that fills it.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"

class UserBanner;

// "TOP.1" to "TOP.3" in the colours of their medals, then "No. 4".
std::string placeText(int place);

class Podium : public engine::Component {
  COMPONENT(Podium, engine::Component)

  // By slot; a place with no known hero stays empty, and skins may be left out. The heroes pop up anew.
  void showLineup(const std::vector<int>& heroes, const std::vector<int>& skins, const std::string& score);
  void clear();  // the banner, too

  engine::Ref<UserBanner> Banner;
  std::vector<engine::Ref<engine::Image>> Heroes;
  engine::Ref<engine::Text> PointText;
  engine::Ref<engine::Animator> PlatformAnimator;
  FIELDS(Banner, Heroes, PointText, PlatformAnimator)
};
