// Shared by the ranking screens. The template "Podium" shows one player: five heroes on steps, the banner above them
// and a score in front. "RankingRow" is a row for their lists: a button with the texts "Rank", "NickName", "Clanname"
// and "Score" and the mark "Choice". The screen adds the component that fills the row.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"

class UserBanner;

// "TOP.1" to "TOP.3" in the colours of their medals, then "No. 4".
std::string placeText(int place);

class Podium : public engine::Component {
  COMPONENT(Podium, engine::Component)

  // Shows heroes by slot; unknown ids leave a slot empty, and `skins` may be empty. Restarts the animation.
  void showLineup(const std::vector<int>& heroes, const std::vector<int>& skins, const std::string& score);
  void clear();  // also removes the banner

  engine::Ref<UserBanner> Banner;
  std::vector<engine::Ref<engine::Image>> Heroes;
  engine::Ref<engine::Text> PointText;
  engine::Ref<engine::Animator> PlatformAnimator;
  FIELDS(Banner, Heroes, PointText, PlatformAnimator)
};
