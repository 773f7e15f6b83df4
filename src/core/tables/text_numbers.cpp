#include "core/tables/text_numbers.h"

#include <cctype>
#include <map>
#include <optional>
#include <variant>

#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "engine/base/format.h"
#include "engine/base/number.h"
#include "engine/base/split.h"
#include "rules/battles.h"
#include "rules/clans.h"
#include "rules/combining.h"
#include "rules/conquest.h"
#include "rules/defence.h"
#include "rules/drop_chances.h"
#include "rules/exploration.h"
#include "rules/gifts.h"
#include "rules/goals.h"
#include "rules/grades.h"
#include "rules/league.h"
#include "rules/levels.h"
#include "rules/lineups.h"
#include "rules/rankings.h"
#include "rules/text_lengths.h"
#include "rules/things.h"

using namespace engine;

namespace {

using Number = std::variant<int, TextNumber::Ask>;
using Numbers = std::map<std::string_view, Number>;
using Language = std::optional<int>;  // nullopt: the language of the settings, which only the client has

Numbers& numbers() {
  static Numbers all{
      {"clanAttendanceGoal", clan::attendanceGoal},
      {"clanPrice", clan::price},
      {"mostClanMembers", clan::mostMembers},

      {"actionPointMinutes", conquest::actionPointTime / 60},
      {"conquestMinutes", conquest::gameTime / 60},
      {"mostPartyMembers", conquest::mostMembers},
      {"manySkills", conquest::manySkills},
      {"minutesToGetReady", conquest::timeToGetReady / 60},
      {"quickVictorySeconds", conquest::quickVictory},
      {"strongholdRounds", conquest::strongholdRounds},
      {"swiftVictorySeconds", conquest::swiftVictory},

      {"islandPlays", islandPlaysADay},
      {"roundsToANewStart", defence::roundsBetweenStarts},

      {"explorationFinds", exploration::rareFinds},
      {"explorationLevel", exploration::leastLevel},
      {"farHours", exploration::farHours},
      {"mostExplorers", exploration::mostOfARace},
      {"nearHours", exploration::nearHours},

      {"eventDays", gift::eventDays},
      {"exchangeBalls", gift::exchangeBalls},
      {"exchangeChips", gift::exchangeChips},
      {"exchangeGold", gift::exchangeGold},
      {"exchangeSuperBalls", gift::exchangeSuperBalls},
      {"reviewSuperBalls", gift::reviewSuperBalls},

      {"fadingPoints", 100 / league::weeklyLossDivisor},
      {"leagueA", leagueGradeFrom[3]},
      {"leagueB", leagueGradeFrom[2]},
      {"leagueC", leagueGradeFrom[1]},
      {"leagueD", leagueGradeFrom[0]},
      {"leagueS", leagueGradeFrom[4]},
      {"leagueDefeat", league::pointsOfADefeat},
      {"leagueGold", league::goldOfAPoint},
      {"leagueLeastWin", league::leastPoints},
      {"leagueMostWin", league::mostPoints},
      {"restingHeroes", int(league::restingHeroes)},
      {"restingHp", league::restingHp},
      {"superBallsOfD", leagueGrade(leagueGradeFrom.front())},
      {"superBallsOfS", leagueGrade(leagueGradeFrom.back())},

      {"chainAttackRank", level::chainAttack},
      {"highestLevel", level::highest},
      {"modSlots", level::modSlots},
      {"techOfAModSlot", level::techOfAModSlot},
      {"techOfTheLastModSlot", level::techOfAModSlot * (level::modSlots - 1)},

      {"lineupMembers", lineup::members},
      {"stagesToMaster", stagesToMaster},
      {"ballOfTheHero", drop_chances::guaranteedHeroBall},
      {"mostCopies", thing::mostCopies},
      {"piecesToCombine", piecesToCombine},
      {"todaysHeroPrice", thing::todaysPrice},
      {"lastPaidPlace", ranking::lastPaidPlace},
      {"listedPlaces", ranking::listedPlaces},

      {"longestGreeting", int(text_length::longestClanGreeting)},
      {"longestName", int(text_length::longestName)},
      {"longestReview", int(text_length::longestReview)},
      {"shortestName", int(text_length::shortestName)},
      {"shortestReview", int(text_length::shortestReview)},
  };
  return all;
}

// Returns the number as a word; in digits if it has none. The text NUMBER_WORDS lists the words for 1 to 20, and then
// for the tens up to 100.
std::string wordFor(int number, Language language) {
  constexpr const char* key = "NUMBER_WORDS";
  const std::vector words = split<std::string>(language ? Lang::MSG(key, *language) : Lang::MSG(key), ';');
  const int place = number <= 20 ? number : number % 10 == 0 ? 18 + number / 10 : 0;
  return place >= 1 && place <= int(words.size()) ? words[std::size_t(place - 1)] : std::to_string(number);
}

// Returns the value of a named number. The names "0", "1" and so on mean the values in `ofTheRow`. nullopt if the name
// is unknown.
std::optional<int> valueOf(std::string_view name, std::initializer_list<int> ofTheRow) {
  const std::optional<int> place = parseInt(name);
  if (place && *place >= 0 && *place < int(ofTheRow.size())) return ofTheRow.begin()[*place];
  const auto known = numbers().find(name);
  if (known == numbers().end()) return std::nullopt;
  const TextNumber::Ask* const ask = std::get_if<TextNumber::Ask>(&known->second);
  return ask ? (*ask)() : std::get<int>(known->second);
}

// Returns the first word for 1, the second for 2, and so on; the last one for all other numbers.
std::string chosen(int number, const std::vector<std::string>& words) {
  return number >= 1 && number <= int(words.size()) ? words[std::size_t(number - 1)] : words.back();
}

std::optional<std::string> figures(int number, std::string_view form, Language language) {
  const std::optional<std::string> text = tryFormat("{0:" + std::string(form) + "}", number);
  return text ? withLocalSeparators(*text, language) : text;
}

std::optional<std::string> filled(std::string_view place, std::initializer_list<int> ofTheRow, Language language) {
  if (place.starts_with('=')) return std::string(place.substr(1));
  const std::size_t colon = std::min(place.find(':'), place.size());
  const std::optional<int> value = valueOf(place.substr(0, colon), ofTheRow);
  if (!value) return std::nullopt;
  const std::string_view form = place.substr(std::min(colon + 1, place.size()));
  if (form.find('|') != form.npos) return chosen(*value, split<std::string>(form, '|'));
  if (form != "word" && form != "Word") return figures(*value, form, language);
  std::string word = wordFor(*value, language);
  if (form == "Word") word[0] = char(std::toupper(static_cast<unsigned char>(word[0])));
  return word;
}

std::string fillIn(std::string_view text, std::initializer_list<int> ofTheRow, Language language) {
  std::string result;
  for (std::size_t close; (close = text.find('}', text.find('{'))) != text.npos; text.remove_prefix(close + 1)) {
    const std::size_t open = text.find('{');
    const std::string_view place = text.substr(open + 1, close - open - 1);
    result += text.substr(0, open);
    result += filled(place, ofTheRow, language).value_or(std::string(text.substr(open, close - open + 1)));
  }
  result += text;
  return result;
}

}  // namespace

TextNumber::TextNumber(std::string_view name, int value) { numbers().emplace(name, value); }
TextNumber::TextNumber(std::string_view name, Ask ask) { numbers().emplace(name, ask); }
bool TextNumber::isKnown(std::string_view name) { return numbers().contains(name); }

std::string withNumbers(std::string_view text, int language) { return fillIn(text, {}, language); }
std::string withRowNumbers(std::string_view text, std::initializer_list<int> ofTheRow) {
  return fillIn(text, ofTheRow, std::nullopt);
}
