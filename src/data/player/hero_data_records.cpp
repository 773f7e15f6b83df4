// Texts about a hero's results in the battles of all players.
#include <algorithm>

#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/zq_color.h"
#include "data/player/hero_data.h"
#include "engine/base/format.h"

using engine::format;

namespace {

constexpr std::int64_t enoughBattles = 100;  // with fewer battles no result is shown

// One mode's title and numbers, copied from the hero so that both texts can treat the modes alike.
struct Mode {
  const char* title;
  std::int64_t count, win;
  int rank;
};

// Colours the number if the hero is among the first two.
std::string coloured(ZQColor::Color color, std::int64_t number, int rank) {
  const std::string text = written(number);
  // The initial rank 0 passes this test too, but recordLine shows no numbers while the battle
  // count is below the minimum.
  return rank < 3 ? ZQColor::SetColorHtml(color, text) : text;
}

// Makes two lines, the title and below it the numbers in smaller type, and ends with a line break.
// The place decides the colour of both itself and the victories; the battle count stays plain.
std::string recordLine(const std::string& title, const Mode& mode) {
  const std::string record = mode.count < enoughBattles ? Lang::MSG("COLLECTING_DATA")
                                                        : format(Lang::MSG("RECORD_STR"), written(mode.count),
                                                                 coloured(ZQColor::YELLOW, mode.rank, mode.rank),
                                                                 coloured(ZQColor::GREEN, mode.win, mode.rank));
  return title + "\n<size=16>- " + record + "</size>\n";
}

}  // namespace

std::string HeroData::GetRecordText() const {
  const Mode modes[] = {
      {"RECORD_WORLD", WorldCountFromServer, WorldWinFromServer, WorldRankFromServer},
      {"RECORD_LEAGUE", LeagueCountFromServer, LeagueWinFromServer, LeagueRankFromServer},
      {"RECORD_DEFENCE", DefenceCountFromServer, DefenceWinFromServer, DefenceRankFromServer},
      {"RECORD_SUMMON", SummonCountFromServer, SummonWinFromServer, SummonRankFromServer},
      {"RECORD_CONQUEST", ConquestCountFromServer, ConquestWinFromServer, ConquestRankFromServer},
      {"RECORD_COMPETITION", CompetitionCountFromServer, CompetitionWinFromServer, CompetitionRankFromServer},
  };
  std::string text;
  // A record already ends with a line break, so the one added here leaves an empty line between
  // two modes.
  for (const Mode& mode : modes) text += (text.empty() ? "" : "\n") + recordLine(Lang::MSG(mode.title), mode);
  return text;
}

std::string HeroData::GetTopRankRecordText() const {
  // Of modes with the same place the first one is used; if none has enough battles yet, the league.
  const Mode modes[] = {
      {"HERO_RECORD_LEAGUE", LeagueCountFromServer, LeagueWinFromServer, LeagueRankFromServer},
      {"HERO_RECORD_SUMMON", SummonCountFromServer, SummonWinFromServer, SummonRankFromServer},
      {"HERO_RECORD_DEFENCE", DefenceCountFromServer, DefenceWinFromServer, DefenceRankFromServer},
      {"HERO_RECORD_WORLD", WorldCountFromServer, WorldWinFromServer, WorldRankFromServer},
  };
  // Pairs are compared by their first part, and false sorts before true, so modes with enough
  // battles come first whatever their rank. World with 300 battles at place 7 gives (false, 7) and
  // beats the league with 40 battles at place 1, which gives (true, 1).
  const Mode& top = *std::ranges::min_element(
      modes, {}, [](const Mode& mode) { return std::pair(mode.count < enoughBattles, mode.rank); });
  // If even the smallest pair has too few battles, all modes have too few.
  const Mode& told = top.count < enoughBattles ? modes[0] : top;
  // The title contains the unit's name, not the skin's, and turns yellow as a whole.
  return recordLine(ZQColor::SetColorHtml(ZQColor::YELLOW, format(Lang::MSG(told.title), GetName(true))), told);
}
